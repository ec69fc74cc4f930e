import { core } from "#scripts/client_core/modules/core_module";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/facts/global_functions";
import { addressOf } from "#scripts/launch/privacy_documents";
import { openSoon } from "./open_soon";

@regSysConfig("SetUpWIndow")
class PrivacyLinks {
  setShowPrivacy = true;
  /** Players get the address of a document to open it themselves. */
  copyPrivacy = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PrivacyLinks {}
}

/** Leads to a document by its number. One without an address is in the game itself. */
export function followPrivacyLink(document: number) {
  const url = addressOf(document);
  if (url && SystemInfo.copyPrivacy) core.Device.setClipboardData({ data: url, success: tellOfCopy });
  else if (url && SystemInfo.jumpPrivacyUrl) core.Device.openUrl({ url });
  else openSoon("privacy_window", { idx: document });
}

function tellOfCopy() {
  GF.msgBox({ title: "i18n_3", content: "i18n_966", btns: [{ content: "i18n_27" }] });
}
