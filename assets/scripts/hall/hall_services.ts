import { clock } from "#engine/clock";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";

const TAG = "[HallScene]";

/**
 * Screens loaded in advance. Almost every window needs the first one. The others show items that players have
 * paid for, so they have to open even if a new version of the game has just replaced all files on the server.
 */
const PRELOADED_SCREENS = [
  "reward_item",
  "reward_show_window",
  "role_receive_window",
  "zhtw_draw_reward_window",
] as const;

/** Starts the services that are only needed in the hall. Errors don't prevent the hall from opening. */
export function startHallServices() {
  runSafely(() => core.Frame.requestModelDatas());
  GALog.ga(GAEvent.c_game_scene, { name: "hall" });
  runSafely(
    () => TimeScheduler.init(),
    (error) => Log.e(TAG, "TimeScheduler", error),
  );
  runSafely(() => core.RewardedAdManager.preload());
  SystemInfo.backgroundAutoLogin = 1;
  PRELOADED_SCREENS.forEach(preloadScreen);
}

function runSafely(work: () => unknown, onError?: (error: unknown) => void) {
  try {
    work();
  } catch (error) {
    onError?.(error);
  }
}

/** Reports how long it took to get to the hall, once per start of the game. */
export function reportEntryTime() {
  const { startGameTime } = globalThis;
  if (!(startGameTime > 0)) return;
  const seconds = ((clock.now() - startGameTime) / 1000).toFixed(1);
  Log.d(TAG, "enter_hall_time", seconds);
  globalThis.startGameTime = 0;
  GALog.ga(GAEvent.c_enter_hall, { enter_hall_time: Number(seconds) });
}

/**
 * Asks the player once per device to rate the app, after the feature has been unlocked. On iOS only if
 * nothing covers the hall (`mayInterrupt`).
 */
export function offerRating(mayInterrupt: boolean) {
  const markData = getFeature("markData");
  markData.popMainLevelWindow();
  if (core.Frame.IsiOSPlatform() && SystemInfo.openMarkApp && mayInterrupt)
    markData.askOnce("native_mark_window");
}
