import { DESIGN_SIZE, label, nineSlice, node, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";

/**
 * Distance from the lower edge, small enough not to cover fights and windows. In the hall, the chat line is
 * covered.
 */
const BOTTOM_MARGIN = 124;

export default () =>
  node("fp_change_window", { bottom: 0, pinned: true, ...DESIGN_SIZE }, [
    nineSlice(
      "panel",
      "images/kit/toast",
      { bottom: BOTTOM_MARGIN, width: 380, height: 66, components: [rowLayout(10)] },
      [
        sprite("sword:spr", "images/icon/weapon", { width: 46, height: 46 }),
        label("power:lab", "", "bright"),
        sprite("arrow:spr", "images/icon/gain", { width: 34, height: 34 }),
        label("change:lab", "", "bright"),
      ],
    ),
  ]);
