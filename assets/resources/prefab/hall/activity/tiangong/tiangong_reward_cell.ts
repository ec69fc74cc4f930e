import { label, nineSlice, node, part, sprite } from "#kit/build";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";

const SIZE = { width: 676, height: 116 };

/** A floor of the journey, and its reward. */
export default () =>
  node("tiangong_reward_cell", { ...SIZE, components: [part("tiangong_reward_cell")] }, [
    row("board:spr", SIZE),
    nineSlice("tag:spr", "images/hall/dungeon/bg1", { x: -230, width: 186, height: 68 }, [
      label("name:lab", "", outlined(28), { width: 158, height: 42 }),
    ]),
    node("items", {
      x: 46,
      width: 340,
      height: 96,
      components: [part("Layout", { type: "row", spacing: 12, alignX: "left", shrinks: true })],
    }),
    sprite("check", "images/icon/check", { x: 282, width: 66, height: 66, active: false }),
    sprite("lock", "images/icon/lock", { x: 282, width: 60, height: 60, active: false }),
    sprite("here", "images/icon/journey", { x: 278, width: 76, height: 76, active: false }),
    nineSlice("chosen", "images/kit/chosen", {
      width: SIZE.width + 8,
      height: SIZE.height + 8,
      active: false,
    }),
  ]);
