import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWelfares } from "./gamedata_welfares";

/** Hall icon of the welfare page. */
@component("welfares_entrance")
export class WelfaresEntrance extends BaseComponent {
  readonly opens = "welfares_main_window";
  @ncg("inner:but.redpoint") redpoint: Node;

  init() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateView, this);
    showBadge(this.redpoint, RedDotKey.Welfares);
    this.updateView();
  }

  updateView() {
    this.node.active = GameDataWelfares.canShowEntrance();
  }

  @ccg("inner:but")
  onClickEntrance() {
    openWindow(this.opens);
  }
}
