import { GF } from "#scripts/global/global_functions";

/** Tells that the login failed; all that the player can do about it is to try again. */
export function askToRetry(retry: () => void) {
  GF.showModal("i18n_3", "i18n_12064", () => retry());
}
