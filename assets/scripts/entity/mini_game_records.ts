import { int, mapOf, number, plainMap, record } from "./record";

export class CujuLevelData extends record("CujuLevelData", {
  Level: number,
  /** By cell: 0 closed, 1 open, 2 open with the big reward. */
  Grids: plainMap,
  SuperRewardId: number,
  SuperRewardNum: number,
  SuperRewardAppearCnt: number,
  SuperRewardIndex: number,
  NormalRewardAppearNum: plainMap,
}) {}

export class CujuRewardChooseCnt extends record("CujuRewardChooseCnt", {
  /** Times chosen, by index of the big reward. */
  Reward: plainMap,
}) {}

export class GameCujuActManager extends record("GameCujuActManager", {
  Version: number,
  ConsumeItemCnt: number,
  /** The progress up to which rewards were taken. */
  ProgressAwardNum: number,
  Level: number,
  SuperRewardChooseCnt: mapOf("CujuRewardChooseCnt"),
  /** By level. */
  EveryLevelData: mapOf("CujuLevelData"),
}) {}

export class GemItem extends record("GemItem", {
  id: int,
  /** Not 0 when it lies upside down. */
  isRotate: int,
  /** State of each block above the gem, by block. */
  GemPosInfo: plainMap,
}) {}

export class TreasureHuntActManager extends record("TreasureHuntActManager", {
  Version: int,
  /** The layer being dug, from 1. */
  Level: number,
  /** By block, row by row from 0: 1 covered, 2 dug. */
  BlockRecords: plainMap,
  /** By layer; not 0 once taken. */
  RewardsRecords: plainMap,
  Gem: mapOf("GemItem"),
  /** By milestone layer; 1 once taken. */
  TotalRewardsRecords: plainMap,
  width: number,
  height: number,
  MaxLevel: number,
}) {}
