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

type Operation = (...args: unknown[]) => unknown;

/** Returns a callback for a method of a manager that loads later. */
function createLazyCallback(manager: keyof BusinessModules, operation: string): Callback<unknown[], never> {
  const handler: Operation = (...args) =>
    (getFeature(manager) as unknown as Record<string, Operation>)[operation](...args);
  return [handler as () => never];
}

type BuiltInEvent = [
  actType: string,
  manager: keyof BusinessModules,
  show: string,
  badge: string,
  time: string,
  /** Method that opens the event; "" if the row names the window, or if there is none. */
  jump: string,
];

// Don't add new events here: their managers call `regActivityListData`.
// biome-ignore format: one line for each event
const builtInEvents: readonly BuiltInEvent[] = [
  [ActivityType.MINE_REGION_RANK, "MineRegionRankData", "isOpen", RedDotKey.MineRank, "getActivityTime", ""],
  [ActivityType.SHARE_TASK_ACT, "ShareTaskActData", "isOpen", RedDotKey.ShareTaskAct, "getActivityTime", ""],
  [ActivityType.CHAMPIONSHIP, "run_championship_rank_data", "isOpen", RedDotKey.RunChampionship, "getActivityTime", "tryOpenRunChampionWindow"],
  [ActivityType.CUJUACT, "cuju_data", "canShowEntrance", "", "getActivityTime", "showWindow"],
  [ActivityType.MININGRANKACT, "mining_rank_data", "isOpen", RedDotKey.MineChampionships, "getActTimeData", "showWindow"],
  [ActivityType.PVP, "pvp_data", "canShowEntrance", RedDotKey.PVPArena, "getActTimeData", "showWindow"],
  [ActivityType.COOKIE_FACTORY, "CookieFactoryData", "isOpen", RedDotKey.CookieFactory, "getActivityTime", "showWindow"],
  [ActivityType.DRAW_HERO_WEEK, "DrawHeroWeekData", "isOpen", RedDotKey.DrawHeroWeek, "getActTimeData", "showWindow"],
  [ActivityType.NEW_HAND_DRAW_HERO_WEEK, "NewHandDrawHeroWeekData", "isOpen", RedDotKey.DrawHeroWeek, "getActTimeData", "showWindow"],
  [ActivityType.NationalDay, "CelebrationActsData", "isOpen", RedDotKey.CelebrationActs, "getActTimeData", "showWindow"],
  [ActivityType.UltimateAdventurer, "UltimateAdventurerData", "isOpen", RedDotKey.Adventurer, "getActTimeData", "showWindow"],
  [ActivityType.DIAMOND_DRAW_WEEK, "DiamondDrawWeekData", "isOpen", RedDotKey.DiamondDrawWeek, "getActTimeData", "showWindow"],
  [ActivityType.NEW_HAND_DIAMOND_DRAW_WEEK, "NewHandDiamondDrawWeekData", "isOpen", RedDotKey.DiamondDrawWeek, "getActTimeData", "showWindow"],
  [ActivityType.TIANGONG, "tiangong_data", "isOpen", RedDotKey.TianGong, "getActTimeData", "showWindow"],
  [ActivityType.NEW_HAND_ACCUMULATE_RECHARGE, "new_hand_accumulate_recharge_data", "isOpen", RedDotKey.NewHandAccumulateRecharge, "getActivityTimeData", "showWindow"],
  [ActivityType.ACCUMULATE_RECHARGE, "AccumulateRechargeData", "isOpen", RedDotKey.AccumulateRecharge, "getActTimeData", "showWindow"],
  [ActivityType.FREE_ADS_WEEK, "FreeADsWeekData", "isOpen", "", "getActTimeData", ""],
  [ActivityType.DBProcess, "TokenData", "isOpen", RedDotKey.Token, "getActTimeData", "showWindow"],
  [ActivityType.SERVER_CHALLENGE, "ServerChallengeData", "isOpen", RedDotKey.ServerChallengeData, "getActTimeData", "showWindow"],
];

for (const [actType, manager, show, badge, time, jump] of builtInEvents) {
  const record: BannerRecord = {
    show_cb: createLazyCallback(manager, show),
    time_cb: createLazyCallback(manager, time),
  };
  if (badge) record.red_dot_key = badge;
  if (jump) record.jump_cb = createLazyCallback(manager, jump);
  regActivityListData(actType, record);
}
