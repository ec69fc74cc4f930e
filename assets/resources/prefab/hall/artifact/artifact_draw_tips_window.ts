/*
 * Builds a pop-up for choosing how many of an item to use. It shows the item and the number held,
 * then a count between buttons that lower and raise it, and a button to go on.
 */
import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

/**
 * Matched by index with the positions below, so "-10" becomes "step1" at -216 and "+10" becomes
 * "step4" at 216. The leading sign also picks the color: blue for minus, green for the others.
 */
const STEP_TEXTS = ["-10", "-1", "+1", "+10"];
const STEP_BUTTON_OPTIONS = { width: 92, height: 76, size: 28 };
/** Horizontal positions of the buttons that change the selected count, which is between them. */
const BUTTON_X = [-216, -116, 116, 216];

/**
 * The count's board spans 252 to 320 and the step buttons 248 to 324, so both are centered at 286.
 */
export default () =>
  popUp("artifact_draw_tips_window", "i18n_3", { width: 580, height: 500 }, [
    sprite("quality:spr", "images/item/quality_1", { top: 70, ...TILE_SIZE }),
    sprite("icon:spr", "", { top: 86, width: 76, height: 76 }),
    label("held:lab", "x20", "strong", { top: 190, width: 200 }),
    ...STEP_TEXTS.map((step, index) =>
      button(`step${index + 1}`, step.startsWith("-") ? "blue" : "green", step, {
        ...STEP_BUTTON_OPTIONS,
        x: BUTTON_X[index],
        top: 248,
      }),
    ),
    inner("board", { top: 252, width: 120, height: 68 }),
    label("count:lab", "1", "heading", { top: 267, width: 104 }),
    button("use:but", "orange", "i18n_506", { bottom: 36, width: 280, height: 92 }),
  ]);
