import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";

/**
 * `GlobalConfigData` row with the maximum idle time that is rewarded, in minutes. Privilege cards and VIP
 * levels raise it.
 */
export const MAX_IDLE_MINUTES_ROW = 105;
/** Minimum idle time, in seconds, for the window to open automatically when the player returns. */
const MIN_IDLE_SECONDS_FOR_WINDOW = 600;

/** Minimum idle time, in seconds, for a badge on the hall's button. After this time, there is a first chest. */
const MIN_IDLE_SECONDS_FOR_BADGE = 3600;

const WINDOW_NAME = "idle_reward_window";

interface ExtraReward {
  Rewards: Rewards;
}

/** The AFK Rewards. The server calculates them, and this class collects and shows them. */
export class GameDataIdleRewardClass {
  /** Idle time covered by the rewards on display, in seconds. */
  lastRewardTime = 0;
  /** Rewards of the last ad. */
  extraReward: ExtraReward | undefined = undefined;

  init() {
    Notifier.listen(GameEventType.POP_WINDOW_START, this.onPopUpsStart, this);
  }

  /** Collects the rewards and shows them. */
  getHookReward() {
    // Don't collect again, because that would replace the rewards that the player is still looking at.
    if (ViewFactory.findView(WINDOW_NAME).length > 0) return undefined;
    return runExclusively(this, async () => {
      // The response resets the idle time, so read it first.
      const covered = this.idleTime;
      const { Code, Rewards, Count } = await holdPopupsDuring(sendRequest("Get_Hook_Reward"), 0);
      if (Code) return;
      this.lastRewardTime = covered;
      openWindow(WINDOW_NAME, { Rewards, Count: Count ?? 0 });
    });
  }

  /** Shows the rewards that an ad would bring. */
  previewExtraReward() {
    return runExclusively(this, async () => {
      const { Code, Rewards } = await holdPopupsDuring(sendRequest("Preview_Extra_Hook_Reward"), 0);
      if (!Code) openWindow("idle_extra_reward_window", Rewards);
    });
  }

  /** Shows the ad. Returns whether it brought rewards; rejects with a message for the player. */
  claimExtraReward = async () => {
    const response = await ButtonEventInterface.btnClickEvent(FUNCID.ON_HOOK_BOX);
    if (!response?.Rewards) return false;
    this.extraReward = { Rewards: response.Rewards };
    return true;
  };

  /** Seconds since the last collection, up to the maximum that counts. */
  get idleTime() {
    const { GoldGetRewardTime: since } = GameDataPlayer.getGamePlayer().HookRewardManger;
    if (!since) return 0;
    const minutes = ConfigLoad.GlobalConfigData.getInt(MAX_IDLE_MINUTES_ROW);
    const maxSeconds = 60 * minutes * (1 + GameDataPlayer.getGamePlayerPropValue("HangUpTimeProp"));
    return Math.max(0, Math.min(ServerTime.getServerTime() - since, maxSeconds));
  }

  hasBadge() {
    return this.idleTime >= MIN_IDLE_SECONDS_FOR_BADGE;
  }

  private onPopUpsStart() {
    registerLoginPopup(
      "idle_reward",
      () => this.idleTime >= MIN_IDLE_SECONDS_FOR_WINDOW,
      () => void this.getHookReward(),
    );
  }
}

export const GameDataIdleReward = new GameDataIdleRewardClass();

bus.setModule("gamedata_idle_reward", GameDataIdleReward);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_idle_reward: GameDataIdleRewardClass;
  }
}
