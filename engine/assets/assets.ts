import { type Figure, parseFigure } from "../figures/figure";
import { setPictureSource } from "../picture_source";
import { PLAIN_GLOOP_SVG } from "../placeholders";
import { Prefab } from "../prefab";
import { screenReveal } from "../screen_reveal";
import { getFrame, prepaintQueue, type SpriteFrame, setFrameFinder } from "../sprite_frame";
import { Bundle } from "./bundle";
import { Catalog, type Modules } from "./catalog";
import { type Files, isNetworkError, Packs, retryUntilLoaded } from "./files";
import { type AssetKinds, AudioClip, FontAsset, JsonAsset } from "./kinds";
import { createPrefab, findStrings } from "./prefab_module";
import { isAddress, Remote } from "./remote";
import { type AssetType, createFrame, type Entry, getAssetId, type ResourceIndex } from "./resource_index";
import { unpackTable } from "./table";

export type Asset = AssetKinds[AssetType];

/** Font family of all texts. It covers the characters of every language. */
const FONT_FAMILY = "Fredoka";

/** Loads assets by path, always asynchronously. An asset stays in memory until its last use is released. */
export class Assets {
  /** Returns the SVG source of the placeholder for a missing image; undefined for the default placeholder. */
  findPlaceholder: ((path: string) => Promise<string | undefined>) | undefined = undefined;
  readonly remote = new Remote();
  private readonly catalog = new Catalog();
  private readonly bundles = new Map([["resources", new Bundle("resources", "", this.catalog)]]);
  private readonly overrides = new Map<string, string>();
  private readonly loaded = new Map<string, Asset>();
  private readonly loadsById = new Map<string, Promise<Asset>>();
  private readonly framesById = new Map<string, SpriteFrame>();
  private readonly idsByAsset = new WeakMap<Asset, string>();
  private readonly reportedPaths = new Set<string>();
  private readonly useCounts = new Map<string, number>();
  private files!: Files;
  private packs!: Packs;

  /** Registers the resource index, which the build creates. */
  initialize(index: ResourceIndex, files: Files) {
    this.files = files;
    this.packs = new Packs(files);
    this.catalog.addIndex(index);
    setFrameFinder((path) => this.findFrame(path));
    setPictureSource({
      loadSvg: (path) => this.loadSvg(path),
      loadFigure: (path) => this.load(path, "skeleton"),
      findLoadedFigure: (path) => this.get(path, "skeleton"),
    });
  }

  addModules(type: "prefab" | "scene", folder: string, modules: Modules) {
    this.catalog.addModules(type, folder, modules);
  }

  /** Registers a resource folder as a bundle. The folder may be empty. */
  addBundle(name: string) {
    this.bundles.set(name, new Bundle(name, `${name}/`, this.catalog));
  }

  getBundle(name = "") {
    const bundle = this.bundles.get(name || "resources");
    if (!bundle) throw new Error(`no bundle "${name}"`);
    return bundle;
  }

  async loadBundle(name: string): Promise<Bundle> {
    return this.getBundle(name);
  }

  /** Returns the bundle that contains an asset. Other bundles take precedence over "resources". */
  findBundleByAsset(id: string): Bundle | undefined {
    return [...this.bundles.values()].findLast((bundle) => bundle.findInfo(id));
  }

  /**
   * Makes every later load of the asset with the ID `id` return the asset with the ID `replacement` instead.
   */
  override(id: string, replacement: string) {
    this.overrides.set(id, replacement);
    // Set the finder again, because that clears the frames that were found for the old assets.
    setFrameFinder((path) => this.findFrame(path));
  }

  async load<T extends AssetType>(path: string, type?: T, bundle?: string): Promise<AssetKinds[T]> {
    return (await this.loadEntry(this.getEntry(path, type, bundle))) as AssetKinds[T];
  }

  /** Loads assets of one type. Returns them in the order of the list, or fails with the first error. */
  loadAll<T extends AssetType>(
    paths: readonly string[],
    type: T,
    {
      bundle,
      progress,
    }: { bundle?: string; progress?: (done: number, total: number, path: string) => void } = {},
  ): Promise<AssetKinds[T][]> {
    let done = 0;
    const loadOne = async (path: string) => {
      const asset = await this.load(path, type, bundle);
      progress?.(++done, paths.length, path);
      return asset;
    };
    return Promise.all(paths.map(loadOne));
  }

  /** Downloads the files that a later load will need, without creating the asset. */
  async preload(path: string, type?: AssetType): Promise<void> {
    const { file, module, type: kind } = this.getEntry(path, type);
    if (module) await module();
    else if (kind === "audio" && file) await this.files.readBytes(file);
    else if (file) await this.packs.load(file);
  }

  /**
   * Loads a prefab before it is needed. On a slow connection, its images and figures are first downloaded in
   * the background.
   */
  async loadAhead(path: string): Promise<Prefab> {
    const { module } = this.getEntry(path, "prefab");
    if (module) await this.prefetchImages(createPrefab(path, await module()));
    return this.load(path, "prefab");
  }

  /**
   * Prefetches the image and figure files that `paintAhead` will need. Only has an effect on a slow
   * connection.
   */
  async prefetchImages(source: Prefab | readonly string[]) {
    const entries = [...findStrings(source)].map(
      (path) => this.catalog.find(path, "frame") ?? this.catalog.find(path, "skeleton"),
    );
    const files = new Set(entries.flatMap((entry) => entry?.file ?? []));
    await Promise.all([...files].map((file) => this.packs.prefetch(file)));
  }

