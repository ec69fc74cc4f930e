import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";

/**
 * Storage key with the number of times that the player was asked for a rating. The hall uses the same key for
 * its own request, so that each device is asked only once.
 */
const ASKED_KEY = "LOCAL_MARK_APP";

/** Asks the player for a rating after a success. */
class _markData {
  popGoodWindow() {
    this.popWindow();
  }

  /** Called when the player has drawn a rare gloop. */
  popRoleWindow() {
    this.popWindow();
  }

  popMainLevelWindow() {
    if (SystemLock.isUnlock(SystemTargetType.Mark)) this.popWindow();
  }

  private popWindow() {
    if (!SystemInfo.markHwAPP) return;
    const promptCount = Number.parseInt(String(core.Storage.getItem(ASKED_KEY, 0)), 10);
    Log.d("[markData]", ASKED_KEY, promptCount);
    if (promptCount >= 1 || !SystemLock.isUnlock(SystemTargetType.MarkApp)) return;
    core.Storage.setItem(ASKED_KEY, 1);
    queuePopup("question", () => openWindow("native_mark_window2"));
  }
}

export const markData = new _markData();

bus.setModule("markData", markData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    markData: typeof markData;
  }
}
