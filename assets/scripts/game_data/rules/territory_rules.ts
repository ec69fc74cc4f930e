import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";

/** State of a barbecue on a camp's grill, or of one that the player has occupied. */
export enum BBQ_state {
  /** The camp has no grill yet. */
  uninit = 0,
  /** There is no food on the grill. */
  empty = 1,
  unoccupied = 2,
  occupied = 3,
  unclaimed = 4,
  /** Another player has taken the barbecue from the player. */
  robbed = 5,
}

/** What has changed in a camp, as sent by the server. */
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

/** Parts of a camp, which unlock separately. */
export enum TerritorySubFuncType {
  BBQ = 1,
  Liege = 2,
  Farm = 3,
  FramCrop = 4,
}

/** `Type` of a report about what others did to the player. */
export enum DomainReportType {
  BBQRobbed = 1,
  BBQDefended = 2,
  Conquered = 3,
  Repelled = 4,
  /** A vassal was lost: they freed themselves, or another player freed or took them. */
  VassalLost = 5,
  /** Another player has defeated the player's liege, and so freed the player. */
  Rescued = 6,
  /** The player's liege has released the player. */
  Released = 7,
}

/** Returns the fight type for a size of barbecue, which is also its line-up type. */
export const getBBQFightType = (type: number) => AppConst.DomainBBQSmall + type - 1;

/** Creation times above this value are in milliseconds, all others in seconds. */
const MAX_SECONDS = 1e11;

/** Returns the seconds until a new camp can be attacked. */
export function getProtectionSecondsLeft(createTime: number, protectHours: number, now: number) {
  const created = createTime > MAX_SECONDS ? Math.floor(createTime / 1000) : createTime;
  return Math.max(0, created + protectHours * TIME_ONE_HOUR_SEC - now);
}
