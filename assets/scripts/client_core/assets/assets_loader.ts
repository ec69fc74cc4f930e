import { type Asset, assets } from "#engine/assets/assets";
import type { Bundle } from "#engine/assets/bundle";
import type { AssetKinds } from "#engine/assets/kinds";
import type { AssetType } from "#engine/assets/resource_index";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { instantiate } from "#engine/prefab";
import { reportError } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import { Engine } from "#scripts/client_core/modules/engine";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { Relax } from "#scripts/client_core/modules/relax";
import { AssetHolds, type PersistentType } from "./asset_holds";

export type LoadDone<Loaded> = (error?: Error, loaded?: Loaded) => void;

export interface LoadRequest<Type extends AssetType> {
  res: string;
  /** Purpose for which the asset is kept in memory, if any. */
  pType?: PersistentType;
  /** Bundle that contains the path. Default: the resources. */
  smName?: string;
  complete?: LoadDone<AssetKinds[Type]>;
}

/** An asset in a list that may contain several types. */
export interface LoadItem {
  path: string;
  type?: AssetType;
  pType?: PersistentType;
}

/** Called after each asset. `done` is the number of loaded assets. */
type ListProgress = (done: number, total: number, item: string) => void;
/** Called after each asset, even if it failed. `done` is the finished share of the list, from 0 to 1. */
type ItemProgress<Item> = (done: number, asset: Asset | undefined, item: Item, error?: Error) => void;

/** Asset types that are slow to process, with their task queue and the default number of loads per frame. */
const pacedTypes: { [Type in AssetType]?: [queue: string, count: number] } = {
  prefab: ["LoadAssetRelax-Prefab", 3],
  frame: ["LoadAssetRelax-SpriteFrame", 5],
  skeleton: ["LoadAssetRelax-SkeletonData", 3],
};

const runTask = (task: () => void) => task();

function callWhenDone<Loaded>(load: Promise<Loaded>, done?: LoadDone<Loaded>) {
  load
    .then(
      (loaded) => done?.(undefined, loaded),
      (error) => done?.(error),
    )
    .catch(reportError);
}

/** Loads assets by path. Callbacks are never called synchronously. */
export class AssetsLoaderClass extends CoreModuleGenerate("AssetsLoader") {
  /** Whether to count the uses of assets and release unused ones. */
  $assetsRefrence: boolean | number = 1;
  private readonly holds = new AssetHolds(this);
  private latestSceneRequest = 0;

  loadBundle(name: string, done: LoadDone<Bundle>) {
    callWhenDone(assets.loadBundle(name), done);
  }

  /**
   * Loads assets of one type from a bundle ("" for the resources). The callback is always the last argument.
   */
  loadAssets<Type extends AssetType>(
    bundle: string,
    paths: readonly string[],
    type: Type,
    ...rest:
      | [done: LoadDone<AssetKinds[Type][]>]
      | [
          pType: PersistentType | null | undefined,
          progress: ListProgress | null | undefined,
          done: LoadDone<AssetKinds[Type][]>,
        ]
  ) {
    const [pType, progress, done] = rest.length === 1 ? [undefined, undefined, rest[0]] : rest;
    let loadedCount = 0;
    const loadAndReport = async (path: string) => {
      const asset = await this.load(path, type, bundle, pType);
      progress?.(++loadedCount, paths.length, path);
      return asset;
    };
    callWhenDone(Promise.all(paths.map(loadAndReport)), done);
  }

  loadPrefab(request: string | LoadRequest<"prefab">, done?: LoadDone<AssetKinds["prefab"]>) {
    this.loadOne("prefab", request, done);
  }

  loadSpriteFrame(request: string | LoadRequest<"frame">, done?: LoadDone<AssetKinds["frame"]>) {
    this.loadOne("frame", request, done);
  }

  loadSkeleton(request: string | LoadRequest<"skeleton">, done?: LoadDone<AssetKinds["skeleton"]>) {
    this.loadOne("skeleton", request, done);
  }

  loadBitmapFont(request: string | LoadRequest<"font">, done?: LoadDone<AssetKinds["font"]>) {
    this.loadOne("font", request, done);
  }

  loadMaterial(request: string | LoadRequest<"material">, done?: LoadDone<AssetKinds["material"]>) {
    this.loadOne("material", request, done);
  }

  loadAudioClip(request: string | LoadRequest<"audio">, done?: LoadDone<AssetKinds["audio"]>) {
    this.loadOne("audio", request, done);
  }

