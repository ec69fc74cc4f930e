import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem } from "../bag";
import { getNowInSeconds, parseDateSeconds } from "../days";
import type { Player } from "../player";
import { gloopBook, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { isSoldOut, products } from "./products";
import { getRequiredFeatures } from "./required_features";

type Row = TableRow<"TimeLimitConfigData">;

const gloops = Object.values(gloopBook.getAll());
const rows = Object.values(tables.TimeLimitConfigData.getAll());
const featuresByOffer = new Map(
  rows.map(({ ID, productId }) => [ID, getRequiredFeatures(products.getField(productId, "content") ?? [])]),
);

declare module "../player" {
  interface ServerState {
    /** Number of fights that were lost today, by kind of fight. */
    defeats?: Record<number, number>;
  }
}

const STAGE_TYPE = 1;
const DATES_TYPE = 4;
const STAR_TYPES = [5, 6, 7];
const FRAGMENTS_TYPE = 8;
const ITEMS_TYPE = 9;
const DEFEATS_TYPE = 10;
const JOURNEY_TYPE = 20;
/** Kinds of offers whose condition can only be met once. */
const ONE_TIME_TYPES = [STAGE_TYPE, ...STAR_TYPES, JOURNEY_TYPE];

/** First stage with an offer of its own. Before that, players get none. */
const firstOfferStage = Math.min(
  ...rows.flatMap(({ type, condition }) => (type === STAGE_TYPE ? Number(condition) : [])),
);

const getDates = ({ condition }: Row) => condition.split(",").map(parseDateSeconds);

type OfferCondition = (player: Player, row: Row) => boolean;

const hasStars: OfferCondition = ({ record }, { condition }) =>
  record.GloopManager.values().reduce((sum, { Star }) => sum + Star, 0) >= Number(condition);

/** Conditions for an offer, by its kind. */
const conditionByType: Record<number, OfferCondition | undefined> = {
  [STAGE_TYPE]: ({ record }, { condition }) => record.MaxProgress >= Number(condition),
  ...Object.fromEntries(STAR_TYPES.map((type) => [type, hasStars])),
  /** Met once the player has won this many levels of the Heavenly Palace, in this run or an earlier one. */
  [JOURNEY_TYPE]: ({ record: { DungeonMgr } }, { condition }) => {
    const { Records, MaxRecords } = DungeonMgr;
    const clearedLevels = (Records.get(AppConst.WestJourneyId) ?? 1) - 1;
    return Math.max(clearedLevels, MaxRecords.get(AppConst.WestJourneyId) ?? 0) >= Number(condition);
  },
  /** "2,1,0" means at least one defeat today in fights of kind 2. */
  [DEFEATS_TYPE]: ({ serverState }, { condition }) => {
    const [kind, count] = condition.split(",").map(Number);
    return (serverState.defeats?.[kind] ?? 0) >= count;
  },
  [DATES_TYPE]: (_player, row) => {
    const [begin, end] = getDates(row);
    return begin <= getNowInSeconds() && getNowInSeconds() < end;
  },
  /**
   * Met by players who have at least half of the fragments for a gloop, but not all. Not met once the gloop
   * has all its stars.
   */
  [FRAGMENTS_TYPE]: ({ record }, { condition }) => {
    const [itemId, count] = condition.split(",").map(Number);
    const gloop = gloops.find((row) => row.noumenonId === itemId);
    if (!gloop) return false;
    const owned = record.GloopManager.get(gloop.ID);
    if (owned && owned.Star >= tables.GloopPromoteConfigData.getMaxStar(gloop.quality)) return false;
    const fragments = countItem(record, gloop.fragmentID);
    return fragments >= count / 2 && fragments < count;
  },
  /**
   * "11070001|11070011,100" is met by players who have more than 100 of one of these items, because
   * collectors can use more.
   */
  [ITEMS_TYPE]: ({ record }, { condition }) => {
    const [items, count] = condition.split(",");
    return items.split("|").some((item) => countItem(record, Number(item)) > Number(count));
  },
};

/**
 * Gives each player the offers whose condition is met, once they can use everything in them. Expired offers
 * stay in the record, because the next one may only follow after some time.
 */
export function settle(player: Player) {
  const { record } = player;
  if (record.MaxProgress < firstOfferStage) return;
  for (const row of rows) {
    const isDue = canOffer(record, row) && conditionByType[row.type]?.(player, row);
    if (isDue && featuresByOffer.get(row.ID)?.every((key) => isUnlocked(record, key))) offer(record, row);
  }
}

export function onNewDay({ serverState }: Player) {
  serverState.defeats = {};
}

export function countDefeat({ serverState }: Player, kind: number) {
  serverState.defeats = { ...serverState.defeats, [kind]: (serverState.defeats?.[kind] ?? 0) + 1 };
}

function canOffer(record: GamePlayer, { ID, type, CD, productId }: Row) {
  const product = products.getOne(productId);
  if (!product || isSoldOut(record, product)) return false;
  const last = record.TimeLimitMgr.get(ID);
  return !last || (!ONE_TIME_TYPES.includes(type) && getNowInSeconds() >= last.ExpireTime + CD);
}

function offer(record: GamePlayer, row: Row) {
  const end = getNowInSeconds() + (products.getField(row.productId, "proExpireTs") ?? 0);
  const gift = record.TimeLimitMgr.getOrCreate(row.ID, { ID: row.ID });
  gift.ProductId = row.productId;
  gift.Type = row.type;
  gift.LockTime = getNowInSeconds();
  gift.ExpireTime = row.type === DATES_TYPE ? Math.min(end, getDates(row)[1]) : end;
}
