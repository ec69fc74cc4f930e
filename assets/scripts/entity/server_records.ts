import { bigint, double, int, long, mapOf, plainMap, record } from "./record";

export class AccountRegServerInfo extends record("AccountRegServerInfo", {
  AccountUid: bigint,
  /** By server number. */
  RegServerUints: mapOf("RegServerUint"),
}) {}

export class LogicServerInfo extends record("LogicServerInfo", {
  LogicServerId: int,
  CurOpenServerId: int,
  /** By server number. */
  ServerUints: mapOf("ServerUnitInfo"),
  EnbaleServerIds: plainMap,
  AutoOpenServerCount: int,
  DisableServerIds: plainMap,
}) {}

/** A server on which the account has a character. */
export class RegServerUint extends record("RegServerUint", {
  ServerId: int,
  PlayerUid: bigint,
  PlayerCreateTime: bigint,
  PlayerLastLoginTime: bigint,
  PlayerFp: double,
}) {}

export class RegServerUints extends record("RegServerUints", {}) {}

export class ServerRegionInfo extends record("ServerRegionInfo", {}) {}

export class ServerUints extends record("ServerUints", {}) {}

export class ServerUnitInfo extends record("ServerUnitInfo", {
  ServerId: int,
  OpenTime: bigint,
  LoginRegCount: bigint,
  ValidLoginRegCount: bigint,
  SwitchRegCount: bigint,
  ValidSwitchRegCount: bigint,
  ValidLoginRegFullTime: long,
}) {}