  loadRes<Type extends AssetType>(
    { res, type }: { res: string; type: Type },
    done?: LoadDone<AssetKinds[Type]>,
  ) {
    this.loadOne(type, res, done);
  }

  /** Loads assets of several types. A failed one is reported like the others and doesn't stop the rest. */
  loads<Item extends LoadItem>(items: readonly Item[], done?: () => void, progress?: ItemProgress<Item>) {
    let loadedCount = 0;
    const loadAndReport = async (item: Item) => {
      let asset: Asset | undefined;
      let error: Error | undefined;
      try {
        asset = await this.load(item.path, item.type, "", item.pType);
      } catch (reason) {
        error = reason as Error;
      }
      progress?.(++loadedCount / items.length, asset, item, error);
    };
    callWhenDone(Promise.all(items.map(loadAndReport)), done && (() => done()));
  }

  /** Loads a scene and runs it, unless another scene was requested in the meantime. */
  loadScene(name: string, done?: LoadDone<Node>) {
    const requestId = ++this.latestSceneRequest;
    const run = async () => {
      const prefab = await assets.load(name, "scene");
      if (requestId !== this.latestSceneRequest)
        throw new Error(`scene "${name}" was replaced by a later request`);
      const scene = new Node(name);
      scene.addChild(instantiate(prefab));
      game.runScene(scene);
      return scene;
    };
    callWhenDone(run(), done);
  }

  /** Loads a text file from a remote URL. The text is in `_file`. */
  loadRemoteAsset(address: string, done: LoadDone<{ _file: string }>) {
    callWhenDone(
      Engine.loadRemoteAsset(address).then((_file) => ({ _file })),
      done,
    );
  }

  /** Returns the asset at a path if it has already loaded. */
  getRes<Type extends AssetType>(path: string, type?: Type) {
    return assets.get(path, type);
  }

  retainAssetRef(asset: Asset, count = 1) {
    if (this.$assetsRefrence) assets.retain(asset, count);
  }

  releaseAssetRef(asset: Asset, count = 1) {
    if (this.$assetsRefrence) assets.release(asset, count);
  }

  /** Removes one hold of this kind. An asset stays in memory while it has holds. */
  unkeepAsset(asset: Asset, pType: PersistentType) {
    this.holds.release(asset, pType);
  }

  /** Returns the number of holds, of all kinds, that keep an asset in memory. */
  getPersistentCount(id: string) {
    return this.holds.countHolds(id);
  }

  /**
   * Moves all holds of one kind to another, and drops those that the other kind had. Returns the IDs of
   * assets that have no holds left.
   */
  changePersistentType(from: PersistentType, to: PersistentType) {
    return this.holds.moveAll(from, to);
  }

  /** Drops all holds of a kind. Returns the IDs of assets that have no holds left. */
  removePersistentType(pType: PersistentType) {
    return this.holds.removeAll(pType);
  }

  getBundleByUuid(id: string) {
    return assets.findBundleByAsset(id);
  }

  private loadOne<Type extends AssetType>(
    type: Type,
    request: string | LoadRequest<Type>,
    done?: LoadDone<AssetKinds[Type]>,
  ) {
    const { res, pType, smName, complete = done } = typeof request === "string" ? { res: request } : request;
    callWhenDone(this.load(res, type, smName, pType), complete);
  }

  private async load<Type extends AssetType>(
    path: string,
    type?: Type,
    bundle?: string,
    pType?: PersistentType | null,
  ) {
    // Register the load: it isn't known which of the opening screens needs this prefab, so all of them wait
    // for it.
    const placeholder = {};
    if (type === "prefab") pendingLoads.add(placeholder);
    try {
      const isPaced = !Engine.loadRelaxImd && !screenReveal.isWaiting;
      if (isPaced && !assets.get(path, type, bundle)) await this.waitForFrameBudget(type);
      const asset = await assets.load(path, type, bundle);
      if (pType) this.holds.keep(asset, pType);
      return asset;
    } finally {
      pendingLoads.remove(placeholder);
    }
  }

  private waitForFrameBudget(type?: AssetType) {
    const [queue, count] = (type && pacedTypes[type]) ?? [];
    if (!queue) return undefined;
    return new Promise<void>((resolve) => Relax.getRelax(queue, runTask, count, true).addTask(resolve));
  }
}

export const AssetsLoader = AssetsLoaderClass.initInstance(AssetsLoaderClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    AssetsLoader: AssetsLoaderClass;
  }
}