  /** Paints images and figures before they are shown: all those of a prefab, or those at the given paths. */
  paintAhead(source: Prefab | readonly string[]) {
    if (!screenReveal.isEnabled) return;
    const paths = [...new Set(findStrings(source))];
    // Put images requested by path first, because they are shown sooner than those of a prefab.
    const add = (...shown: (SpriteFrame | Figure)[]) =>
      source instanceof Prefab ? prepaintQueue.push(...shown) : prepaintQueue.unshift(...shown);
    add(...paths.filter((path) => this.catalog.find(path, "frame")).map(getFrame));
    const figures = paths.filter((path) => this.catalog.find(path, "skeleton"));
    // Ignore errors, because the screen that shows the figure will load it again.
    for (const path of figures)
      this.load(path, "skeleton").then(
        (figure) => add(figure),
        () => {},
      );
  }

  /** Returns the asset at a path if it has already loaded. */
  get<T extends AssetType>(path: string, type?: T, bundle?: string): AssetKinds[T] | undefined {
    const entry = this.findEntry(path, type, bundle);
    return this.loaded.get(entry?.id ?? getAssetId(path, type ?? "frame")) as AssetKinds[T] | undefined;
  }

  /** IDs of all loaded assets, such as "images/kit/panel@frame". */
  get loadedIds(): readonly string[] {
    return [...this.loaded.keys()];
  }

  /** Whether any requested asset is still loading. */
  get isLoading() {
    return this.loadsById.size > 0;
  }

  getId(asset: Asset) {
    return this.idsByAsset.get(asset);
  }

  /** Whether the asset is still in memory, which ends when its last use is released. */
  isLoaded(asset: Asset) {
    return this.loaded.get(this.idsByAsset.get(asset) ?? "") === asset;
  }

  /** Increases an asset's use count. */
  retain(asset: Asset, count = 1) {
    const id = this.idsByAsset.get(asset);
    if (id) this.useCounts.set(id, (this.useCounts.get(id) ?? 0) + count);
  }

  /** Decreases an asset's use count. At 0, the asset is dropped. */
  release(asset: Asset, count = 1) {
    const id = this.idsByAsset.get(asset);
    if (!id || !this.useCounts.has(id)) return;
    const left = (this.useCounts.get(id) ?? 0) - count;
    if (left > 0) {
      this.useCounts.set(id, left);
      return;
    }
    this.useCounts.delete(id);
    this.loaded.delete(id);
  }

  /**
   * Returns the SVG source of an image or a figure. For a missing one, returns that of its placeholder;
   * undefined for the default placeholder.
   */
  async loadSvg(path: string): Promise<string | undefined> {
    if (isAddress(path)) return this.remote.loadSvg(path);
    const entry = this.catalog.find(path, "frame") ?? this.catalog.find(path, "skeleton");
    if (entry?.file) return this.packs.readText(entry.file, getBaseName(path));
    if (!this.reportedPaths.has(path)) console.warn(`no image at "${path}", showing a placeholder`);
    this.reportedPaths.add(path);
    return this.findPlaceholder?.(path);
  }

  private findEntry(path: string, type?: AssetType, bundle?: string): Entry | undefined {
    const entry = this.getBundle(bundle).find(path, type);
    return entry && (this.catalog.findById(this.overrides.get(entry.id) ?? "") ?? entry);
  }

  private getEntry(path: string, type?: AssetType, bundle?: string): Entry {
    const entry = this.findEntry(path, type, bundle);
    if (entry) return entry;
    if (!path || (type !== "frame" && type !== "skeleton"))
      throw new Error(`no ${type ?? "asset"} at "${path}"${bundle ? ` in "${bundle}"` : ""}`);
    return { id: getAssetId(path, type), path, type };
  }

  private loadEntry(entry: Entry): Promise<Asset> {
    const { id } = entry;
    const ready = this.loaded.get(id);
    if (ready) return Promise.resolve(ready);
    let load = this.loadsById.get(id);
    if (!load) {
      load = this.createAsset(entry)
        .then((asset) => {
          this.loaded.set(id, asset);
          this.idsByAsset.set(asset, id);
          return asset;
        })
        .finally(() => this.loadsById.delete(id));
      this.loadsById.set(id, load);
    }
    return load;
  }

  private async createAsset({ path, type, file, module }: Entry): Promise<Asset> {
    if (module) return this.loadPrefab(path, module);
    if (type === "font") return new FontAsset(path, FONT_FAMILY);
    if (type === "skeleton") return parseFigure((await this.loadSvg(path)) ?? PLAIN_GLOOP_SVG, path);
    if (file && type === "audio") return new AudioClip(path, file, this.files);
    if (file && type === "json")
      return new JsonAsset(path, unpackTable(JSON.parse(await this.packs.readText(file, getBaseName(path)))));
    if (file) await this.packs.load(file);
    return getFrame(path);
  }

  /** Loads a prefab together with its images, so that its screen doesn't appear piece by piece. */
  private async loadPrefab(path: string, module: () => Promise<unknown>) {
    const script = await retryUntilLoaded(() =>
      module().catch((error) => {
        if (!isNetworkError(error)) throw error;
      }),
    );
    const prefab = createPrefab(path, script);
    const packs = new Set([...findStrings(prefab.data)].map((text) => this.findEntry(text, "frame")?.file));
    packs.delete(undefined);
    await Promise.allSettled([...packs].map((file) => this.packs.load(file as string)));
    return prefab;
  }

  private findFrame(path: string): SpriteFrame | undefined {
    const entry = this.findEntry(path, "frame");
    if (!entry?.size) return undefined;
    let frame = this.framesById.get(entry.id);
    if (!frame) {
      frame = createFrame(entry.path, entry.size);
      this.framesById.set(entry.id, frame);
    }
    return frame;
  }
}

function getBaseName(path: string) {
  return path.slice(path.lastIndexOf("/") + 1);
}

export const assets = new Assets();
