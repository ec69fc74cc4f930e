import type { AssetType } from "#engine/assets/resource_index";

/** Where the device keeps what the player's fights have shown: by type name, the paths with their uses, as JSON. */
export const PlayerAssetsKey = "PlayerAssetsKey";

/** The types that the record holds, under their names in it. */
export const PlayerAssetsTypes = {
  SkeletonData: "skeleton",
  Prefab: "prefab",
  SpriteFrame: "frame",
} as const satisfies Record<string, AssetType>;
