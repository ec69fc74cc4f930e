import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { countOf, give, pay } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { withChoices } from "../boxes";
import { addToMark, markOf } from "../day_marks";
import { nextDay } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { VIP_EXPERIENCE, vipLevelOf } from "./vip_level";

declare module "../player" {
  interface Notes {
    /** End of the latest day on which the player came, in milliseconds. */
    lastDayEnd?: number;
  }
}

/** IDs of daily counters. */
const [GIFT, EXPERIENCE] = [1010, 1011];
/** Experience per yuan of a product's price. */
const PER_YUAN = 10;

const levels = Object.values(tables.NewVIPData.getAll());
const dailyExperience = Object.values(tables.NewVIPpointData.getAll());

/** Returns the VIP experience for a purchase, or 0 if the product already contains some. */
export function experienceFor({ price, content }: TableRow<"ProductsConfigData">): ItemCount {
  const isListed = parseItems(content).some(({ itemId }) => itemId === VIP_EXPERIENCE);
  return { itemId: VIP_EXPERIENCE, count: isListed ? 0 : Math.round(price * PER_YUAN) };
}

export const passingBonuses = (record: GamePlayer): Bonus[] => parseBonuses(vipLevelOf(record).Privilege);

/** Counts the days in a row. A day may be an hour longer or shorter when clocks change. */
export function newDay({ record: { NewVipMgr }, notes }: Player) {
  const end = nextDay();
  const isInARow = end - (notes.lastDayEnd ?? 0) < 1.5 * TIME_ONE_DAY_MSEC;
  NewVipMgr.ContinueLoginDays = isInARow ? NewVipMgr.ContinueLoginDays + 1 : 1;
  notes.lastDayEnd = end;
}

export const handlers: Handlers = {
  NewVipGetExp({ record }) {
    claimToday(record, EXPERIENCE);
    const days = record.NewVipMgr.ContinueLoginDays;
    const row = dailyExperience.find(({ Day: [first, last] }) => first <= days && days <= last);
    const AddExp = row ? row.VIPpointReward * row.VIPpoint : 0;
    give(record, [{ itemId: VIP_EXPERIENCE, count: AddExp }]);
    return { CurrExp: countOf(record, VIP_EXPERIENCE), AddExp };
  },

  NewVipGetDailyReward({ record }, { Selects }) {
    const gift = withChoices(record, vipLevelOf(record).DailyRewards, Selects);
    claimToday(record, GIFT);
    return { Rewards: give(record, gift) };
  },

  NewVipGetReward({ record }, claims) {
    const level = whole(claims.Level);
    const row = levels.find(({ Level }) => Level === level);
    if (!row || level > vipLevelOf(record).Level) throw new Refusal(Code.IllegalParameter);
    const { RewardTimes } = record.NewVipMgr;
    const bought = RewardTimes.get(level) ?? 0;
    if (bought >= row.Cyclecount) throw new Refusal(Code.AlreadyClaimed);
    const gift = withChoices(record, row.VipGift, claims.Selects);
    pay(record, parseItems(row.VipGiftConsume.slice(0, 1)));
    RewardTimes.add(level, bought + 1);
    return { Rewards: give(record, gift) };
  },
};

function claimToday(record: GamePlayer, counter: number) {
  if (!isUnlocked(record, "ShopIcon")) throw new Refusal(Code.Locked);
  if (markOf(record, counter)) throw new Refusal(Code.AlreadyClaimed);
  addToMark(record, counter);
}
