import { node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { ground } from "./ground";

const BLOCK_SIZE = { width: 80, height: 80 };

export default () =>
  node("dig_treasure_box", BLOCK_SIZE, [
    node("root", BLOCK_SIZE, [
      ground("#e9c27d"),
      sprite("btn", "images/hall/activity/dig_treasure/dig_closed", {
        ...BLOCK_SIZE,
        components: [pressable(0.9)],
      }),
    ]),
  ]);
