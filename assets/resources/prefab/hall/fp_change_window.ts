import { DESIGN_SIZE, label, nineSlice, node, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";

/**
 * Distance of the notice from the lower edge of the screen. There, it doesn't cover fights and windows, only
 * the hall's chat line.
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
        // Both images load with the window, so that the first loss doesn't show the arrow of a gain.
        sprite("gain", "images/icon/gain", { width: 34, height: 34 }),
        sprite("loss", "images/icon/loss", { width: 34, height: 34 }),
        label("change:lab", "", "bright"),
      ],
    ),
  ]);
