import { int, mapOf, nested, number, plainMap, record, string } from "./record";

export class BingoActManager extends record("BingoActManager", {
  Version: int,
  /** By grid cell, 1 to 25; above 0 if lit. */
  GridRecords: plainMap,
  /** By line, 1 to 12; 1 if complete. */
  LineRecords: plainMap,
  /** By number of lines. 0: claimable, 1: claimed. */
  LineProgressRewardRecords: plainMap,
  GridRewardRecords: plainMap,
  NewGridPlayCount: number,
  NewGridNeedPlayCount: number,
}) {}

/**
 * The player's progress in timed events. Some have a field in `GamePlayer` instead, such as `CujuActManager`.
 */
export class GameActivityManager extends record("GameActivityManager", {
  BingoActManager: nested("BingoActManager"),
  GoodLuckMgr: nested("GameGoodLuckMgr"),
  MultiRechargeMgr: nested("GameMultiRechargeMgr"),
  AccumulateRechargeMgr: nested("GameAccumulateRechargeMgr"),
  NewPlayerAccumulateRechargeMgr: nested("GameNewPlayerAccumulateRechargeMgr"),
  BaoKuActManager: nested("GameBaoKuActManager"),
  BirthdayPartyManager: nested("GameBirthdayPartyManager"),
  NewPlayerAccumulateRechargeMgrActs: mapOf("GameNewPlayerAccumulateRechargeMgr"),
  /** By activity ID. The first event of this kind is in the player's `SevenTaskMgr`. */
  SevenTaskMgrActs: mapOf("SevenTaskManager"),
  AdventurerActManager: nested("GameAdventurerActManager"),
  NewHandSummonWeekMgr: nested("GameNewHandSummonWeekManager"),
  NewHandRoleDrawMgr: nested("GameNewHandRoleDrawManager"),
  Draw10000Mgr: nested("GameDraw10000Manager"),
  GameTokenActMgr: nested("GameTokenActManager"),
  ActStoreVersionMgr: nested("GameActStoreVersionMgr"),
  TreasureHuntMgr: nested("TreasureHuntActManager"),
}) {}

export class GameActStoreVersionMgr extends record("GameActStoreVersionMgr", {
  Versions: plainMap,
}) {}

export class GameBaoKuActManager extends record("GameBaoKuActManager", {
  Version: int,
  /** Number of draws. */
  ConsumeItemCnt: number,
  /** Number of times each reward was won, by its row ID. Restarts when the treasury is refilled. */
  RewardHistory: plainMap,
  GuaranteedHistory: plainMap,
}) {}

export class GameBirthdayPartyManager extends record("GameBirthdayPartyManager", {
  Version: int,
  Level: number,
  /** Determines the party level. */
  Score: number,
  RewardState: plainMap,
  /** Time of the last free daily gift, in seconds. */
  FreeTime: number,
  /** Last party level whose box was claimed. */
  RewardLevel: number,
  ActRewardState: number,
  /** Number of rewards claimed for the cakes that all players of the server share. */
  ServerRewardLevel: number,
  ServerLevel: number,
}) {}

export class GameBirthdayPartyRankInfo extends record("GameBirthdayPartyRankInfo", {
  PlayerId: int,
  Score: number,
  Icon: string,
  GloopImage: string,
  UsingAvatar: number,
  Name: string,
  UpdateTs: number,
  ServerId: number,
  Version: int,
  Partition: number,
  UsingTitle: number,
  UsingFashion: number,
  MountId: number,
  WingGroupId: number,
  BlopId: number,
  AccountId: number,
  SeniorWingId: int,
}) {}

export class GameGoodLuckMgr extends record("GameGoodLuckMgr", {
  Version: int,
  /** By card type. */
  GoodLuckItems: mapOf("GoodLuckItem"),
  ActId: int,
}) {}

export class GameTokenActManager extends record("GameTokenActManager", {
  GameTokenNum: number,
  /** By tier; not 0 once claimed. */
  ProgressRewards: plainMap,
  Version: number,
}) {}

export class GoodLuckItem extends record("GoodLuckItem", {
  /** Number of claimable rewards. */
  CanReceiveCount: number,
  ReceiveCount: number,
}) {}
