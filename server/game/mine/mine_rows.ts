import { GameEntity } from "#scripts/entity/game_entity";
import type { GameMineManager, MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import { getBlockKey, MINE_COLUMNS } from "#scripts/game_data/rules/mine_rules";
import { pickByWeight, pickRandom, rollInteger } from "../random";
import { getSetting, tables } from "../tables";

/** Row of `GlobalConfigData` with the number of rows that are added at a time. */
const ROWS_AT_A_TIME_ROW = 5006;
/** New rows are added if there are fewer than this below the player. */
const MIN_ROWS_AHEAD = 12;

const STONE_HITS = 3;
const COPPER = 1;
const SILVER = 2;
const BOMB_ON_GROUND = 16;
const CHEST = 18;
const GOLDEN_CHEST = 19;

/**
 * Weights of the ores near the surface and at `RICHEST_DEPTH`, by the ore's row in the table. Copper is
 * common, so that research lasts for more than a year. Tools get rarer, because players who dig straight down
 * would progress too fast otherwise.
 */
const ORE_WEIGHTS: readonly (readonly [ore: number, above: number, below: number])[] = [
  [COPPER, 60, 24],
  [SILVER, 14, 26],
  [3, 4, 16],
  [4, 6, 4],
  [5, 1.5, 5],
  [6, 0.3, 3],
  [7, 3, 6],
  [8, 1, 3],
  [9, 0.2, 1],
  [10, 4, 1.5],
  [11, 1, 1],
  [12, 1.5, 1],
  [13, 1, 0.75],
  [14, 1, 0.5],
  [15, 0.3, 0.5],
  [17, 1.5, 3],
  [CHEST, 1.5, 3],
  [GOLDEN_CHEST, 0.1, 1],
];
/** Row of the mine at which the ores are richest. */
const RICHEST_DEPTH = 300;
/**
 * Returns the share of stones in a row: few near the surface, and every fourth block at the richest depth.
 */
const getStoneShare = (y: number) => 0.08 + 0.17 * Math.min(1, y / RICHEST_DEPTH);

/** The entrance, already partly dug out: " " is blank, "." soil, "#" stone, "c" copper and "s" silver. */
const ENTRANCE_ROWS = ["c.  .c", "..  s.", ".    .", "c.  ..", ".   .c", ".s#.c."];

/** Number of rows and columns of a room, by its `moldIcon`. */
const ROOM_SIZES: Record<string, readonly [rows: number, columns: number]> = {
  room22: [2, 2],
  room23: [2, 3],
  room24: [2, 4],
  room26: [2, 6],
};
/**
 * The first room, which is the same for all players. Their records have 1 for its `X` and `Y`, because the
 * client adds the position in the table.
 */
const FIRST_ROOM = { mold: 1, x: 2, y: 16 };
/** Whether a room can appear any number of times. */
const isCommon = (mold: number) => mold > 100 && mold < 200;
/** Minimum and maximum number of rows from one room to the next. */
const ROOM_DISTANCE: readonly [min: number, max: number] = [11, 17];
const ROOM_FINDS = [CHEST, CHEST, CHEST, BOMB_ON_GROUND, BOMB_ON_GROUND, GOLDEN_CHEST];
/**
 * Items in rooms at the richest depth and below. Dynamite is rarer there, because good diggers would
 * otherwise never run out of it.
 */
const DEEP_ROOM_FINDS = [CHEST, CHEST, CHEST, CHEST, BOMB_ON_GROUND, GOLDEN_CHEST];

const setCell = (mine: GameMineManager, x: number, y: number, values: Partial<MineItem>) =>
  mine.Items.add(getBlockKey(x, y), Object.assign(new GameEntity.MineItem(), { X: x, Y: y, ...values }));

const createSoil = (OreType = 0) => ({ SlotType: SlotType.Soil, HP: 1, OreType });
const createStone = (OreType = 0) => ({ SlotType: SlotType.Stone, HP: STONE_HITS, OreType });

/** Returns a free cell with something to pick up. */
const createPickupCell = (OreType: number) => ({
  SlotType: SlotType.Blank,
  OreType,
  BoxId: tables.MineOreData.getField(OreType, "boxID") ?? 0,
});

function pickOre(y: number) {
  if (rollInteger(0, 1)) return 0;
  const depthFactor = Math.min(1, y / RICHEST_DEPTH);
  return pickByWeight(ORE_WEIGHTS, ([, above, below]) => above + (below - above) * depthFactor)[0];
}

function makeRow(mine: GameMineManager, y: number) {
  for (let x = 1; x <= MINE_COLUMNS; x++) {
    const isStone = rollInteger(1, 1000) <= getStoneShare(y) * 1000;
    setCell(mine, x, y, isStone ? createStone(pickOre(y)) : createSoil(pickOre(y)));
  }
}

function makeEntrance(mine: GameMineManager) {
  const blocks: Record<string, Partial<MineItem>> = {
    " ": { SlotType: SlotType.Blank },
    ".": createSoil(),
    "#": createStone(),
    c: createSoil(COPPER),
    s: createSoil(SILVER),
  };
  for (const [row, symbols] of ENTRANCE_ROWS.entries())
    for (const [column, symbol] of [...symbols].entries()) setCell(mine, column + 1, row + 1, blocks[symbol]);
  mine.DeepEnd = ENTRANCE_ROWS.length;
}

/** Digs out a room, with an item on every other tile. */
function digRoom(mine: GameMineManager, icon: string, left: number, top: number) {
  const [rows, columns] = ROOM_SIZES[icon];
  const finds = top < RICHEST_DEPTH ? ROOM_FINDS : DEEP_ROOM_FINDS;
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      const isFind = (row + column) % 2 === 1;
      setCell(
        mine,
        left + column,
        top + row,
        isFind ? createPickupCell(pickRandom(finds)) : { SlotType: SlotType.Blank },
      );
    }
}

function recordRoom(mine: GameMineManager, moldId: number, X: number, Y: number) {
  mine.Molds.add(getBlockKey(X, Y), Object.assign(new GameEntity.MineMold(), { moldId, X, Y }));
}

function makeRooms(mine: GameMineManager, from: number, to: number) {
  const rooms = Object.values(tables.MineMoldData.getAll()).filter(({ ID }) => isCommon(ID));
  for (let y = from + rollInteger(...ROOM_DISTANCE); y < to; y += rollInteger(...ROOM_DISTANCE)) {
    const { ID, moldIcon } = pickRandom(rooms);
    const x = rollInteger(1, MINE_COLUMNS - ROOM_SIZES[moldIcon][1] + 1);
    digRoom(mine, moldIcon, x, y);
    recordRoom(mine, ID, x, y);
  }
}

/** Adds rows when the player comes near the end of the mine. */
export function growMine(mine: GameMineManager) {
  if (mine.Deep + MIN_ROWS_AHEAD <= mine.DeepEnd) return;
  const isNew = mine.DeepEnd === 0;
  if (isNew) makeEntrance(mine);
  const from = mine.DeepEnd + 1;
  mine.DeepEnd += getSetting(ROWS_AT_A_TIME_ROW);
  for (let y = from; y <= mine.DeepEnd; y++) makeRow(mine, y);
  if (isNew) {
    const { mold, x, y } = FIRST_ROOM;
    digRoom(mine, tables.MineMoldData.getField(mold, "moldIcon") ?? "", x, y);
    recordRoom(mine, mold, 1, 1);
  }
  makeRooms(mine, isNew ? FIRST_ROOM.y + 2 : from, mine.DeepEnd);
}
