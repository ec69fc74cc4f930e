/*
 * Builds a small pop-up with a hint, a choice of qualities and a button to confirm.
 */
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { choices } from "#kit/toggles";
import { popUp } from "#kit/windows";

/** Names of the qualities, from rare to mythic. */
const QUALITY_TEXTS = ["i18n_537", "i18n_538", "i18n_539", "i18n_540"];

/**
 * Two columns put the four qualities in two rows, between the hint and the button. A fifth quality
 * would start a third row.
 */
export default () =>
  popUp("artifact_awake_select_window", "i18n_12080", { width: 560, height: 420, ribbon: "blue" }, [
    label("hint:lab", "i18n_31160007", "text", { top: 68, width: 480 }),
    choices("qualities", QUALITY_TEXTS, { top: 126, width: 480, columns: 2 }),
    button("ok:but", "green", "i18n_27", { bottom: 36, width: 280, height: 92 }),
  ]);
