import { int, mapOf, nested, number, plainMap, record, string } from "./record";

export class BingoActManager extends record("BingoActManager", {
  Version: int,
  /** By grid, 1 to 25; above 0 when lit. */
  GridRecords: plainMap,
  /** By line, 1 to 12; 1 when complete. */
  LineRecords: plainMap,
  /** By number of lines: 0 ready to take, 1 taken. */
  LineProgressRewardRecords: plainMap,
  GridRewardRecords: plainMap,
  NewGridPlayCount: number,
  NewGridNeedPlayCount: number,
}) {}

/** One record for each timed event. */
export class GameActivityManager extends record("GameActivityManager", {
  BingoActManager: nested("BingoActManager"),
  GoodLuckMgr: nested("GameGoodLuckMgr"),
  MultiRechargeMgr: nested("GameMultiRechargeMgr"),
  AccumulateRechargeMgr: nested("GameAccumulateRechargeMgr"),
  NewPlayerAccumulateRechargeMgr: nested("GameNewPlayerAccumulateRechargeMgr"),
  BaoKuActManager: nested("GameBaoKuActManager"),
  BirthdayPartyManager: nested("GameBirthdayPartyManager"),
  NewPlayerAccumulateRechargeMgrActs: mapOf("GameNewPlayerAccumulateRechargeMgr"),
  /** By activity id; the first such event lives in the player's `SevenTaskMgr`. */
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
  /** Draws made. */
  ConsumeItemCnt: number,
  /** Times won, by pool row. */
  RewardHistory: plainMap,
  GuaranteedHistory: plainMap,
}) {}

export class GameBirthdayPartyManager extends record("GameBirthdayPartyManager", {
  Version: int,
  Level: number,
  /** The party level follows from it. */
  Score: number,
  RewardState: plainMap,
  /** When the daily gift was last taken, in seconds. */
  FreeTime: number,
  /** The last level whose box was taken. */
  RewardLevel: number,
  ActRewardState: number,
  /** How many server cakes were taken. */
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
  /** By stage; not 0 once taken. */
  ProgressRewards: plainMap,
  Version: number,
}) {}

export class GoodLuckItem extends record("GoodLuckItem", {
  /** Rewards that wait to be taken. */
  CanReceiveCount: number,
  ReceiveCount: number,
}) {}
