import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameMineManager, MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import {
  getBlockKey,
  getReachedBlocks,
  getVisibleRows,
  isPickaxe,
  MINE_COLUMNS,
  MineTool,
  ORE_ID,
} from "#scripts/game_data/rules/mine_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { countItem, getOrCreateStack, give, pay } from "../bag";
import { rollBoxContents } from "../boxes";
import { giveDugCookies } from "../celebration/cookie_factory";
import { scoreOres } from "../contests/mine_championship";
import { getNowInSeconds } from "../days";
import { sumResearch } from "../growth/research";
import type { Handlers } from "../handler";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { countDugBlocks } from "./mine_region";
import { growMine } from "./mine_rows";

/** Row of `GlobalConfigData` with the seconds until there is a new pickaxe. */
const SECONDS_PER_PICKAXE_ROW = 5000;
/** Row of `GlobalConfigData` with the number of pickaxes up to which the timer adds new ones. */
const REFILL_LIMIT_ROW = 5001;
/** Tools at the start, with the settings row for the number of each. */
const STARTING_TOOLS: readonly (readonly [tool: MineTool, count: number])[] = [
  [MineTool.Pickaxe, 5002],
  [MineTool.Drill, 5003],
  [MineTool.Dynamite, 5004],
];
/** Tool that an ad brings, and settings row with the number, by ad placement. */
const TOOL_BY_AD: Record<number, readonly [tool: MineTool, count: number]> = {
  1: [MineTool.Pickaxe, 5010],
  2: [MineTool.Drill, 5012],
  3: [MineTool.Dynamite, 5011],
};
export const MINE_ADS = Object.keys(TOOL_BY_AD).map(Number);

/**
 * Number of rows above the view that stay in the record, because they are still visible while the view moves.
 */
const ROWS_KEPT_ABOVE = 8;
/**
 * Number of rows above the view for which data about rooms stays in the record. The first room's data is
 * stored at the top of the mine, far above the room.
 */
const ROOM_ROWS_KEPT_ABOVE = 30;

export function giveToolsForAd(record: GamePlayer, _argument: number, placement: number) {
  const [itemId, countRow] = TOOL_BY_AD[placement];
  return give(record, [{ itemId, count: getSetting(countRow) }]);
}

/** Adds the pickaxes that are due, and returns the state of their timer. */
function refillPickaxes(record: GamePlayer) {
  const mine = record.MineManager;
  const cd = Math.ceil(getSetting(SECONDS_PER_PICKAXE_ROW) / (1 + sumResearch(record, "PickaxeChargeSpeed")));
  const TieGaoMax = getSetting(REFILL_LIMIT_ROW) + sumResearch(record, "PickaxeLimit");
  const missingCount = Math.max(0, TieGaoMax - countItem(record, MineTool.Pickaxe));
  const regainedCount = Math.floor((getNowInSeconds() - mine.LastRefreshTime) / cd);
  if (missingCount > 0 && regainedCount > 0)
    getOrCreateStack(record, MineTool.Pickaxe).Count += Math.min(missingCount, regainedCount);
  // If no pickaxe is missing, restart the timer, so that it runs from the next use of a pickaxe.
  mine.LastRefreshTime =
    regainedCount >= missingCount ? getNowInSeconds() : mine.LastRefreshTime + regainedCount * cd;
  return { cd, cdLeft: mine.LastRefreshTime + cd - getNowInSeconds(), TieGaoMax };
}

function enterMine(record: GamePlayer) {
  if (!isUnlocked(record, "TerritoryMine")) throw new RequestError(Code.Locked);
  const mine = record.MineManager;
  if (mine.DeepEnd > 0) return mine;
  growMine(mine);
  for (const cell of mine.Items.values())
    if (cell.SlotType === SlotType.Blank && cell.Y === 1) lightCell(mine, cell);
  mine.LastRefreshTime = getNowInSeconds();
  give(
    record,
    STARTING_TOOLS.map(([itemId, count]) => ({ itemId, count: getSetting(count) })),
  );
  return mine;
}

/**
 * Lights a cell. From a free one, the light spreads to its neighbors, and on through all connected free
 * cells.
 */
function lightCell(mine: GameMineManager, cell: MineItem) {
  cell.Bright = 1;
  mine.Deep = Math.max(mine.Deep, cell.Y);
  if (cell.SlotType !== SlotType.Blank) return;
  for (const [dx, dy] of [
    [0, 1],
    [-1, 0],
    [1, 0],
    [0, -1],
  ]) {
    const next = mine.Items.get(getBlockKey(cell.X + dx, cell.Y + dy));
    if (next && !next.Bright) lightCell(mine, next);
  }
}

/** Gives the player an ore or the contents of a chest. Research increases the amount of ore. */
function giveBoxContents(record: GamePlayer, boxId: number): ItemCount {
  const [{ itemId, count }] = rollBoxContents(record, boxId, 1);
  const factor = itemId === ORE_ID ? 1 + sumResearch(record, "OreObtainAmount") : 1;
  const reward = { itemId, count: Math.round(count * factor) };
  give(record, [reward]);
  return reward;
}

