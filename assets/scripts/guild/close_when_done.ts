import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/facts/global_functions";

/** Tells that a change to the guild was made; one that was refused can be tried again. */
export function closeWhenDone(window: BaseWindow, answer: { Code?: number } | undefined) {
  if (answer?.Code !== 0) return;
  GF.showTip("i18n_891");
  if (window.isAlive) window.close();
}
