import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { DrawMode } from "./draw_const";
import { DrawMessage } from "./draw_message";

/** Button that draws a number of items for a price. */
@component("draw_button")
export class DrawButton extends BaseComponent {
  @ncg({ path: "face.label:lab", type: "Label" }) countLabel: Label;
  @ncg({ path: "face.cost.cost:lab", type: "Label" }) priceLabel: Label;
  @ncg({ path: "face.cost.costIcon:spr", type: "Sprite" }) priceIcon: Sprite;
  drawType = "1";
  drawMode: DrawMode = "min_draw";
  itemId = 0;
  price = 0;
  reqLocked = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onEvtItemUpdate, this);
  }

  init(drawType: string, drawMode: DrawMode, itemId: number, price: number, count: number) {
    this.drawType = drawType;
    this.drawMode = drawMode;
    this.itemId = itemId;
    this.price = price;
    this.countLabel.text = `i18n_11735(${count})`;
    this.checkEnough();
  }

  setReqLocked(isLocked: boolean) {
    this.reqLocked = isLocked;
  }

  onEvtItemUpdate() {
    this.checkEnough();
  }

  get canPay() {
    return GameDataPlayer.getItemCount(this.itemId) >= this.price;
  }

  /** Shows the price, in red on a gray button if the player can't pay it. */
  checkEnough() {
    const { canPay } = this;
    GF.setTexture(this.priceIcon, GF.getLocalItemPath(this.itemId));
    this.priceLabel.text = this.price;
    this.priceLabel.color = canPay ? palette.white : palette.brightRed;
    GF.setNodeGray(this.node, !canPay);
    return canPay;
  }

  @ccg("")
  onClickDraw() {
    if (!this.reqLocked) this.draw();
  }

  draw() {
    if (this.checkEnough()) DrawMessage.reqDrawCard(this.drawType, this.drawMode);
    else GF.showObtainWay(this.itemId);
  }
}
