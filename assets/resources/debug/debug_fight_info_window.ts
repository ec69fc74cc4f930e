import { ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { plate } from "#kit/panels";
import { textStyles } from "#kit/text";

const WIDTH = 470;
const LINE_HEIGHT = 52;
const BAR_COUNT = 6;

const gloopBar = (name: string) =>
  node(
    name,
    { width: WIDTH - 24, height: LINE_HEIGHT, active: false, components: [part("debug_fight_info_bar")] },
    [
      label("name:lab", "", textStyles.brightTiny, { left: 4, top: 0, width: 120, height: 26 }),
      label("figures:lab", "", textStyles.brightTiny, {
        right: 34,
        top: 0,
        width: 286,
        height: 26,
        align: "right",
      }),
      nineSlice(
        "share:pro",
        "images/kit/hp_back",
        {
          bottom: 4,
          width: WIDTH - 24,
          height: 17,
          components: [
            part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: WIDTH - 32, progress: 0 }),
          ],
        },
        [
          nineSlice("value", "images/kit/hp_yellow", {
            x: 16 - WIDTH / 2,
            anchorX: 0,
            width: WIDTH - 32,
            height: 9,
          }),
        ],
      ),
    ],
  );

/** A window beside the fight, so that both can be read at the same time. */
export default () =>
  node("debug_fight_info_window", DESIGN_SIZE, [
    plate("window", { x: -110, y: -160, width: WIDTH, height: BAR_COUNT * LINE_HEIGHT + 90 }, [
      node(
        "list",
        {
          top: 10,
          width: WIDTH,
          height: BAR_COUNT * LINE_HEIGHT,
          components: [part("Layout", { type: "column", alignY: "top" })],
        },
        Array.from({ length: BAR_COUNT }, (_, i) => gloopBar(`bar${i + 1}`)),
      ),
      button("reset:but", "blue", "清零", { bottom: 6, width: 160, height: 72 }),
      roundButton("close:but", "close", { right: -16, top: -16, width: 56 }),
    ]),
  ]);
