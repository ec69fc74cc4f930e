import type { Asset } from "#engine/assets/assets";
import { Component, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AssetsLoader } from "./assets_loader";

/** Assets that one component shows or has recently shown. */
interface ShownAssets {
  current?: Asset;
  /** Most recent last. Kept loaded because screens switch back and forth between a few images. */
  recentAssets: Asset[];
}

/** Settings that say whether a component releases its assets when it is destroyed, by kind of component. */
const RELEASE_SETTINGS: Record<
  string,
  "spriteDestroyRelease" | "spineDestroyRelease" | "labelDestroyRelease"
> = {
  sprite: "spriteDestroyRelease",
  skeleton: "spineDestroyRelease",
  label: "labelDestroyRelease",
};

/** Counts the uses of assets that were loaded by path for one node, until the node is destroyed. */
@component("asset_keeper")
export class AssetKeeper extends Component {
  private prefab: Prefab | undefined = undefined;
  private readonly shownByComponent = new Map<Component, ShownAssets>();

  /** Returns the keeper of a node, and adds one if there is none. */
  static getOrAdd(node: Node) {
    return node.getComponent(AssetKeeper) ?? node.addComponent(AssetKeeper);
  }

  /** The prefab that the node was created from. */
  get source() {
    return this.prefab;
  }

  set source(prefab: Prefab | undefined) {
    this.prefab = prefab;
    if (prefab) AssetsLoader.retainAssetRef(prefab);
  }

  /**
   * Records the asset that a component now shows. Pass undefined for no asset, or for one of the prefab's
   * own, which needs no count.
   */
  recordShownAsset(target: Component, asset: Asset | undefined) {
    const shownAssets = this.shownByComponent.get(target) ?? { recentAssets: [] };
    this.shownByComponent.set(target, shownAssets);
    const previous = shownAssets.current;
    shownAssets.current = asset;
    if (asset) AssetsLoader.retainAssetRef(asset);
    if (previous) this.keepAsRecent(previous, shownAssets.recentAssets);
  }

  override destroy() {
    super.destroy();
    for (const [target, { current, recentAssets }] of this.shownByComponent) {
      const setting = RELEASE_SETTINGS[(target as { kind?: string }).kind ?? ""];
      if (!setting || SystemInfo[setting]) for (const asset of [current, ...recentAssets]) release(asset);
    }
    this.shownByComponent.clear();
    if (SystemInfo.releaseResOnDestroy) release(this.prefab);
    this.prefab = undefined;
  }

  /** Keeps an asset that is no longer shown. If too many are kept, releases the oldest one. */
  private keepAsRecent(asset: Asset, recentAssets: Asset[]) {
    const index = recentAssets.indexOf(asset);
    // Release the use that was counted when the asset was kept the last time.
    if (index >= 0) release(recentAssets.splice(index, 1)[0]);
    recentAssets.push(asset);
    while (recentAssets.length > SystemInfo.compAssetPoolSize) release(recentAssets.shift());
  }
}

function release(asset: Asset | undefined) {
  if (asset) AssetsLoader.releaseAssetRef(asset);
}
