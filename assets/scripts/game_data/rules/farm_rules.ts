import type { BeStealCrop, GameDomainCrop, HelpCrop, StealCrop } from "#scripts/entity/farm_records";
import type { ConfigData } from "../tables/config_data";
import type { GlobalConfigData } from "../tables/global_config_data";
import { type ItemCount, parseItems } from "../tables/items";
import type { TableRow } from "../tables/table_rows";

/** Row ID of the part of the celebration during which animals bring additional rewards. */
export const PARTY_PART_ID = 11;

/** Relation between a farm's owner and the player who tends it. */
export enum FARMTYPE {
  Self = 1,
  Friends = 2,
  Other = 3,
}

export enum SeedType {
  /** Seeds for a normal plot. */
  Common = 1,
  /** An egg, for the special plot. */
  Special = 2,
}

/** What a crop needs. */
export enum CropEventType {
  None = 0,
  Water = 1,
  Pest = 2,
  Harvest = 3,
}

/** `State` of something that a crop needs. */
export enum CareState {
  Wanted = 0,
  UnderWay = 1,
  Done = 2,
}

/**
 * `HelpState` and `StealState`: what a player is doing on another farm. The reward follows when it is done.
 */
export enum ErrandState {
  None = 0,
  UnderWay = 1,
  Done = 2,
}

/** Number of the special plot, on which eggs hatch. */
export const SPECIAL_PLOT_ID = 100;
export const PLOT_IDS = [0, 1, 2, 3];

/** `LogType` of an entry in the farm's diary, written for the farm's owner. */
export enum FarmLog {
  Planted = 1,
  Harvested = 2,
  /** The owner cared for another player's crop. */
  CaredForOther = 3,
  CaredByOther = 4,
  Stole = 5,
  WasRobbed = 6,
  Neglected = 7,
  /** Another player drove the owner away before the owner could steal a crop. */
  DrivenAway = 8,
  Ripe = 9,
  NeedsCare = 10,
  ThiefDrivenByOther = 11,
  DroveThief = 12,
}

/** Diary entries with the avatar of the other player. All others have that of the farm's owner. */
export const ACTIONS_OF_OTHERS: readonly number[] = [
  FarmLog.CaredByOther,
  FarmLog.WasRobbed,
  FarmLog.DrivenAway,
  FarmLog.ThiefDrivenByOther,
];

/** Rows of `GlobalConfigData`. `ExperienceItem` contains the ID of the item that counts as farm experience. */
export const FarmSetting = {
  MaxSpinsPerDay: 402,
  ExperienceItem: 403,
  MaxHelpsPerDay: 404,
  MaxTheftsPerDay: 405,
} as const;

/**
 * Returns the duration of a theft in milliseconds, after `stolen` thefts today. The last row applies to all
 * further thefts.
 */
export function getTheftDuration(table: ConfigData<TableRow<"FarmStealTimeConfigData">>, stolen: number) {
  const row = table.getOne(stolen + 1) ?? Object.values(table.getAll()).at(-1);
  return 1000 * (row?.stealSeconds ?? 0);
}

/** Returns the total duration and the time left of the theft in progress on a crop, in milliseconds. */
export function findTheft(
  table: ConfigData<TableRow<"FarmStealTimeConfigData">>,
  { StealState, StealPlayerCount, StealStartTime }: BeStealCrop,
  now: number,
) {
  if (StealState !== ErrandState.UnderWay) return undefined;
  const needs = getTheftDuration(table, StealPlayerCount);
  return { needs, left: Math.max(0, StealStartTime + needs - now) };
}

/**
 * What prevents the player from helping or stealing on another farm: they are already doing so, have reached
 * the daily limit, or haven't claimed the last reward.
 */
export type ErrandObstacle = "underWay" | "tired" | "unpaid";

