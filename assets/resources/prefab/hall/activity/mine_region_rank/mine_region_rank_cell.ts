/*
 * Builds one row of the block ranking, with the medal and the rank number on the same spot.
 */
import { label, node, sprite } from "#kit/build";
import { rowBackgrounds } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";

const SIZE = { width: 676, height: 84 };
/**
 * Child positions count from the row's center, so the left edge is -338 and the medal is centered
 * at -284.
 */
const LEFT = -SIZE.width / 2;

export default () =>
  node("mine_region_rank_cell", SIZE, [
    ...rowBackgrounds(SIZE),
    sprite("medal:spr", "", { x: LEFT + 54, width: 64, height: 64 }),
    label("number:lab", "", outlined(28), { x: LEFT + 54, width: 70, height: 40 }),
    label("name:lab", "", "strong", { left: 110, width: 320, height: 40 }),
    sprite("ore", "images/hall/mine/ore_11080009", { x: 176, width: 54, height: 54 }),
    label("count:lab", "", textStyles.heading, { x: 262, width: 116, height: 40 }),
  ]);
