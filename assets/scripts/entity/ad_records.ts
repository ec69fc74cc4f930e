import { bigint, int, mapOf, nested, record } from "./record";

export class ADSInfo extends record("ADSInfo", {
  ADSType: int,
  /** Total number of rewards. */
  Times: int,
  /** Rewards today; outdated if `LastTime` is on another day. */
  DayTimes: int,
  /** Unix time in milliseconds. */
  LastTime: bigint,
}) {}

export class ADSInfos extends record("ADSInfos", {}) {}

export class GameADSManager extends record("GameADSManager", {
  LastADSTime: bigint,
  /** By ad placement. */
  ADSInfos: mapOf("ADSInfo"),
}) {}

export class GameBlessItem extends record("GameBlessItem", {
  ID: int,
  Level: int,
  Exp: int,
  IsAuto: int,
  /** Unix time in seconds. */
  ExpireTime: int,
  /** Time at which the blessing was last renewed, in seconds. */
  GetTime: int,
}) {}

export class GameBlessManager extends record("GameBlessManager", {
  Vip: nested("GameGoods"),
  /** By blessing: 1 for coins, 2 for attack, 3 for skill cooldowns. */
  CurrBless: mapOf("GameBlessItem"),
}) {}

/** The chest that flies through the hall, and the blessing that players get from some of these chests. */
export class GameFlyBoxManager extends record("GameFlyBoxManager", {
  /** Row ID of the chest; 0: none. */
  ID: int,
  /** Time until which the chest stays, as a Unix time in milliseconds. */
  BoxExpireTime: int,
  /** End of the blessing, as a Unix time in seconds. */
  ExpireTime: int,
  SkillId: int,
}) {}
