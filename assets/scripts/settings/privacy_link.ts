import { core } from "#scripts/client_core/modules/core_module";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { getDocumentUrl } from "#scripts/launch/privacy_documents";
import { openAfterPress } from "./open_after_press";

@regSysConfig("SetUpWIndow")
class PrivacyLinks {
  setShowPrivacy = true;
  /** Whether to copy the address of a document instead of opening it. */
  copyPrivacy = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PrivacyLinks {}
}

/**
 * Copies the address of a legal document, or opens it in the browser, depending on the settings. If there is
 * no address, or neither is enabled, shows the text that is part of the game.
 */
export function openPrivacyDocument(document: number) {
  const url = getDocumentUrl(document);
  if (url && SystemInfo.copyPrivacy) core.Device.setClipboardData({ data: url, success: showCopiedNotice });
  else if (url && SystemInfo.jumpPrivacyUrl) core.Device.openUrl({ url });
  else openAfterPress("privacy_window", { idx: document });
}

function showCopiedNotice() {
  GF.msgBox({ title: "i18n_3", content: "i18n_966", btns: [{ content: "i18n_27" }] });
}
