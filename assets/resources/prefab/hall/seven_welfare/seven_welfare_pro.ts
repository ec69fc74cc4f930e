import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { palette } from "#kit/palette";

const TILE_WIDTH = 84;

/** Makes a chest wobble until the player opens it. */
const hopClip = {
  name: "ready",
  seconds: 1.2,
  wrap: "loop",
  tracks: [
    {
      path: "icon:spr",
      property: "angle",
      keys: [
        [0, 0],
        [0.1, 12],
        [0.2, -12],
        [0.3, 8],
        [0.4, 0],
        [1.2, 0],
      ],
    },
  ],
};

export default () =>
  node(
    "seven_welfare_pro",
    {
      width: TILE_WIDTH,
      height: 142,
      components: [pressable(), part("Animation", { clips: [hopClip] }), part("seven_welfare_pro")],
    },
    [
      sprite("box_effect", "images/common/glow", {
        y: 28,
        width: 134,
        height: 134,
        color: palette.yellow,
        active: false,
      }),
      nineSlice("tile", "images/kit/slot", { y: 28, width: TILE_WIDTH, height: TILE_WIDTH }),
      sprite("icon:spr", "", { y: 32, width: 62, height: 62 }),
      label("num:lab", "", "brightTiny", { y: 0, width: TILE_WIDTH, height: 28 }),
      sprite("mask", "", { y: 32, width: 62, height: 62, color: palette.quiet, active: false }, [
        sprite("check", "images/kit/check", { width: 62, height: 62 }),
      ]),
      sprite("lock", "images/icon/lock", { x: 28, y: 58, width: 34, height: 34 }),
      label("task_pro:lab", "", "bright", { y: -54, width: TILE_WIDTH, height: 32 }),
    ],
  );
