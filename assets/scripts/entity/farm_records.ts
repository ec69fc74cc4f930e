import { bytes, mapOf, nested, number, plainMap, record, snapshotMap, string } from "./record";

export class BeStealCrop extends record("BeStealCrop", {
  StealPlayerId: number,
  StealPlayerName: string,
  StealPlayerCount: number,
  ImageUrl: string,
  GloopImage: string,
  UsingAvatar: number,
  StealStartTime: number,
  CurStealRate: number,
  StealCount: number,
  /** 1 while a theft is in progress. */
  StealState: number,
  StealRate: number,
}) {}

export class CropEvent extends record("CropEvent", {
  UniqueId: number,
  EventId: number,
  StartTime: number,
  /** A `CareState`. 0: open, 1: being handled, 2: done. */
  State: number,
  OperatePlayerId: number,
  OperatePlayerNick: string,
  OperateTime: number,
  ImageUrl: string,
  GloopImage: string,
  UsingAvatar: number,
}) {}

export class CropLog extends record("CropLog", {
  LogId: number,
  LogType: number,
  OperatePlayerId: number,
  OperateServerId: number,
  OperatePlayerNick: string,
  OperateTime: number,
  ImageUrl: string,
  GloopImage: string,
  UsingAvatar: number,
  FarmMasterId: number,
  FarmMasterNick: string,
  /** A map of `GameItem`. */
  Rewards: bytes,
  EventId: number,
  /** 0 until the player has thanked the helper. */
  ThankState: number,
  CropUid: number,
  CropId: number,
  StealNick: string,
  MasterImageUrl: string,
  MasterGloopImage: string,
  MasterUsingAvatar: number,
  MasterPlayerId: number,
}) {}

export class CropWateringRecord extends record("CropWateringRecord", {
  RecordId: number,
  CropUid: number,
  CropId: number,
  PlayerUid: number,
  PlayerName: string,
  WateringTime: number,
  /** Winning sector of the wheel. */
  RewardId: number,
}) {}

export class FarmTakeResp extends record("FarmTakeResp", {
  FarmData: bytes,
  Rewards: bytes,
  MasterFarmData: bytes,
  LogData: bytes,
  CropData: bytes,
}) {}

export class GameDomainCrop extends record("GameDomainCrop", {
  /** Identifies this planting; `CropId` is the kind of crop. */
  CropUid: number,
  CropId: number,
  CropSeedId: number,
  /** Growth of the animal on the special plot. */
  Exp: number,
  /** By growth stage; set once claimed. */
  StageRewardRecords: plainMap,
  /** Snapshots of `PlayerWateringRecord`, read when needed. */
  PlayerWateringRecords: snapshotMap,
  PlatTime: number,
  CropEvents: mapOf("CropEvent"),
  EventId: number,
  /** 0 to 3; 100 for the special plot. */
  PlotId: number,
  BeStealCropInfo: nested("BeStealCrop"),
  State: number,
}) {}

/** All times on a farm are in milliseconds. */
export class GameDomainFarm extends record("GameDomainFarm", {
  CropUid: number,
  /** By `CropUid`. */
  Crops: mapOf("GameDomainCrop"),
  /** The owner's help on other farms. */
  HelpCrop: nested("HelpCrop"),
  LogId: number,
  LogMgr: mapOf("CropLog"),
  /** The owner's thefts on other farms. */
  StealCrop: nested("StealCrop"),
  PlayerId: number,
  PreventStealCrop: nested("PreventStealCrop"),
}) {}

export class HelpCrop extends record("HelpCrop", {
  /** An `ErrandState`. 1: handling an event, 2: done, and the reward can be claimed. */
  HelpState: number,
  HelpEventId: number,
  /** Number of times the player has helped today. */
  HelpCount: number,
  HelpTime: number,
  HelpStartTime: number,
  MasterId: number,
}) {}

export class PlayerWateringRecord extends record("PlayerWateringRecord", {
  /** Snapshots of `CropWateringRecord`, read when needed. */
  Details: snapshotMap,
}) {}

export class PreventStealCrop extends record("PreventStealCrop", {
  HelpCount: number,
  HelpTime: number,
}) {}

export class StealCrop extends record("StealCrop", {
  /** An `ErrandState`. 1: theft in progress, 2: done, and the loot can be claimed. */
  StealState: number,
  /** Number of thefts today. */
  StealCount: number,
  StealTime: number,
  StealCropId: number,
  StealCropUId: number,
  StealRate: number,
  StealStartTime: number,
  MasterId: number,
}) {}