type FoundItems = Record<number, [itemId: number, count: number]>;

function takeContents(record: GamePlayer, cell: MineItem, boxId: number, foundItems: FoundItems) {
  const { itemId, count } = giveBoxContents(record, boxId);
  foundItems[getBlockKey(cell.X, cell.Y)] = [itemId, count];
  cell.OreType = 0;
  cell.BoxId = 0;
}

const CHEST_SHOW_TYPE = 4;

/** Hits a block, and returns whether it broke. Ore is collected; a chest stays until it is opened. */
function hitCell(record: GamePlayer, cell: MineItem, force: number, foundItems: FoundItems) {
  if (cell.SlotType === SlotType.Blank) return false;
  cell.HP = Math.max(0, cell.HP - force);
  if (cell.HP > 0) return false;
  cell.SlotType = SlotType.Blank;
  const { boxID = 0, showType = 0 } = tables.MineOreData.getOne(cell.OreType) ?? {};
  if (showType === CHEST_SHOW_TYPE) cell.BoxId = boxID;
  else if (boxID) takeContents(record, cell, boxID, foundItems);
  lightCell(record.MineManager, cell);
  return true;
}

/**
 * Removes the rows above the view, except the nearest ones. The player gets the items that were lit there,
 * because they can't go back up.
 */
function removePassedRows(record: GamePlayer, foundItems: FoundItems) {
  const mine = record.MineManager;
  const { first } = getVisibleRows(mine.Deep);
  for (const cell of mine.Items.values()) {
    if (cell.Y < first && cell.BoxId && cell.Bright) takeContents(record, cell, cell.BoxId, foundItems);
    if (cell.Y < first - ROWS_KEPT_ABOVE) mine.Items.remove(getBlockKey(cell.X, cell.Y));
  }
  for (const mold of mine.Molds.values())
    if (mold.Y < first - ROOM_ROWS_KEPT_ABOVE) mine.Molds.remove(getBlockKey(mold.X, mold.Y));
}

function requireLitCell(mine: GameMineManager, x: number, y: number) {
  const cell = x <= MINE_COLUMNS ? mine.Items.get(getBlockKey(x, y)) : undefined;
  if (!cell?.Bright) throw new RequestError(Code.IllegalParameter);
  return cell;
}

export const handlers: Handlers = {
  MineOpen({ record }) {
    enterMine(record);
    return refillPickaxes(record);
  },

  /**
   * Adds the pickaxes that are due, and returns the state of their timer. Clients request this even for
   * players who have never been in the mine.
   */
  MineCheckTieGao: ({ record }) => (record.MineManager.DeepEnd > 0 ? refillPickaxes(record) : {}),

  MineDig(player, { Deep, X, ItemType }) {
    const { record } = player;
    const mine = enterMine(record);
    const tool = requireInteger(ItemType);
    const x = requireInteger(X);
    const y = requireInteger(Deep);
    const cell = requireLitCell(mine, x, y);
    const isSolid = ({ SlotType: slot }: MineItem) => slot !== SlotType.Blank;
    // All tools but pickaxes need a free cell.
    if (!(tool in MineTool) || (isSolid(cell) && !isPickaxe(tool)))
      throw new RequestError(Code.IllegalParameter);
    const cells = getReachedBlocks(tool, y, mine.Deep).flatMap(
      ([dx, dy]) => mine.Items.get(getBlockKey(x + dx, y + dy)) ?? [],
    );
    if (!cells.some(isSolid)) throw new RequestError(Code.NothingToHit);
    refillPickaxes(record);
    pay(record, [{ itemId: tool, count: 1 }]);
    const MineRewardData: FoundItems = {};
    const force = isPickaxe(tool) ? 1 : Number.POSITIVE_INFINITY;
    const brokenCells = cells
      .map((each) => ({ each, key: getBlockKey(each.X, each.Y), ore: each.OreType }))
      .filter(({ each }) => hitCell(record, each, force, MineRewardData));
    const ores = brokenCells.map(({ ore }) => ore);
    advanceQuests(record, "destroy_mine_lattice", ores.length);
    scoreOres(player, ores);
    countDugBlocks(player, ores.length);
    growMine(mine);
    removePassedRows(record, MineRewardData);
    const { cd, cdLeft } = refillPickaxes(record);
    return {
      cd,
      cdLeft,
      MineRewardData,
      ActRewardData: giveDugCookies(
        record,
        brokenCells.map(({ key }) => key),
      ),
    };
  },

  MineGetItem({ record }, { Deep, X }) {
    const cell = requireLitCell(enterMine(record), requireInteger(X), requireInteger(Deep));
    if (cell.SlotType !== SlotType.Blank || !cell.BoxId) throw new RequestError(Code.NotServed);
    const foundItems: FoundItems = {};
    takeContents(record, cell, cell.BoxId, foundItems);
    return { MineReward: Object.values(foundItems)[0] };
  },
};
