import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { NewVersionData } from "./new_version_data";

/** Hall icon of the reward for updating the app. */
@component("NewVersionEntrance")
export class NewVersionEntrance extends BaseComponent {
  @ncg("inner:but.redpoint") red: Node;

  init() {
    Notifier.listen(GameEventType.GAME_DATA_PERSIST, this.refresh, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    this.refresh();
  }

  @ccg("inner:but")
  onClick() {
    openWindow("new_version_reward_window");
  }

  private refresh() {
    const isClaimable = NewVersionData.canGetNewVerReward();
    this.node.active = isClaimable || NewVersionData.isNewVersion();
    this.red.active = isClaimable;
  }
}
