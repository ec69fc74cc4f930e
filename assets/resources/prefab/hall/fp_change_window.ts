import { label, node, SCREEN, sliced, sprite } from "#kit/build";
import { inLine } from "#kit/buttons";

/** Low enough not to cover fights and windows. In the hall, it covers the chat line. */
const BOTTOM = 124;

export default () =>
  node("fp_change_window", { bottom: 0, stays: true, ...SCREEN }, [
    sliced(
      "panel",
      "images/kit/toast",
      { bottom: BOTTOM, width: 380, height: 66, components: [inLine(10)] },
      [
        sprite("sword:spr", "images/icon/weapon", { width: 46, height: 46 }),
        label("power:lab", "", "bright"),
        sprite("arrow:spr", "images/icon/gain", { width: 34, height: 34 }),
        label("change:lab", "", "bright"),
      ],
    ),
  ]);
