import { bus } from "#scripts/client_core/modules/business";
import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { openWindow } from "#scripts/global/windows/open_window";

/** The legal notice that shops have to show in some countries. */
class JapanPrivacyClass {
  /**
   * ID of the `GlobalConfigData` row that enables the notice. If the ID is 0, the notice is always enabled.
   */
  gOpenId = 8000043;

  isgOpen() {
    return !this.gOpenId || Boolean(Number(getGlobalSetting(this.gOpenId)));
  }

  isOpen() {
    return this.isgOpen();
  }

  showWindow() {
    if (this.isOpen()) openWindow("japan_privacy_window");
  }
}

export const JapanPrivacy = new JapanPrivacyClass();

bus.setModule("JapanPrivacy", JapanPrivacy);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    JapanPrivacy: JapanPrivacyClass;
  }
}
