import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** The window that asks the player to agree to the terms. */
export const CONSENT_WINDOW = "children_privacy_window";

/** Whether the player still has to agree to the terms. The result is also reported to the operators. */
export function needsConsent() {
  const isNeeded = SystemInfo.isShowPrivacy && !Number(core.Storage.getItem("local_privacy", 0));
  GALog.ga(GAEvent.c_privacy, { stage: isNeeded ? GAPropValue.start : "allow" });
  return isNeeded;
}
