import { component } from "#engine/component";
import { getFeature } from "#scripts/client_core/modules/business";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Opens the reward for players who start the game from their platform's sidebar. */
@component("sidebar_entrance")
export class SidebarEntrance extends HallEntrance {
  override init() {
    super.init([GameEventType.TT_SIDEBAR_GETREWARD]);
  }

  protected override isOpen() {
    return getFeature("gamedata_ttsidebar").canShow();
  }

  protected override enter() {
    getFeature("gamedata_ttsidebar").showWindow();
  }
}
