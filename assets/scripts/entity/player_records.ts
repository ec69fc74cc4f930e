import { bigint, int, number, plainMap, record, string } from "./record";

export class GameFlagManager extends record("GameFlagManager", {
  FourAspectsGrowth: number,
}) {}

export class GameItemManager extends record("GameItemManager", {}) {}

export class GamePlayerBase extends record("GamePlayerBase", {
  MaxFp: bigint,
}) {}

/** The player who invited this account. */
export class InviterInfo extends record("InviterInfo", {
  PlayerId: number,
  AccountId: number,
  Timestamp: number,
  ShareId: string,
  FuncType: string,
}) {}

/** A value that the server stores for the client. */
export class PersistItem extends record("PersistItem", {
  CurrValue: bigint,
  CurrString: string,
  LastChange: bigint,
}) {}

/** The player's progress in Dig for Home, the mine's event with a ranking of regions. */
export class RegionManager extends record("RegionManager", {
  /** 0 until the player's location is known. */
  ID: int,
  /** Claimed rewards for what the player has mined, by reward ID. */
  PersonStatus: plainMap,
  MineCount: int,
  /** Claimed rewards for what all players have mined together, by reward ID. */
  WholeNationStatus: plainMap,
  MineTime: int,
  DayMineCount: int,
  Version: int,
}) {}

export class StringPropManager extends record("StringPropManager", {
  nick: string,
  image_url: string,
  scene: string,
  /** Avatar that shows one of the player's gloops. Used instead of `image_url`. */
  gloop_image: string,
}) {}

export class TempDataMgr extends record("TempDataMgr", {
  IsFirstPlayer: int,
  CDKLastTimestamp: number,
  LastUgcCheck: number,
}) {}
