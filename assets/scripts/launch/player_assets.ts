import type { AssetType } from "#engine/assets/resource_index";

/**
 * Storage key of the assets that appeared in the player's fights: by type name, the paths and their number of
 * uses, as JSON.
 */
export const PlayerAssetsKey = "PlayerAssetsKey";

/** Asset types by their names in the stored object under `PlayerAssetsKey`. */
export const PlayerAssetsTypes = {
  SkeletonData: "skeleton",
  Prefab: "prefab",
  SpriteFrame: "frame",
} as const satisfies Record<string, AssetType>;
