import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";

/** The user agreement, the privacy policy and the one for children, in the order of their numbers. */
const DOCUMENT_KEYS = ["terms", "privacy", "yy_18_policy"] as const;

export const getDocumentUrl = (document: number) => SystemInfo.privacyUrl?.[DOCUMENT_KEYS[document]] || "";

export const getDocumentText = (document: number) =>
  SystemInfo.privacyContent?.[DOCUMENT_KEYS[document]] || "";

export function copyDocument(document: number) {
  const url = getDocumentUrl(document);
  if (url) core.Device.setClipboardData({ data: url, success: () => GF.showTip("i18n_11205") });
  else core.Device.setClipboardData({ data: core.I18N.getCfgString(getDocumentText(document)) });
}

/** Shows a document in the way that the settings define. Without a URL, it opens in the game. */
export function showDocument(document: number) {
  const url = getDocumentUrl(document);
  if (!url) openWindow("privacy_window", { idx: document });
  else if (SystemInfo.jumpPrivacyUrl) core.Device.openUrl({ url });
  else copyDocument(document);
}
