import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";

/** Shows a tip and closes the window if the request succeeded. Otherwise the player can try again. */
export function closeOnSuccess(window: BaseWindow, response: { Code?: number } | undefined) {
  if (response?.Code !== 0) return;
  GF.showTip("i18n_891");
  if (window.isAlive) window.close();
}
