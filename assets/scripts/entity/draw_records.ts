import { int, number, plainMap, record, string } from "./record";

/** In seconds. */
export class GameDraw10000Manager extends record("GameDraw10000Manager", {
  EndTime: number,
  StartTime: number,
}) {}

export class GameDrawCard extends record("GameDrawCard", {
  level: number,
  exp: number,
  drawCardCount: number,
  /** Free summons used. */
  FreeCallCount: number,
  NextResetTime: number,
}) {}

export class GameGloopDraw extends record("GameGloopDraw", {
  /** The current board. */
  CardPoolIndex: number,
  /** How many of each prize have been drawn, by the row of the prize. */
  RewardsIndex: plainMap,
  DrawCnt: number,
  Guarantee: plainMap,
  LimitEndTime: number,
  resetCount: number,
}) {}

export class GameLegendGloopDrawManager extends record("GameLegendGloopDrawManager", {
  Count: int,
  GuaranteeCount: int,
  /** Draws counted towards the chosen reward. */
  ChooseGuaranteeCount: int,
  /** The chosen reward; 0 for none. */
  GuaranteeItem: int,
  /** Seconds. */
  NextFreeTime: int,
}) {}

/** While it runs, the hero week shows its form for newcomers. */
export class GameNewHandRoleDrawManager extends record("GameNewHandRoleDrawManager", {
  ActivityId: int,
  ActDrawCount: int,
  ShowCount: int,
  ReallyCount: int,
  Version: string,
  /** Seconds. */
  EndTime: int,
}) {}

/** While it runs, the diamond week shows its form for newcomers. */
export class GameNewHandSummonWeekManager extends record("GameNewHandSummonWeekManager", {
  ActivityId: int,
  ActDrawCount: int,
  Version: string,
  /** Seconds. */
  EndTime: int,
}) {}

export class GameRoleDrawManager extends record("GameRoleDrawManager", {
  Count: int,
  /** Seconds. */
  NextFreeTime: int,
  Guarantee: int,
  ActDrawCount: int,
  /** Task stage of the hero week. */
  ShowCount: int,
  ReallyCount: int,
  Version: int,
  GuaranteeCount: int,
  isFirstGuarantee: int,
}) {}

export class GameSummonWeekManager extends record("GameSummonWeekManager", {
  ActDrawCount: int,
  /** Task stage of the diamond week. */
  ShowCount: int,
  ReallyCount: int,
  Version: int,
}) {}
