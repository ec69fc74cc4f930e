import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { midnightBefore, seconds } from "../days";
import { isRunningFor } from "../events/event_times";
import type { Handlers } from "../handler";
import { diceOf } from "../inhabitants/dice";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** Blocks that players have dug for a land: in all, and since a midnight. */
interface LandCount {
  all: number;
  today: number;
  midnight: number;
}

declare module "../shared_book" {
  interface SharedSlots {
    homeLands: Record<number, LandCount>;
  }
}

const RANKING = 1000;
enum Milestone {
  Own = 1,
  Nation = 2,
}

/** What the inhabitants of a land dig in an hour: at least, and how much more. */
const [SLOWEST, SPREAD] = [180, 120];

const [event] = tables.ActivityConfigData.getCfgsByType("KuangShanACT") ?? [];
const lands = () => Object.values(tables.ProvinceConfigData.getAll());

const isOn = ({ record }: Player) => isUnlocked(record, "MineRegionRank") && isRunningFor(record, event);

/** The player has dug so many blocks for his home. */
export function digForHome(player: Player, blocks: number) {
  const { RegionMgr } = player.record;
  if (blocks === 0 || !isOn(player)) return;
  RegionMgr.MineCount += blocks;
  RegionMgr.DayMineCount += blocks;
  if (!RegionMgr.ID) return;
  const counts = player.players.shared.open("homeLands", () => ({}));
  const midnight = midnightBefore(seconds());
  const { all = 0, ...day } = counts[RegionMgr.ID] ?? {};
  const before = day.midnight === midnight ? (day.today ?? 0) : 0;
  counts[RegionMgr.ID] = { all: all + blocks, today: before + blocks, midnight };
}

export function newDay({ record }: Player) {
  record.RegionMgr.DayMineCount = 0;
}

/** How much has been dug in a land, by those who live there and by the players. */
function countsOf({ players }: Player, land: number) {
  const { startTs = 0 } = tables.RankConfigData.getOne(RANKING) ?? {};
  const now = seconds();
  const midnight = midnightBefore(now);
  const perSecond = (SLOWEST + SPREAD * diceOf("home land", land)()) / TIME_ONE_HOUR_SEC;
  const own = players.shared.look("homeLands")?.[land];
  return {
    all: Math.floor(Math.max(0, now - startTs) * perSecond) + (own?.all ?? 0),
    today:
      Math.floor(Math.max(0, now - Math.max(startTs, midnight)) * perSecond) +
      (own?.midnight === midnight ? own.today : 0),
  };
}

function nation(player: Player) {
  const counts = lands().map(({ ID }) => countsOf(player, ID));
  const sum = (part: "all" | "today") => counts.reduce((total, count) => total + count[part], 0);
  return { all: sum("all"), today: sum("today") };
}

export const handlers: Handlers = {
  Up_Load_City({ record }, { City }) {
    const land = whole(City);
    if (!tables.ProvinceConfigData.getOne(land)) throw new Refusal(Code.IllegalParameter);
    record.RegionMgr.ID = land;
  },

  Get_Rank_List(player, { ID }) {
    if (whole(ID) !== RANKING) throw new Refusal(Code.IllegalParameter);
    const entries = lands().map(({ ID: land }) => [land, [countsOf(player, land).all, 0, land]]);
    const { all, today } = nation(player);
    return { RankInfo: Object.fromEntries(entries), MaxMineCount: all, TodayCount: today };
  },

  Get_Rank_Mine_Reward(player, { ID }) {
    const { record } = player;
    const milestone = tables.KuangShanACTConfigData.getOne(whole(ID));
    if (!milestone || !isOn(player)) throw new Refusal(Code.IllegalParameter);
    const isOwn = milestone.Type === Milestone.Own;
    const claimed = isOwn ? record.RegionMgr.PersonStatus : record.RegionMgr.WholeNationStatus;
    if (claimed.get(milestone.ID)) throw new Refusal(Code.AlreadyClaimed);
    const reached = isOwn ? record.RegionMgr.MineCount : nation(player).all;
    if (reached < milestone.Depth) throw new Refusal(Code.QuestNotDone);
    claimed.add(milestone.ID, 1);
    return { Rewards: give(record, parseItems(milestone.Reward)) };
  },
};
