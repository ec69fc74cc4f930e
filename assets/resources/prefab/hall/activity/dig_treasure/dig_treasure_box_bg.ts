import { node, sprite } from "#kit/build";
import { ground } from "./ground";

const BLOCK_SIZE = { width: 80, height: 80 };

export default () =>
  node("dig_treasure_box_bg", BLOCK_SIZE, [
    ground("#dcae62"),
    sprite("hole", "images/hall/activity/dig_treasure/dig_open", BLOCK_SIZE),
  ]);
