import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { showFirstGift } from "#scripts/commons/shop/gift_sources";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { ObtainWay } from "#scripts/global/windows/game_windows";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";

/** What the button opens. */
enum JumpKind {
  None = 0,
  Mine = 1,
  Dungeons = 2,
  /** Only a text, without a button. */
  TextOnly = 3,
  Handbook = 4,
}

/** Kinds that open a page or a window. */
const KINDS_WITH_BUTTON: readonly JumpKind[] = [JumpKind.Mine, JumpKind.Dungeons, JumpKind.Handbook];

/** Width of the row's background next to the button. */
const ROW_WIDTH_WITH_BUTTON = 460;
/** Width of the row's background without a button. */
const ROW_WIDTH = 630;
/** Duration of one turn of the light, in seconds. */
const SECONDS_PER_TURN = 2;
const CLOSE_DELAY_SECONDS = 0.1;

/** Shows where to get an item that the player lacks. */
@component("obtain_window")
export class ObtainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/obtain_way/obtain_window";

  override mask = 204;

  @ncg("layout") override windowNode: Node | undefined = undefined;
  @ncg({ path: "layout.top.icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "layout.des", type: "Label" }) descriptionLabel: Label;
  @ncg("layout.list") list: Node;
  @ncg("layout.top") top: Node;
  @ncg("layout.top.light") light: Node;
  @ncg("layout.func_item") jumpRow: Node;
  @ncg({ path: "layout.func_item.func_des", type: "Label" }) jumpText: Label;
  @ncg({ path: "layout.func_item.func_icon", type: "Sprite" }) jumpIcon: Sprite;
  @ncg("layout.func_item.bg") jumpBackground: Node;
  @ncg("layout.func_item.btn_go") goButton: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow(source: ObtainWay) {
    this.top.active = Boolean(source.good_id);
    if (source.good_id) this.showItem(source.good_id);
    this.descriptionLabel.text = source.desc;
    this.showJump(source);
    this.list.destroyAllChildren();
    const [first] = source.productgroup;
    this.list.active = Boolean(first) && showFirstGift(source.productgroup, source.good_id, this.list);
  }

  /** Closes the window on a touch anywhere except on the row with the button and on the offered pack. */
  override onTouchEnded({ touch }: TouchEvent) {
    const isOn = (node: Node) => node.active && GF.nodeContainsPos(node, node.toLocal(touch.x, touch.y));
    if (this.isFinish && !touch.owner && !isOn(this.jumpRow) && !isOn(this.list)) this.close();
  }

  @ccg("layout.btn_close")
  onClickClose() {
    this.close();
  }

  @ccg("layout.func_item.btn_go")
  onClickGo() {
    const { jump_fun: kind } = this.showParam as ObtainWay;
    const { TERRITORY_MINE, DUNGEON } = Const.BOTTOM_TOGGLE;
    if (kind === JumpKind.Dungeons) {
      Notifier.trigger(GameEventType.HALL_SELECT_VIEW, DUNGEON, { checkIndex: true });
      closeAllWindows();
    } else if (kind === JumpKind.Mine) {
      Notifier.trigger(GameEventType.HALL_SELECT_VIEW, TERRITORY_MINE, { checkIndex: true });
      openWindow("mine_main_window");
      this.close();
    } else if (kind === JumpKind.Handbook) {
      openWindow("daily_handbook_window");
      this.close();
    }
  }

  private showItem(itemId: number) {
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    const { light } = this;
    light.angle = 0;
    tween(light)
      .forever(tween(light).by(SECONDS_PER_TURN, { angle: -360 }))
      .start();
  }

  private showJump({ jump_fun: kind, icon, jump_desc }: ObtainWay) {
    this.jumpRow.active = kind !== JumpKind.None;
    if (!this.jumpRow.active) return;
    this.goButton.active = KINDS_WITH_BUTTON.includes(kind);
    this.jumpBackground.width = this.goButton.active ? ROW_WIDTH_WITH_BUTTON : ROW_WIDTH;
    GF.setTexture(this.jumpIcon, `images/hall/obtain/${icon}`);
    this.jumpText.text = jump_desc;
  }

  private onPurchase() {
    if (this.isShow) this.scheduleOnce(this.onClickClose, CLOSE_DELAY_SECONDS);
  }
}
