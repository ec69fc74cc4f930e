/*
 * Builds one milestone row in which the bar and the claim button take nearly the same spot; the
 * button and the check mark start inactive, so at first the bar shows beside an empty reward node.
 */
import { bar } from "#kit/bars";
import { node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { row } from "#kit/panels";

const SIZE = { width: 330, height: 150 };

/** A milestone: the progress, the reward, and the button that claims it. */
export default () =>
  row("mine_region_pro", SIZE, [
    bar("bar", { x: -48, y: -46, width: 200, height: 36, color: "orange", text: "" }),
    node("reward", { x: 110, y: 0, width: 90, height: 90 }),
    sprite("done", "images/icon/check", { x: 110, y: -10, width: 64, height: 64, active: false }),
    button("claim:but", "green", "i18n_267", { x: -48, y: -44, width: 208, height: 56, active: false }),
  ]);