function findErrandObstacle(
  state: ErrandState,
  todayCount: number,
  maxPerDay: number,
): ErrandObstacle | undefined {
  if (state === ErrandState.UnderWay) return "underWay";
  if (todayCount >= maxPerDay) return "tired";
  return state === ErrandState.None ? undefined : "unpaid";
}

export const findHelpObstacle = (
  settings: GlobalConfigData,
  ownRecord: Pick<HelpCrop, "HelpState" | "HelpCount">,
) =>
  findErrandObstacle(ownRecord.HelpState, ownRecord.HelpCount, settings.getInt(FarmSetting.MaxHelpsPerDay));

interface StealTables {
  GlobalConfigData: GlobalConfigData;
  FarmCropConfigData: ConfigData<TableRow<"FarmCropConfigData">>;
  FarmStealTimeConfigData: ConfigData<TableRow<"FarmStealTimeConfigData">>;
}

/**
 * Returns what prevents the player from stealing a ripe crop, such as another thief or the daily limit.
 * Undefined if nothing does.
 */
export function findStealObstacle(
  tables: StealTables,
  ownRecord: Pick<StealCrop, "StealState" | "StealCount">,
  { CropId, BeStealCropInfo }: GameDomainCrop,
  now: number,
): ErrandObstacle | "otherThief" | "bare" | undefined {
  if (findTheft(tables.FarmStealTimeConfigData, BeStealCropInfo, now)?.left) return "otherThief";
  const maxPerDay = tables.GlobalConfigData.getInt(FarmSetting.MaxTheftsPerDay);
  const maxThefts = tables.FarmCropConfigData.getOne(CropId)?.stealTimes ?? 0;
  const isBare = BeStealCropInfo.StealCount >= maxThefts;
  return (
    findErrandObstacle(ownRecord.StealState, ownRecord.StealCount, maxPerDay) ?? (isBare ? "bare" : undefined)
  );
}

interface HarvestTables {
  FarmCropConfigData: ConfigData<TableRow<"FarmCropConfigData">>;
  FarmCropEventConfigData: ConfigData<TableRow<"FarmCropEventConfigData">>;
}

/** Maximum share of a crop that thieves can take. */
const MAX_STOLEN_SHARE = 1 / 3;

/**
 * Returns the yield of a ripe crop. Missed care and thefts reduce `rRewards`, but at least one of each is
 * left. `sRewards` are never reduced.
 */
export function getHarvest(tables: HarvestTables, { CropId, CropEvents, BeStealCropInfo }: GameDomainCrop) {
  const { rRewards = [], sRewards = [] } = tables.FarmCropConfigData.getOne(CropId) ?? {};
  const getLossPercent = (id: number) => tables.FarmCropEventConfigData.getOne(id)?.rRewardsDown ?? 0;
  const missed = CropEvents.values().filter(({ State }) => State === CareState.Wanted);
  const lossShare = missed.reduce((sum, { EventId }) => sum + getLossPercent(EventId), 0) / 100;
  const crops = parseItems(rRewards).map(({ itemId, count }): ItemCount => {
    const stolen = Math.min(BeStealCropInfo.StealCount, Math.floor(count * MAX_STOLEN_SHARE));
    return { itemId, count: Math.max(1, Math.ceil(count * (1 - lossShare)) - stolen) };
  });
  return [...crops, ...parseItems(sRewards)];
}

/** Returns the farm level for an amount of experience, with the progress to the next level. */
export function getFarmLevel(table: ConfigData<TableRow<"FarmLevelConfigData">>, experience: number) {
  const rows = Object.values(table.getAll());
  let experienceLeft = experience;
  for (const { ID, needExp } of rows) {
    if (experienceLeft < needExp) return { curLv: ID, curExp: experienceLeft, curNeedExp: needExp };
    experienceLeft -= needExp;
  }
  return { curLv: rows.length, curExp: experienceLeft, curNeedExp: rows.at(-1)?.needExp ?? 0 };
}
