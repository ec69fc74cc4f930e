import { int, number, plainMap, record, string } from "./record";

/** The event "ten thousand summons". Both times are in seconds. */
export class GameDraw10000Manager extends record("GameDraw10000Manager", {
  EndTime: number,
  StartTime: number,
}) {}

export class GameDrawCard extends record("GameDrawCard", {
  level: number,
  exp: number,
  drawCardCount: number,
  /** Number of free summons used today. */
  FreeCallCount: number,
  NextResetTime: number,
}) {}

export class GameGloopDraw extends record("GameGloopDraw", {
  /** ID of the pool's current row in `HeroDrawData`, which determines the prizes. */
  CardPoolIndex: number,
  /** Number of times each prize was drawn in the current round, by its row ID. */
  RewardsIndex: plainMap,
  DrawCnt: number,
  Guarantee: plainMap,
  LimitEndTime: number,
  resetCount: number,
}) {}

export class GameLegendGloopDrawManager extends record("GameLegendGloopDrawManager", {
  Count: int,
  GuaranteeCount: int,
  /** Number of draws that count towards the chosen reward. */
  ChooseGuaranteeCount: int,
  /** The chosen reward; 0: none. */
  GuaranteeItem: int,
  /** Unix time in seconds. */
  NextFreeTime: int,
  // An older version, from 2 January 2027, stored a number in the next slot. A new field would start with it.
}) {}

/** The hero week's variant for new players. While it runs, it replaces the normal hero week. */
export class GameNewHandRoleDrawManager extends record("GameNewHandRoleDrawManager", {
  ActivityId: int,
  ActDrawCount: int,
  ShowCount: int,
  ReallyCount: int,
  Version: string,
  /** Unix time in seconds. */
  EndTime: int,
}) {}

/** The diamond week's variant for new players. While it runs, it replaces the normal diamond week. */
export class GameNewHandSummonWeekManager extends record("GameNewHandSummonWeekManager", {
  ActivityId: int,
  ActDrawCount: int,
  Version: string,
  /** Unix time in seconds. */
  EndTime: int,
}) {}

export class GameRoleDrawManager extends record("GameRoleDrawManager", {
  Count: int,
  /** Unix time in seconds. */
  NextFreeTime: int,
  Guarantee: int,
  ActDrawCount: int,
  /** Index of the current round of tasks in the hero week. */
  ShowCount: int,
  ReallyCount: int,
  Version: int,
  GuaranteeCount: int,
  isFirstGuarantee: int,
}) {}

export class GameSummonWeekManager extends record("GameSummonWeekManager", {
  ActDrawCount: int,
  /** Index of the current round of tasks in the diamond week. */
  ShowCount: int,
  ReallyCount: int,
  Version: int,
}) {}
