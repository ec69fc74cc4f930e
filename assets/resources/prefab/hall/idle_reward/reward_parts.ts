import { label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { TILE_WIDTH } from "#kit/items";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { table } from "#kit/windows";

const GAP = 18;

export const REWARDS_WIDTH = 4 * TILE_WIDTH + 5 * GAP;

const row = node("idle_reward_cell", { width: REWARDS_WIDTH, height: TILE_WIDTH + GAP }, [
  node("content", {
    x: (GAP - REWARDS_WIDTH) / 2,
    anchorX: 0,
    width: REWARDS_WIDTH - GAP,
    height: TILE_WIDTH,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  }),
]);

/** The number of coins, next to the image of a large coin. */
export const coins = (options: NodeOptions) =>
  nineSlice("coin_content", "images/kit/pill", { width: 250, height: 58, ...options }, [
    sprite("coin", "images/item/item_11011002", { left: -14, width: 78, height: 78 }),
    label("count", "", textStyles.title, { x: 24, width: 160, height: 50 }),
  ]);

/** The items, four in a row. */
export const items = (top: number, rows: number) => {
  const height = rows * (TILE_WIDTH + GAP) + GAP;
  return [
    inner("board", { top, width: REWARDS_WIDTH + 16, height }),
    table("common_table_view", row, {
      top: top + GAP / 2,
      width: REWARDS_WIDTH,
      height: height - GAP,
      // Add no space between rows, because they have their own.
      values: { spacing: 0 },
    }),
  ];
};
