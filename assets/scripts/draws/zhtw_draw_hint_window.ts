import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";
import type { DrawMode } from "./draw_const";
import { DrawMessage } from "./draw_message";
import { zhtw_DrawConst } from "./zhtw_draw";
import { setHintOff } from "./zhtw_draw_button";

const GEMS_PER_TICKET = 50;

interface TicketShortage {
  drawType: string;
  drawMode: DrawMode;
  buyCount: number;
}

/** Asks whether to pay for missing tickets with gems. */
@component("zhtw_draw_hint_window")
export class Zhtw_DrawHintWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/draw_zhtw/zhtw_draw_hint_window";

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.ticket.icon:spr", type: "Sprite" }) ticketIcon: Sprite;
  @ncg({ path: "window.ticket.count:lab", type: "Label" }) ticketCountLabel: Label;
  @ncg({ path: "window.price.count:lab", type: "Label" }) priceLabel: Label;
  @ncg({ path: "window.never", type: "Toggle" }) neverToggle: Toggle;
  private draw: TicketShortage;

  override onShow(draw: TicketShortage) {
    this.draw = draw;
    GF.setTexture(this.ticketIcon, GF.getLocalItemPath(zhtw_DrawConst.getIdByType(draw.drawType)));
    this.ticketCountLabel.text = `i18n_378 x${draw.buyCount}`;
    this.priceLabel.text = GEMS_PER_TICKET * draw.buyCount;
    this.neverToggle.isChecked = false;
  }

  @ccg({ node: "window.never", check: true })
  onCheckNever() {
    setHintOff(this.neverToggle.isChecked);
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.ok:but")
  onClickOk() {
    DrawMessage.reqDrawCard(this.draw.drawType, this.draw.drawMode);
    this.close();
  }
}
