import type { GamePlayer } from "#scripts/entity/game_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { advanceQuests } from "../quest_progress";
import { pickByWeight, pickRandom, rollInteger } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, gloopBook, tables } from "../tables";
import { isMet, isUnlocked } from "../unlocks";
import { type Odds, payForDraws, pickQuality, requireDrawCount } from "./ticket_draws";

const { GlobalConfigData, HeroDrawProbData, ItemConfigData, LegendDrawCardData } = tables;

/** Quest event for hero draws, which all pools report. */
export const HERO_DRAW_EVENT = "role_draw_all";

/** Percentage of draws that bring a gloop even if none is guaranteed. */
const LUCK_PERCENT = 6;
/** Value in the table's column `getPath` for gloops that can be drawn. */
const OBTAIN_WAY = "special";
/** Pool with the rewards and weights for draws that don't bring a gloop. */
const COMMON_POOL_ID = 9999;

/** Percentage of each quality among the gloops from the permanent pool. */
const PERMANENT_PERCENT: Odds = { 4: 55, 5: 38, 6: 7 };
/** Percentage of each quality among the gloops from the legend pool. */
const LEGEND_PERCENT: Odds = { 5: 61, 6: 30, 7: 9 };
const RARE_QUALITY = 6;
const LEGENDARY_QUALITY = 7;

/** Item ID and count. Responses list the rewards in this form, in the order of the draws. */
type Reward = [itemId: number, count: number];

export const handlers: Handlers = {
  RoleDraw({ record }, { DrawCount }) {
    const { RoleDrawManager: draws } = record;
    const count = requireDrawCount(DrawCount);
    checkOpen(record, 17, "GloopDraw");
    payForDraws(record, draws, count, { ticketRow: 112, hoursRow: 113 });
    advanceQuests(record, HERO_DRAW_EVENT, count);
    return { Rewards: repeat(count, () => giveReward(record, drawPermanent(record))), LastRewards: [] };
  },

  LegendBlopDraw({ record }, { DrawCount }) {
    const { LegendGloopDrawManager: draws } = record;
    const count = requireDrawCount(DrawCount);
    checkOpen(record, 8000010, "LegendGloopDraw");
    if (!draws.GuaranteeItem) throw new RequestError(Code.IllegalParameter);
    payForDraws(record, draws, count, { ticketRow: 8000012, hoursRow: 8000013 });
    advanceQuests(record, HERO_DRAW_EVENT, count);
    return { Rewards: repeat(count, () => giveReward(record, drawLegend(record))), LastRewards: [] };
  },

  LegendBlopDrawChoose({ record }, { ItemId }) {
    const target = LegendDrawCardData.getOne(requireInteger(ItemId));
    checkOpen(record, 8000010, "LegendGloopDraw");
    if (!target) throw new RequestError(Code.IllegalParameter);
    if (target.UnlockCondition && !isMet(record, target.UnlockCondition)) throw new RequestError(Code.Locked);
    record.LegendGloopDrawManager.GuaranteeItem = target.itemId;
  },
};

function checkOpen(record: GamePlayer, switchRow: number, key: string) {
  if (!getSetting(switchRow) || !isUnlocked(record, key)) throw new RequestError(Code.Locked);
}

/**
 * Draws from the permanent pool. The pool guarantees a gloop every few draws, with a counter that the player
 * sees, and a rare one after many draws.
 */
function drawPermanent(record: GamePlayer): Reward {
  const { RoleDrawManager: draws } = record;
  if (!draws.isFirstGuarantee && !draws.Guarantee) draws.Guarantee = rollInRange(114);
  draws.Count++;
  draws.GuaranteeCount++;
  draws.Guarantee--;
  const isRareDue = draws.Guarantee <= 0;
  if (isRareDue) {
    draws.isFirstGuarantee = 1;
    draws.Guarantee = rollInRange(110);
  }
  if (!isRareDue && !rollForGloop(draws, 111)) return drawCommonReward();
  draws.GuaranteeCount = 0;
  return [pickGloop(record, isRareDue ? RARE_QUALITY : pickQuality(PERMANENT_PERCENT)), 1];
}

/** Draws from the legend pool. A legend is always the one that the player has chosen. */
function drawLegend(record: GamePlayer): Reward {
  const { LegendGloopDrawManager: draws } = record;
  draws.Count++;
  draws.GuaranteeCount++;
  draws.ChooseGuaranteeCount++;
  const guarantee = LegendDrawCardData.getOne(draws.GuaranteeItem)?.guarantee ?? 0;
  const isTargetDue = guarantee > 0 && draws.ChooseGuaranteeCount >= guarantee;
  if (!isTargetDue && !rollForGloop(draws, 8000011)) return drawCommonReward();
  draws.GuaranteeCount = 0;
  const quality = isTargetDue ? LEGENDARY_QUALITY : pickQuality(LEGEND_PERCENT);
  if (quality !== LEGENDARY_QUALITY) return [pickGloop(record, quality), 1];
  draws.ChooseGuaranteeCount = 0;
  return [draws.GuaranteeItem, 1];
}

/**
 * Whether a draw brings a gloop: by luck, or because the guarantee is reached. `row` is the settings row with
 * the number of draws until then.
 */
const rollForGloop = (draws: { GuaranteeCount: number }, row: number) =>
  draws.GuaranteeCount >= getSetting(row) || rollInteger(1, 100) <= LUCK_PERCENT;

/** Returns a random number from the range in a settings row, such as "190,210". */
function rollInRange(row: number) {
  const [min, max] = GlobalConfigData.getString(row).split(",").map(Number);
  return rollInteger(min, max);
}

/**
 * Returns the item ID of a random gloop. As long as the player only has the one that they started with, this
 * never returns that one, because the guarantee promises new players a second gloop.
 */
function pickGloop({ GloopManager: owned }: GamePlayer, quality: number) {
  const gloops = Object.values(gloopBook.getAll()).filter(
    ({ ID, getPath }) => getPath === OBTAIN_WAY && (owned.size > 1 || !owned.get(ID)),
  );
  const items = gloops.map(({ noumenonId }) => noumenonId);
  return pickRandom(items.filter((id) => ItemConfigData.getItemQuality(id) === quality));
}

function drawCommonReward(): Reward {
  const rows = (HeroDrawProbData.getPoolData(COMMON_POOL_ID) ?? []).filter(({ special }) => !special);
  const [{ itemId, count }] = parseItems(pickByWeight(rows, ({ weight }) => weight).reward);
  return [itemId, count];
}

const repeat = (count: number, draw: () => Reward[]) => Array.from({ length: count }, draw).flat();

/** Gives a reward and returns it. A box is replaced with its contents. */
function giveReward(record: GamePlayer, [itemId, count]: Reward): Reward[] {
  const received = give(record, [{ itemId, count }]);
  return Object.entries(received).map(([id, amount]) => [Number(id), amount]);
}
