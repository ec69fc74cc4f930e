import { bigint, double, int, plainMap, record } from "./record";

export class GameGloop extends record("GameGloop", {
  ID: int,
  Level: int,
  /** Inside the current level. */
  Exp: int,
  /** The line-up decides; this only mirrors it. */
  isBattle: int,
  Star: int,
  /** An item id, or the key of an awakened artifact while `AwakenArtifact` is not 0. */
  ArtifactId: int,
  /** For other players' cards; the player's own wings are in `GameWingsManager`. */
  WingGroupId: int,
  /** The awakened artifact's table row; 0 for a plain one. */
  AwakenArtifact: int,
  /** 0 for none. */
  FashionId: double,
  GuardId: int,
  /** 100 × group + star; for other players' cards. */
  SeniorWingId: int,
}) {}

/** A piece of gear that the player owns. What `Level` and `Count` mean depends on the map that holds it. */
export class GameGoods extends record("GameGoods", {
  ID: int,
  Level: int,
  Count: int,
}) {}

export class GameItem extends record("GameItem", {
  ItemId: int,
  /** Nothing and 0 both mean none. */
  Count: bigint,
  ItemType: int,
}) {}

export class LineupManager extends record("LineupManager", {
  /** By position from 0, where the battle gloop stands; 0 leaves a position empty. */
  GloopIds: plainMap,
}) {}
