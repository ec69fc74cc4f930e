import type { Asset } from "#engine/assets/assets";
import type { AssetKinds } from "#engine/assets/kinds";
import type { AssetType } from "#engine/assets/resource_index";
import { core } from "./core_module";

export type LoadDone<Type extends AssetType> = (error: unknown, asset?: AssetKinds[Type]) => void;

/** What the screen system asks of the asset loader. */
export interface AssetsAccess {
  loadPrefab(path: string, done: LoadDone<"prefab">): void;
  loadSpriteFrame(path: string, done: LoadDone<"frame">): void;
  loadSkeleton(path: string, done: LoadDone<"skeleton">): void;
  loadBitmapFont(path: string, done: LoadDone<"font">): void;
  getRes(path: string, type?: AssetType): Asset | undefined;
  retainAssetRef(asset: Asset, count?: number): void;
  releaseAssetRef(asset: Asset, count?: number): void;
}

export const assetsLoader = () => core.getModule("AssetsLoader") as unknown as AssetsAccess;
