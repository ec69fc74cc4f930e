/** The mine is so many blocks wide; the rows are counted downwards from 1. */
export const MINE_COLUMNS = 6;
/** How many rows a player sees of it. */
const ROWS_IN_VIEW = 7;

/** The tools, by their items. */
export enum MineTool {
  Pickaxe = 11070001,
  Drill = 11070002,
  Dynamite = 11070003,
  GoldenPickaxe = 11070011,
}

/** Research is paid with it. */
export const ORE = 11070004;

/** From the block that the tool is put on: to the right, and down. */
export type MineOffset = readonly [dx: number, dy: number];

/** What all maps of blocks go by. */
export const mineKey = (x: number, y: number) => (y << 8) + x;

/** The rows that a player sees who has come so deep. */
export function mineRowsInView(deep: number) {
  const last = Math.max(deep + 1, ROWS_IN_VIEW);
  return { first: last - ROWS_IN_VIEW + 1, last };
}

const PICKAXE: readonly MineOffset[] = [[0, 0]];

/** All that is at most two steps away, and the corners next to it. */
const DYNAMITE = [-2, -1, 0, 1, 2]
  .flatMap((dy) => [-2, -1, 0, 1, 2].map((dx): MineOffset => [dx, dy]))
  .filter(([dx, dy]) => Math.abs(dx) + Math.abs(dy) <= 2);

/** A drill goes through all of its column that is in view, and widens the hole at its end. */
function drillReach(y: number, deep: number): MineOffset[] {
  const { first, last } = mineRowsInView(deep);
  const column = Array.from({ length: last - first + 1 }, (_, row): MineOffset => [0, first + row - y]);
  return [...column, [-1, last - y], [1, last - y]];
}

/** What a tool reaches from a block in row `y`. */
export function mineReach(tool: number, y: number, deep: number): readonly MineOffset[] {
  if (tool === MineTool.Dynamite) return DYNAMITE;
  return tool === MineTool.Drill ? drillReach(y, deep) : PICKAXE;
}

export const isPickaxe = (tool: number) => tool === MineTool.Pickaxe || tool === MineTool.GoldenPickaxe;

interface League {
  ID: number;
  UpLevel: readonly number[];
  UnchangedLevel: readonly number[];
  DownLevel: readonly number[];
}

/** A league may have no band: the first one leads nowhere down. */
const isIn = (band: readonly number[], rank: number) =>
  band.length === 2 && Math.min(...band) <= rank && rank <= Math.max(...band);

/** Where a rank of the mining championship leads from a league: -1 down, 0 nowhere, 1 up. Nothing below all bands. */
export function leagueAfter<Row extends League>(leagues: readonly Row[], league: number, rank: number) {
  const place = leagues.findIndex(({ ID }) => ID === league);
  const row = leagues[place];
  if (!row) return undefined;
  if (isIn(row.DownLevel, rank)) return { row: leagues[Math.max(0, place - 1)], change: -1 };
  if (isIn(row.UnchangedLevel, rank)) return { row, change: 0 };
  if (isIn(row.UpLevel, rank)) return { row: leagues[Math.min(leagues.length - 1, place + 1)], change: 1 };
  return undefined;
}
