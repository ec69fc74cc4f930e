import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";

/** Storage key with 1 once the player was asked for a rating on this device. */
const ASKED_KEY = "LOCAL_MARK_APP";

/** Asks the player for a rating, once per device. */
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

  askOnce(window: "native_mark_window" | "native_mark_window2") {
    const promptCount = Number.parseInt(String(core.Storage.getItem(ASKED_KEY, 0)), 10);
    Log.d("[markData]", ASKED_KEY, promptCount);
    if (promptCount >= 1 || !SystemLock.isUnlock(SystemTargetType.MarkApp)) return;
    core.Storage.setItem(ASKED_KEY, 1);
    queuePopup("question", () => openWindow(window));
  }

  private popWindow() {
    if (SystemInfo.markHwAPP) this.askOnce("native_mark_window2");
  }
}

export const markData = new _markData();

bus.setModule("markData", markData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    markData: typeof markData;
  }
}
