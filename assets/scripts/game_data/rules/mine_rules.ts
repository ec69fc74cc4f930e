/** Width of the mine in blocks. Rows are counted downwards from 1. */
export const MINE_COLUMNS = 6;
const VISIBLE_ROWS = 7;

/** Tools, by item ID. */
export enum MineTool {
  Pickaxe = 11070001,
  Drill = 11070002,
  Dynamite = 11070003,
  GoldenPickaxe = 11070011,
}

/** Currency for research. */
export const ORE_ID = 11070004;

/** Offset from the block on which a tool is used: to the right, and down. */
export type MineOffset = readonly [dx: number, dy: number];

/** Returns the key of a block in all maps of blocks. */
export const getBlockKey = (x: number, y: number) => (y << 8) + x;

/** Returns the rows in view for a player who has reached this depth. */
export function getVisibleRows(depth: number) {
  const last = Math.max(depth + 1, VISIBLE_ROWS);
  return { first: last - VISIBLE_ROWS + 1, last };
}

const PICKAXE_BLOCKS: readonly MineOffset[] = [[0, 0]];

/** All blocks at most two steps away, which includes the diagonal neighbors. */
const DYNAMITE_BLOCKS = [-2, -1, 0, 1, 2]
  .flatMap((dy) => [-2, -1, 0, 1, 2].map((dx): MineOffset => [dx, dy]))
  .filter(([dx, dy]) => Math.abs(dx) + Math.abs(dy) <= 2);

/**
 * Returns the blocks that a drill clears: all of its column that is in view, and two more that widen the hole
 * at the bottom.
 */
function getDrillBlocks(y: number, depth: number): MineOffset[] {
  const { first, last } = getVisibleRows(depth);
  const column = Array.from({ length: last - first + 1 }, (_, row): MineOffset => [0, first + row - y]);
  return [...column, [-1, last - y], [1, last - y]];
}

/** Returns the offsets that a tool reaches from a block in row `y`. */
export function getReachedBlocks(tool: number, y: number, depth: number): readonly MineOffset[] {
  if (tool === MineTool.Dynamite) return DYNAMITE_BLOCKS;
  return tool === MineTool.Drill ? getDrillBlocks(y, depth) : PICKAXE_BLOCKS;
}

export const isPickaxe = (tool: number) => tool === MineTool.Pickaxe || tool === MineTool.GoldenPickaxe;

interface League {
  ID: number;
  UpLevel: readonly number[];
  UnchangedLevel: readonly number[];
  DownLevel: readonly number[];
}

/** Whether a rank is in a band. A band may be empty: there is no way down from the first league. */
const isInBand = (band: readonly number[], rank: number) =>
  band.length === 2 && Math.min(...band) <= rank && rank <= Math.max(...band);

/**
 * Returns the league after a season of the mining championship. `change` is -1 for down, 0 for staying, 1 for
 * up. Undefined if the rank is in no band, or the league is unknown.
 */
export function findNextLeague<Row extends League>(leagues: readonly Row[], league: number, rank: number) {
  const index = leagues.findIndex(({ ID }) => ID === league);
  const row = leagues[index];
  if (!row) return undefined;
  if (isInBand(row.DownLevel, rank)) return { row: leagues[Math.max(0, index - 1)], change: -1 };
  if (isInBand(row.UnchangedLevel, rank)) return { row, change: 0 };
  if (isInBand(row.UpLevel, rank))
    return { row: leagues[Math.min(leagues.length - 1, index + 1)], change: 1 };
  return undefined;
}
