import { int, mapOf, nested, plainMap, record } from "./record";

export class ArtifactExtraItem extends record("ArtifactExtraItem", {
  Count: int,
}) {}

export class ArtifactsDrawItem extends record("ArtifactsDrawItem", {
  Count: int,
  /** Unix time in seconds. */
  NextFreeTime: int,
}) {}

export class AwakenArtifactItem extends record("AwakenArtifactItem", {
  ArtifactID: int,
  Exps: int,
}) {}

export class GameArtifactManager extends record("GameArtifactManager", {
  /** By item ID. `Count` includes the equipped ones. */
  Artifacts: mapOf("GameGoods"),
  /** By draw type: 1 normal, 2 senior. */
  ArtifactDraw: mapOf("ArtifactsDrawItem"),
  ArtifactExtra: nested("ArtifactExtraItem"),
  /** By an ID that the server assigns to each awakened artifact. */
  AwakenArtifacts: mapOf("AwakenArtifactItem"),
  Counter: int,
}) {}

export class GameFashionManager extends record("GameFashionManager", {
  /** By fashion ID. */
  Fashions: mapOf("GameGoods"),
}) {}

export class GameMountManager extends record("GameMountManager", {
  /** By item ID. The number of copies of a mount is stored here, not in the bag. */
  MountSkins: mapOf("GameGoods"),
  /** 0 for none. */
  BattleMountId: int,
  MountLevel: int,
  MountTier: int,
  MountLevelExp: int,
  /** ID that fights use for the skill of a mount (100 × mount ID + star), by skill type, 1 to 3. */
  BattleSkillMountIds: plainMap,
  /** ID of the mount that provides the skill, by skill type, 1 to 3. */
  BattleSkillMountGroupIds: plainMap,
}) {}

export class GameWingsManager extends record("GameWingsManager", {
  /** By wing group. Level 0: not owned. */
  Wings: mapOf("GameGoods"),
  WingsDraw: nested("WingsDrawItem"),
  /** The inverse of `GloopToWing`. */
  WingToGloop: plainMap,
  GloopToWing: plainMap,
  /** By senior wing group. Level 0: not owned. */
  SeniorWings: mapOf("GameGoods"),
  /** The inverse of `WingToSeniorWing`. */
  SeniorWingToWing: plainMap,
  WingToSeniorWing: plainMap,
}) {}

export class WingsDrawItem extends record("WingsDrawItem", {
  Count: int,
  /** Unix time in seconds. */
  NextFreeTime: int,
  GuaranteeCount: int,
  Guarantee: int,
}) {}
