import { type BusinessModules, getFeature } from "#scripts/client_core/modules/business";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityType } from "#scripts/global/definitions/game_enums";

type ActivityRow = TableRow<"ActivityConfigData">;
type ChampionRow = TableRow<"ProgressChampionConfigData">;

/** Table row of an event that can have a banner in the list of live events. */
export type BannerRow = ActivityRow | ChampionRow;

/** A function and its `this`. */
export type Callback<Args extends unknown[], Result> = readonly [
  handler: (this: never, ...args: Args) => Result,
  owner?: object,
];

/** Functions and badge key that an event registers for its banner. */
export interface BannerRecord {
  /** Whether the banner of a row is shown. */
  show_cb: Callback<[id: number, row: BannerRow], unknown>;
  /** Key of the event's badge. */
  red_dot_key?: string;
  /** Returns the badge key of a row, for events with a badge for each row. */
  red_dot_key_cb?: Callback<[id: number], string | undefined>;
  /** Returns the time for the countdown. */
  time_cb?: Callback<[id: number], ActTimeData | undefined>;
  /** Opens the event if its row names no window. */
  jump_cb?: Callback<[target: { cfg: BannerEntry }], unknown>;
  /** Returns a description that replaces the one in the row. */
  getDescFun?: Callback<[], string>;
}

export type BannerEntry = BannerRow & BannerRecord;

export function callHandler<Args extends unknown[], Result>(
  [handler, owner]: Callback<Args, Result>,
  ...args: Args
) {
  return handler.call(owner as never, ...args);
}

/** Banner records by `ActType`. Features add theirs while they load. */
export const ActClientConfig = new Map<string, BannerRecord>();

export function regActivityListData(actType: string, record: BannerRecord) {
  ActClientConfig.set(actType, record);
}

/**
 * Returns the record of an event whose manager loads later. `jump` opens the event, unless its row names a
 * window.
 */
function createRecord<Name extends keyof BusinessModules>(
  manager: Name,
  badge: string | undefined,
  show: (data: BusinessModules[Name]) => unknown,
  time: (data: BusinessModules[Name]) => ActTimeData | undefined,
  jump?: (data: BusinessModules[Name]) => unknown,
): BannerRecord {
  return {
    show_cb: [() => show(getFeature(manager))],
    time_cb: [() => time(getFeature(manager))],
    ...(badge && { red_dot_key: badge }),
    ...(jump && { jump_cb: [() => jump(getFeature(manager))] }),
  };
}

// Don't add new events here: their managers call `regActivityListData`.
// biome-ignore format: one line for each event
const builtInRecords: readonly [actType: string, BannerRecord][] = [
  [ActivityType.MINE_REGION_RANK, createRecord("MineRegionRankData", RedDotKey.MineRank, (data) => data.isOpen(), (data) => data.getActivityTime())],
  [ActivityType.SHARE_TASK_ACT, createRecord("ShareTaskActData", RedDotKey.ShareTaskAct, (data) => data.isOpen(), (data) => data.getActivityTime())],
  [ActivityType.CHAMPIONSHIP, createRecord("run_championship_rank_data", RedDotKey.RunChampionship, (data) => data.isOpen(), (data) => data.getActivityTime(), (data) => data.tryOpenRunChampionWindow())],
  [ActivityType.CUJUACT, createRecord("cuju_data", undefined, (data) => data.canShowEntrance(), (data) => data.getActivityTime(), (data) => data.showWindow())],
  [ActivityType.MININGRANKACT, createRecord("mining_rank_data", RedDotKey.MineChampionships, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.PVP, createRecord("pvp_data", RedDotKey.PVPArena, (data) => data.canShowEntrance(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.COOKIE_FACTORY, createRecord("CookieFactoryData", RedDotKey.CookieFactory, (data) => data.isOpen(), (data) => data.getActivityTime(), (data) => data.showWindow())],
  [ActivityType.DRAW_HERO_WEEK, createRecord("DrawHeroWeekData", RedDotKey.DrawHeroWeek, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.NEW_HAND_DRAW_HERO_WEEK, createRecord("NewHandDrawHeroWeekData", RedDotKey.DrawHeroWeek, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.NationalDay, createRecord("CelebrationActsData", RedDotKey.CelebrationActs, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.UltimateAdventurer, createRecord("UltimateAdventurerData", RedDotKey.Adventurer, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.DIAMOND_DRAW_WEEK, createRecord("DiamondDrawWeekData", RedDotKey.DiamondDrawWeek, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.NEW_HAND_DIAMOND_DRAW_WEEK, createRecord("NewHandDiamondDrawWeekData", RedDotKey.DiamondDrawWeek, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.TIANGONG, createRecord("tiangong_data", RedDotKey.TianGong, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.NEW_HAND_ACCUMULATE_RECHARGE, createRecord("new_hand_accumulate_recharge_data", RedDotKey.NewHandAccumulateRecharge, (data) => data.isOpen(), (data) => data.getActivityTimeData(), (data) => data.showWindow())],
  [ActivityType.ACCUMULATE_RECHARGE, createRecord("AccumulateRechargeData", RedDotKey.AccumulateRecharge, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.FREE_ADS_WEEK, createRecord("FreeADsWeekData", undefined, (data) => data.isOpen(), (data) => data.getActTimeData())],
  [ActivityType.DBProcess, createRecord("TokenData", RedDotKey.Token, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
  [ActivityType.SERVER_CHALLENGE, createRecord("ServerChallengeData", RedDotKey.ServerChallengeData, (data) => data.isOpen(), (data) => data.getActTimeData(), (data) => data.showWindow())],
];

for (const [actType, record] of builtInRecords) regActivityListData(actType, record);
