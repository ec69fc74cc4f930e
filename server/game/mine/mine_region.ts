import { TIME_ONE_HOUR_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import { isSameRun } from "#scripts/game_data/rules/event_times";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give } from "../bag";
import { getMidnightBefore, getNowInSeconds, parseDateSeconds } from "../days";
import { isRunningFor } from "../events/event_times";
import type { Handlers } from "../handler";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import { Code, RequestError, requireInteger, requireRow } from "../request_error";
import { tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

/** Number of blocks that players have dug for a province: in a run of the event, and since a midnight. */
interface LandCount {
  /** Start of the run, in seconds. */
  run?: number;
  all: number;
  today: number;
  midnight: number;
}

declare module "../shared_store" {
  interface SharedValues {
    homeLands: Record<number, LandCount>;
  }
}

const RANKING_ID = 1000;
enum Milestone {
  Own = 1,
  Nation = 2,
}

/**
 * Minimum number of blocks that a province's inhabitants dig per hour. It is enough to reach the last
 * milestone in a run.
 */
const MIN_BLOCKS_PER_HOUR = 10_000;
/** Maximum number of additional blocks per hour, which differs between provinces. */
const EXTRA_BLOCKS_PER_HOUR = 7000;

const [event] = tables.ActivityConfigData.getCfgsByType("KuangShanACT") ?? [];
const getProvinces = () => Object.values(tables.ProvinceConfigData.getAll());

const isOn = ({ record }: Player) => isUnlocked(record, "MineRegionRank") && isRunningFor(record, event);

/** Returns the start of the player's run. Records of an older version have none, and are from the first run. */
const getRunStart = ({ record }: Player) => record.RegionMgr.Version || parseDateSeconds(event.BeginTime);

export function settle(player: Player) {
  const { RegionMgr } = player.record;
  if (!isUnlocked(player.record, "MineRegionRank")) return;
  updateEventRun(player, event, {
    edition: getRunStart(player),
    collect: () => takeMilestones(player),
    begin(run) {
      Object.assign(RegionMgr, { Version: run, MineCount: 0 });
      for (const claimed of [RegionMgr.PersonStatus, RegionMgr.WholeNationStatus]) claimed.clear();
    },
  });
}

/** Claims all milestones that were reached. Players who haven't dug get nothing. */
function takeMilestones(player: Player): ItemCount[] {
  if (player.record.RegionMgr.MineCount === 0) return [];
  return Object.values(tables.KuangShanACTConfigData.getAll()).flatMap((milestone) => {
    const { claimed, reached } = getMilestoneState(player, milestone);
    if (claimed.get(milestone.ID) || reached < milestone.Depth) return [];
    claimed.add(milestone.ID, 1);
    return parseItems(milestone.Reward);
  });
}

/** Returns the player's progress towards a milestone, and the map that marks it as claimed. */
function getMilestoneState(player: Player, { Type }: Pick<TableRow<"KuangShanACTConfigData">, "Type">) {
  const { MineCount, PersonStatus, WholeNationStatus } = player.record.RegionMgr;
  return Type === Milestone.Own
    ? { claimed: PersonStatus, reached: MineCount }
    : { claimed: WholeNationStatus, reached: countNationBlocks(player).all };
}

/** Counts blocks that the player has dug, for themselves and for their province. */
export function countDugBlocks(player: Player, blocks: number) {
  const { RegionMgr } = player.record;
  if (blocks === 0 || !isOn(player)) return;
  // If this dig has unlocked the event, the player's run has yet to begin.
  settle(player);
  RegionMgr.MineCount += blocks;
  RegionMgr.DayMineCount += blocks;
  if (!RegionMgr.ID) return;
  const counts = player.players.shared.edit("homeLands", () => ({}));
  const midnight = getMidnightBefore(getNowInSeconds());
  const { all, today } = countPlayersBlocks(player, RegionMgr.ID);
  counts[RegionMgr.ID] = { run: getRunStart(player), all: all + blocks, today: today + blocks, midnight };
}

export function onNewDay({ record }: Player) {
  record.RegionMgr.DayMineCount = 0;
}

/** Returns the number of blocks that players have dug for a province, in the player's run and today. */
function countPlayersBlocks(player: Player, land: number) {
  const {
    run = parseDateSeconds(event.BeginTime),
    all = 0,
    today = 0,
    midnight = 0,
  } = player.players.shared.read("homeLands")?.[land] ?? {};
  return {
    all: isSameRun(run, getRunStart(player)) ? all : 0,
    today: midnight === getMidnightBefore(getNowInSeconds()) ? today : 0,
  };
}

/** Returns the number of blocks that the inhabitants and the players have dug for a province. */
function countBlocks(player: Player, land: number) {
  const begin = getRunStart(player);
  const now = Math.min(getNowInSeconds(), begin + event.RunTime * TIME_ONE_MIN_SEC);
  const perSecond =
    (MIN_BLOCKS_PER_HOUR + EXTRA_BLOCKS_PER_HOUR * createSeededRandom("home land", land)()) /
    TIME_ONE_HOUR_SEC;
  const countSince = (time: number) => Math.floor(Math.max(0, now - Math.max(begin, time)) * perSecond);
  const ownCount = countPlayersBlocks(player, land);
  return {
    all: countSince(begin) + ownCount.all,
    today: countSince(getMidnightBefore(getNowInSeconds())) + ownCount.today,
  };
}

function countNationBlocks(player: Player) {
  const counts = getProvinces().map(({ ID }) => countBlocks(player, ID));
  const sum = (part: "all" | "today") => counts.reduce((total, count) => total + count[part], 0);
  return { all: sum("all"), today: sum("today") };
}

export const handlers: Handlers = {
  Up_Load_City({ record }, { City }) {
    record.RegionMgr.ID = requireRow(tables.ProvinceConfigData, City).ID;
  },

  Get_Rank_List(player, { ID }) {
    if (requireInteger(ID) !== RANKING_ID) throw new RequestError(Code.IllegalParameter);
    const entries = getProvinces().map(({ ID: land }) => [land, [countBlocks(player, land).all, 0, land]]);
    const { all, today } = countNationBlocks(player);
    return { RankInfo: Object.fromEntries(entries), MaxMineCount: all, TodayCount: today };
  },

  Get_Rank_Mine_Reward(player, { ID }) {
    const { record } = player;
    const milestone = requireRow(tables.KuangShanACTConfigData, ID);
    if (!isOn(player)) throw new RequestError(Code.JustEnded);
    const { claimed, reached } = getMilestoneState(player, milestone);
    if (claimed.get(milestone.ID)) throw new RequestError(Code.AlreadyClaimed);
    // If the milestone wasn't reached, the next run must have begun and reset the counters.
    if (reached < milestone.Depth) throw new RequestError(Code.JustEnded);
    claimed.add(milestone.ID, 1);
    return { Rewards: give(record, parseItems(milestone.Reward)) };
  },
};
