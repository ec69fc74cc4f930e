import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";

/** How a barbecue stands: on a grill, or in the hand of whoever waits for it. */
export enum BBQ_state {
  /** The land has no grill yet. */
  uninit = 0,
  empty = 1,
  unoccupied = 2,
  occupied = 3,
  unclaimed = 4,
  /** Somebody else has taken it from the player. */
  robbed = 5,
}

/** What has changed on a land, as the server tells it. */
export enum DomainDataUpdateType {
  None = 0,
  Report = 1,
  Tribute = 2,
  BBQ = 3,
  FarmCrop = 4,
  FarmSteal = 5,
  FarmEventRefresh = 6,
  FarmEventTake = 7,
  FarmCropHarvest = 8,
}

/** The parts of a land, each of which unlocks by itself. */
export enum TerritorySubFuncType {
  BBQ = 1,
  Liege = 2,
  Farm = 3,
  FramCrop = 4,
}

/** `Type` of the reports: what somebody did to the player. */
export enum DomainReportType {
  BBQRobbed = 1,
  BBQDefended = 2,
  Conquered = 3,
  Repelled = 4,
  /** A vassal is free again: by himself, by a friend, or because another one took him. */
  VassalLost = 5,
  /** A friend has beaten the player's liege. */
  Rescued = 6,
  /** The player's liege has let him go. */
  Released = 7,
}

/** The fight, and with it the line-up, for a size of barbecue. */
export const bbqFightType = (type: number) => AppConst.DomainBBQSmall + type - 1;

/** Times above it are milliseconds. */
const MOST_SECONDS = 1e11;

/** For how many seconds a new land cannot be attacked yet. */
export function protectionLeft(createTime: number, protectHours: number, now: number) {
  const created = createTime > MOST_SECONDS ? Math.floor(createTime / 1000) : createTime;
  return Math.max(0, created + protectHours * TIME_ONE_HOUR_SEC - now);
}
