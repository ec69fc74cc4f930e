import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { countItem, give, pay } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { applyChoices } from "../boxes";
import { addToDailyCounter, getDailyCounter } from "../daily_counters";
import { getDayEnd } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { getVipLevelRow, VIP_EXPERIENCE_ID } from "./vip_level";

declare module "../player" {
  interface ServerState {
    /** End of the last day on which the player was in the game, in milliseconds. */
    lastDayEnd?: number;
  }
}

/** ID of the daily counter for the gift. */
const GIFT_COUNTER_ID = 1010;
/** ID of the daily counter for the VIP experience. */
const EXPERIENCE_COUNTER_ID = 1011;
const EXPERIENCE_PER_YUAN = 10;

const levels = Object.values(tables.NewVIPData.getAll());
const dailyExperience = Object.values(tables.NewVIPpointData.getAll());

/** Returns the VIP experience for a purchase. The count is 0 if the product already contains some. */
export function getVipExperience({ price, content }: TableRow<"ProductsConfigData">): ItemCount {
  const isListed = parseItems(content).some(({ itemId }) => itemId === VIP_EXPERIENCE_ID);
  return { itemId: VIP_EXPERIENCE_ID, count: isListed ? 0 : Math.round(price * EXPERIENCE_PER_YUAN) };
}

export const temporaryBonuses = (record: GamePlayer): Bonus[] =>
  parseBonuses(getVipLevelRow(record).Privilege);

/**
 * Counts consecutive days with a login. Allows half a day more, because the server's time zone may have
 * changed.
 */
export function onNewDay({ record: { NewVipMgr }, serverState }: Player) {
  const end = getDayEnd();
  const isInARow = end - (serverState.lastDayEnd ?? 0) < 1.5 * TIME_ONE_DAY_MSEC;
  NewVipMgr.ContinueLoginDays = isInARow ? NewVipMgr.ContinueLoginDays + 1 : 1;
  serverState.lastDayEnd = end;
}

export const handlers: Handlers = {
  NewVipGetExp({ record }) {
    countDailyClaim(record, EXPERIENCE_COUNTER_ID);
    const days = record.NewVipMgr.ContinueLoginDays;
    const row = dailyExperience.find(({ Day: [first, last] }) => first <= days && days <= last);
    const AddExp = row ? row.VIPpointReward * row.VIPpoint : 0;
    give(record, [{ itemId: VIP_EXPERIENCE_ID, count: AddExp }]);
    return { CurrExp: countItem(record, VIP_EXPERIENCE_ID), AddExp };
  },

  NewVipGetDailyReward({ record }, { Selects }) {
    const gift = applyChoices(record, getVipLevelRow(record).DailyRewards, Selects);
    countDailyClaim(record, GIFT_COUNTER_ID);
    return { Rewards: give(record, gift) };
  },

  NewVipGetReward({ record }, fields) {
    const level = requireInteger(fields.Level);
    const row = levels.find(({ Level }) => Level === level);
    if (!row || level > getVipLevelRow(record).Level) throw new RequestError(Code.IllegalParameter);
    const { RewardTimes } = record.NewVipMgr;
    const boughtCount = RewardTimes.get(level) ?? 0;
    if (boughtCount >= row.Cyclecount) throw new RequestError(Code.AlreadyClaimed);
    const gift = applyChoices(record, row.VipGift, fields.Selects);
    pay(record, parseItems(row.VipGiftConsume.slice(0, 1)));
    RewardTimes.add(level, boughtCount + 1);
    return { Rewards: give(record, gift) };
  },
};

function countDailyClaim(record: GamePlayer, counter: number) {
  if (!isUnlocked(record, "ShopIcon")) throw new RequestError(Code.Locked);
  if (getDailyCounter(record, counter)) throw new RequestError(Code.AlreadyClaimed);
  addToDailyCounter(record, counter);
}
