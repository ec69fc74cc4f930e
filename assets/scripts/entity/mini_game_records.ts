import { int, mapOf, number, plainMap, record } from "./record";

export class CujuLevelData extends record("CujuLevelData", {
  Level: number,
  /** By door. 0: closed, 1: open, 2: open with the main reward behind it. */
  Grids: plainMap,
  SuperRewardId: number,
  SuperRewardNum: number,
  SuperRewardAppearCnt: number,
  SuperRewardIndex: number,
  NormalRewardAppearNum: plainMap,
}) {}

export class CujuRewardChooseCnt extends record("CujuRewardChooseCnt", {
  /** Number of times each main reward was won, by its index. */
  Reward: plainMap,
}) {}

export class GameCujuActManager extends record("GameCujuActManager", {
  Version: number,
  ConsumeItemCnt: number,
  /** Number of used tickets up to which the milestone rewards are claimed. */
  ProgressAwardNum: number,
  Level: number,
  SuperRewardChooseCnt: mapOf("CujuRewardChooseCnt"),
  /** By level. */
  EveryLevelData: mapOf("CujuLevelData"),
}) {}

export class GemItem extends record("GemItem", {
  id: int,
  /** Not 0 if the gem is upside down. */
  isRotate: int,
  /** State of each block above the gem, by block index. */
  GemPosInfo: plainMap,
}) {}

export class TreasureHuntActManager extends record("TreasureHuntActManager", {
  Version: int,
  /** Current layer, from 1. */
  Level: number,
  /** By block, row by row from 0. 1: covered, 2: dug. */
  BlockRecords: plainMap,
  /** By layer; not 0 once claimed. */
  RewardsRecords: plainMap,
  Gem: mapOf("GemItem"),
  /** By milestone layer; 1 once claimed. */
  TotalRewardsRecords: plainMap,
  width: number,
  height: number,
  MaxLevel: number,
}) {}
