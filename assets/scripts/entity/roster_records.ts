import { bigint, double, int, plainMap, record } from "./record";

export class GameGloop extends record("GameGloop", {
  ID: int,
  Level: int,
  /** Experience within the current level. */
  Exp: int,
  /** 1 for the leader of the main line-up. Only a copy: the line-up itself decides. */
  isBattle: int,
  Star: int,
  /** Item ID. If `AwakenArtifact` isn't 0, key of an awakened artifact. */
  ArtifactId: int,
  /** Group of the wings that the gloop wears; 0: none. Only a copy: `GameWingsManager` decides. */
  WingGroupId: int,
  /** Row ID of the awakened artifact; 0 for a normal one. */
  AwakenArtifact: int,
  /** 0: none. */
  FashionId: double,
  GuardId: int,
  /**
   * Senior wing attached to the gloop's wings, as 100 × group + star; 0: none. Only a copy:
   * `GameWingsManager` decides.
   */
  SeniorWingId: int,
}) {}

/**
 * An entry with a level and a count, such as an owned pet or skill book. What both mean depends on the
 * containing map.
 */
export class GameGoods extends record("GameGoods", {
  ID: int,
  Level: int,
  Count: int,
}) {}

export class GameItem extends record("GameItem", {
  ItemId: int,
  Count: bigint,
  ItemType: int,
}) {}

export class LineupManager extends record("LineupManager", {
  /** Gloop IDs by position, 0 for an empty one. The leader is at position 0. */
  GloopIds: plainMap,
}) {}
