import { component } from "#engine/component";
import { GameEventType } from "#scripts/global/facts/game_event";
import { HallEntrance } from "./hall_entrance";
import { sideBar } from "./neighbours";

/** The way to the reward for who opens the game from the side bar of its platform. */
@component("sidebar_entrance")
export class SidebarEntrance extends HallEntrance {
  protected override readonly window = "ttsidebar_window";

  override init() {
    super.init([GameEventType.TT_SIDEBAR_GETREWARD]);
  }

  protected override isOpen() {
    return sideBar()?.canShow() ?? false;
  }

  protected override enter() {
    sideBar()?.showWindow();
  }
}
