import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** A present for each of the first seven days on which a new player plays. */
export class SevenSinInDataClass {
  init() {
    register_handler("LoginRewardRecord", "Record", () => this.sevenSignInCheck());
    Notifier.listen(GameEventType.POP_WINDOW_START, this.registerPopup, this);
  }

  /** Shows the hall icon until all presents have been claimed, then hides it. */
  sevenSignInCheck() {
    Notifier.trigger(GameEventType.GAME_SEVEN_ICON, this.isOpen());
  }

  /** True from the first present until the last one has been claimed. */
  isOpen() {
    const days = this.getDays();
    return days.length > 0 && !this.isAllClaimed(days);
  }

  /** `index` is 0 for the first day. */
  getDayState(index: number): RewardStatus {
    return this.getDays().find(({ LoginDays }) => LoginDays === index + 1)?.State ?? RewardStatus.UnDone;
  }

  /** Number of days on which the player has played so far, up to 7. */
  getDayCount() {
    return this.getDays().length;
  }

  isHaveCanReceives() {
    return this.getDays().some(({ State }) => State === RewardStatus.CanRecevie);
  }

  /** Claims all presents that are available. */
  requestReward() {
    return sendRequestOnce("LoginRewardGet");
  }

  showWindow() {
    openWindow("seven_sign_in_window", {});
  }

  private getDays() {
    return GameDataPlayer.getGamePlayer()?.LoginRewardRecord.Record.values() ?? [];
  }

  private isAllClaimed(days: ReturnType<typeof this.getDays>) {
    return days.length === WELCOME_DAYS && days.every(({ State }) => State === RewardStatus.HasRecevie);
  }

  private registerPopup() {
    registerLoginPopup(
      "7days_login",
      () => this.isHaveCanReceives(),
      () => this.showWindow(),
    );
  }
}

export const SevenSinInData = new SevenSinInDataClass();

bus.setModule("SevenSinInData", SevenSinInData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    SevenSinInData: SevenSinInDataClass;
  }
}
