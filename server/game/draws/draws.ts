import type { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { PURPLE_QUALITY } from "#scripts/game_data/rules/draw_rules";
import { getAdDrawCount } from "#scripts/game_data/rules/draw_sizes";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { countItem, give, pay } from "../bag";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { getPropValue } from "../properties";
import { advanceQuests } from "../quest_progress";
import { pickIndexByWeight, pickRandom, rollInteger } from "../random";
import { Code, RequestError, requireInteger, requireText } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

interface Pool {
  /** Name of the pool in the tables of levels and quests. */
  name: string;
  /** `TargetType` of the row in `UnlockSystemData` with the conditions for the pool. */
  unlockKey: string;
  /** Row of `DrawCardConstConfigData` with the ticket prices. */
  ticketRow: number;
  getItemIds(): readonly number[];
}

const { ItemConfigData, DrawCardConstData, DrawCardData } = tables;

/** Summon pools, by ID. */
export const pools: Record<number, Pool> = {
  1: {
    name: "equip",
    unlockKey: "ShopEquip",
    ticketRow: 3,
    getItemIds: () => [...ItemConfigData.getAllWeapon(), ...ItemConfigData.getAllArmor()],
  },
  2: { name: "skill", unlockKey: "ShopSkill", ticketRow: 4, getItemIds: () => ItemConfigData.getAllSill() },
  3: {
    name: "partner",
    unlockKey: "ShopPartner",
    ticketRow: 2,
    getItemIds: () => ItemConfigData.getAllPartner(),
  },
};

/**
 * The draw that brings a pool to this many items contains one purple item, unless the draw is for an ad. The
 * first draw for an ad also contains one, if it comes earlier. All other items until then are common, because
 * the pool is at level 1.
 */
const FIRST_BIG_DRAW = 35;

/** Items with this ID or a higher one are tools for developers. */
export const FIRST_DEVELOPER_ITEM_ID = 12_000_000;

/** The drawn items, by 0-based position in the draw. */
type Drawn = Record<number, [itemId: number, count: number]>;

const sizeByMode = { min_draw: "min", max_draw: "max", pro_draw: "pro" } as const;

export const handlers: Handlers = {
  Draw_Card({ record }, { drawType, drawMode }) {
    const type = requireInteger(drawType);
    checkOpen(record, type);
    const card = getOrCreateCard(record, type);
    const mode = requireText(drawMode);
    if (mode === "privilege_draw") {
      if (card.FreeCallCount >= getPropValue(record, "FreeCallProp"))
        throw new RequestError(Code.TooFewItems);
      card.FreeCallCount++;
      return { Rewards: draw(record, type, getFreeDrawCount(record, type)) };
    }
    if (!Object.hasOwn(sizeByMode, mode)) throw new RequestError(Code.IllegalParameter);
    const size = sizeByMode[mode as keyof typeof sizeByMode];
    if (size === "pro" && card.level < (DrawCardConstData.getConst("proUnlockLevel") ?? 0)) {
      throw new RequestError(Code.Locked);
    }
    pay(record, getPrice(record, type, size));
    return { Rewards: draw(record, type, DrawCardConstData.getConst(`${size}DrawCount`) ?? 0) };
  },

  Draw_Refresh() {},
};

export function onNewDay({ record }: Player) {
  for (const card of record.DrawManager.values()) card.FreeCallCount = 0;
}

/**
 * Returns the number of items in a free draw, or in one for an ad. It grows with each ad that the player has
 * ever watched for the pool, up to a maximum.
 */
function getFreeDrawCount(record: GamePlayer, type: number) {
  return getAdDrawCount(DrawCardConstData, countWatchedAds(record, type));
}

const countWatchedAds = (record: GamePlayer, type: number) =>
  record.ADSManager.ADSInfos.get(AD_PLACEMENTS[type])?.Times ?? 0;

/** Ad placements by pool. */
export const AD_PLACEMENTS: Record<number, number> = { 1: 15, 2: 17, 3: 16 };

export function drawForAd(record: GamePlayer, type: number) {
  checkOpen(record, type);
  return draw(record, type, getFreeDrawCount(record, type), true);
}

function checkOpen(record: GamePlayer, type: number) {
  const pool = pools[type];
  if (!pool) throw new RequestError(Code.IllegalParameter);
  if (!isUnlocked(record, pool.unlockKey)) throw new RequestError(Code.Locked);
}

/** Returns the price: first tickets, then gems for the missing ones. */
function getPrice(record: GamePlayer, type: number, size: "min" | "max" | "pro") {
  const gems = DrawCardConstData.getOne(1) as Prices;
  const tickets = DrawCardConstData.getOne(pools[type].ticketRow) as Prices;
  const ticketPrice = tickets[`${size}DrawPrice`];
  const ticketId = tickets[`${size}DrawItemId`];
  const paidTickets = Math.min(countItem(record, ticketId), ticketPrice);
  const gemCount = Math.ceil((gems[`${size}DrawPrice`] * (ticketPrice - paidTickets)) / ticketPrice);
  return [
    { itemId: ticketId, count: paidTickets },
    { itemId: gems[`${size}DrawItemId`], count: gemCount },
  ];
}

type Prices = TableRow<"DrawCardConstConfigData">;

function getOrCreateCard(record: GamePlayer, type: number) {
  if (!pools[type]) throw new RequestError(Code.IllegalParameter);
  return record.DrawManager.getOrCreate(type, { level: 1 });
}

function draw(record: GamePlayer, type: number, count: number, isForAd = false): Drawn {
  const pool = pools[type];
  const card = getOrCreateCard(record, type);
  const weights = DrawCardData.getWeights(card.level, pool.name);
  if (weights.length === 0) throw new RequestError(Code.IllegalParameter);
  const items = pool.getItemIds().filter((id) => id < FIRST_DEVELOPER_ITEM_ID);
  const { drawCardCount: before } = card;
  const isFirst = isForAd ? countWatchedAds(record, type) === 0 : before + count >= FIRST_BIG_DRAW;
  const luckyIndex = isFirst && before < FIRST_BIG_DRAW ? rollInteger(0, count - 1) : -1;
  const drawnIds = Array.from({ length: count }, (_, index) => {
    const quality = index === luckyIndex ? PURPLE_QUALITY : 1 + pickIndexByWeight(weights);
    return pickRandom(items.filter((id) => ItemConfigData.getItemQuality(id) === quality));
  });
  give(
    record,
    drawnIds.map((itemId) => ({ itemId, count: 1 })),
  );
  gainExperience(card, pool.name, count);
  advanceQuests(record, "all_summon", count, pool.name);
  return Object.fromEntries(drawnIds.map((itemId, index) => [index, [itemId, 1]]));
}

/** Adds experience to a pool. On the highest level, the bar stays full. */
function gainExperience(
  card: InstanceType<typeof GameEntity.GameDrawCard>,
  pool: string,
  experience: number,
) {
  card.drawCardCount += experience;
  let neededExp = DrawCardData.getExp(card.level, pool);
  // Players of an older version may be above the table's last level.
  if (neededExp === undefined) return;
  card.exp += experience;
  while (card.exp >= neededExp && DrawCardData.getExp(card.level + 1, pool)) {
    card.exp -= neededExp;
    card.level++;
    neededExp = DrawCardData.getExp(card.level, pool) ?? 0;
  }
  card.exp = Math.min(card.exp, neededExp);
}
