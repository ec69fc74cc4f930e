/*
 * Declares the records that hold adventurer rankings: the act, its ranked players and the groups
 * they are split into. They hold data only, and `mapOf` refers to the group record by its name
 * string, so that name has to be the same in both places.
 */
import { bigint, int, mapOf, number, plainMap, record, string } from "./record";

/** A group of players who are ranked together. */
export class AdventurerPartitionInfo extends record("AdventurerPartitionInfo", {
  PersonCount: number,
  UpperVipCount: number,
  LowerVipCount: number,
  RoleIds: plainMap,
}) {}

export class AdventurerRankInfo extends record("AdventurerRankInfo", {
  Uid: number,
  ServerId: number,
  UpdateTime: number,
  ImageUrl: string,
  Name: string,
  GloopImage: string,
  UsingAvatar: number,
  UsingTitle: number,
  Score: bigint,
  VipLevel: number,
}) {}

export class GameAdventurerActManager extends record("GameAdventurerActManager", {
  Version: int,
  ActId: number,
  RankGroupId: number,
  StartTime: number,
}) {}

export class GlobalAdventurerAct extends record("GlobalAdventurerAct", {
  IssueNubmer: number,
  ActId: number,
  StartTime: number,
}) {}

/**
 * Membership is held twice, in `RoleId2PartitionId` and in the `RoleIds` of the partitions, so
 * moving a player means changing both.
 */
export class UltimateAdventurerPartitionMgr extends record("UltimateAdventurerPartitionMgr", {
  version: number,
  subActId: number,
  Partitions: mapOf("AdventurerPartitionInfo"),
  /** Partition by player ID. */
  RoleId2PartitionId: plainMap,
}) {}
