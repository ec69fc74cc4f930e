import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import draw from "./gamedata_draw_role_forever";
import { TimedDrawView } from "./timed_draw_view";

/** Page of the Trace Summon, which draws gloops from a permanent pool. */
@component("draw_role_forever_view")
export class DrawRoleForeverView extends TimedDrawView {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_forever_view";

  protected readonly draw = draw;
  protected readonly ticketSettingId = 112;
  protected readonly helpName = "GloopDraw";

  @ncg({ path: "box:but", type: "Node" }) cardButton: Node;

  override onLoad() {
    super.onLoad();
    showBadge(this.cardButton.find("redpoint") as Node, RedDotKey.DrawRolePrivilege);
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.updateCardButton, this);
    this.updateCardButton();
  }

  @ccg("box:but")
  onClickBox() {
    openWindow("draw_role_privilege_card_window");
  }

  protected request(DrawCount: number) {
    return sendRequest("RoleDraw", { DrawCount });
  }

  /** Shows the button for the ticket card while the card can be bought or still has rewards. */
  private updateCardButton() {
    this.cardButton.active = getFeature("gamedata_draw_role_privilege_card").canShowEntrance();
  }
}
