import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";

/** The user agreement, the privacy policy and the one for children, in the order of their numbers. */
const names = ["terms", "privacy", "yy_18_policy"] as const;

export const addressOf = (document: number) => SystemInfo.privacyUrl?.[names[document]] || "";

export const textOf = (document: number) => SystemInfo.privacyContent?.[names[document]] || "";

export function copyDocument(document: number) {
  const url = addressOf(document);
  if (url) core.Device.setClipboardData({ data: url, success: () => GF.showTip("i18n_11205") });
  else core.Device.setClipboardData({ data: core.I18N.getCfgString(textOf(document)) });
}

/** Shows a document in the way that the settings define. Without a URL, it opens in the game. */
export function showDocument(document: number) {
  const url = addressOf(document);
  if (!url) openWindow("privacy_window", { idx: document });
  else if (SystemInfo.jumpPrivacyUrl) core.Device.openUrl({ url });
  else copyDocument(document);
}
