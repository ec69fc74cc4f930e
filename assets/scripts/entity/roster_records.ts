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
  /** Only for other players' cards. The player's own wings are in `GameWingsManager`. */
  WingGroupId: int,
  /** Row ID of the awakened artifact; 0 for a normal one. */
  AwakenArtifact: int,
  /** 0: none. */
  FashionId: double,
  GuardId: int,
  /** 100 × wing group + star. Only for other players' cards. */
  SeniorWingId: int,
}) {}

/** A piece of gear that the player owns. What `Level` and `Count` mean depends on the containing map. */
export class GameGoods extends record("GameGoods", {
  ID: int,
  Level: int,
  Count: int,
}) {}

export class GameItem extends record("GameItem", {
  ItemId: int,
  /** Undefined and 0 both mean none. */
  Count: bigint,
  ItemType: int,
}) {}

export class LineupManager extends record("LineupManager", {
  /** By position. The battle gloop is at position 0. 0: empty. */
  GloopIds: plainMap,
}) {}
