import { bigint, double, int, mapOf, number, plainMap, record, string } from "./record";

export class DropSysManager extends record("DropSysManager", {
  Verion: int,
  MineDropInfos: plainMap,
  HookDropInfos: plainMap,
}) {}

export class DungeonManager extends record("DungeonManager", {
  RefreshTime: int,
  /** Level reached, by dungeon ID or fight type. */
  Records: plainMap,
  DmgRecord: double,
  /** Highest level passed, by dungeon ID or fight type. */
  MaxRecords: plainMap,
}) {}

export class GameMineManager extends record("GameMineManager", {
  /** In meters. */
  Deep: int,
  DeepEnd: int,
  LastRefreshTime: int,
  NextRefreshLeft: int,
  /** By 256 × row + column. */
  Items: mapOf("MineItem"),
  Molds: mapOf("MineMold"),
}) {}

export class GameResearchManager extends record("GameResearchManager", {
  /** 0: none. */
  CurResearchNodeId: int,
  /** Unix time in milliseconds. */
  CurResearchEndTime: bigint,
  /** By node ID. */
  UnlockedNodes: mapOf("ResearchNode"),
}) {}

export class HookItem extends record("HookItem", {
  GetRewardTime: int,
}) {}

/** AFK rewards, which accumulate until the player claims them. */
export class HookReward extends record("HookReward", {
  rewards: mapOf("GameItem"),
  HookItems: mapOf("HookItem"),
  GoldGetRewardTime: int,
}) {}

export class MineItem extends record("MineItem", {
  Y: int,
  X: int,
  /** Soil, stone or blank, see `SlotType` in server_constants.ts. */
  SlotType: int,
  /** Row ID of the ore or item in the cell; 0: none. */
  OreType: int,
  /** Number of hits left. */
  HP: int,
  BoxId: int,
  /** 1 if the cell is lit. Players can only dig in lit cells. */
  Bright: int,
}) {}

export class MineItems extends record("MineItems", {}) {}

export class MineMold extends record("MineMold", {
  moldId: int,
  Y: int,
  X: int,
}) {}

export class MineMolds extends record("MineMolds", {}) {}

export class MineReward extends record("MineReward", {
  ItemId: int,
  Count: bigint,
}) {}

export class MineRewards extends record("MineRewards", {}) {}

export class ResearchNode extends record("ResearchNode", {
  NodeId: int,
  Stage: int,
  State: int,
}) {}

export class ResearchNodes extends record("ResearchNodes", {}) {}

export class StageInfo extends record("StageInfo", {
  Stage: number,
}) {}

export class UpgradeInfo extends record("UpgradeInfo", {
  UnitId: int,
  PlayerUid: double,
  PropName: string,
  PropValue: double,
  UpgradeIndex: int,
}) {}
