import { type Figure, readFigure } from "../figures/figure";
import { setPictureSource } from "../picture_source";
import { plainGloop } from "../placeholders";
import { Prefab } from "../prefab";
import { screenReveal } from "../screen_reveal";
import { frameOf, prepaintQueue, type SpriteFrame, setFrameFinder } from "../sprite_frame";
import { Bundle } from "./bundle";
import { Catalog, type Modules } from "./catalog";
import { type Files, isLost, Packs, retryUntilLoaded } from "./files";
import { type AssetKinds, AudioClip, FontAsset, JsonAsset } from "./kinds";
import { prefabOf, textsIn } from "./prefab_module";
import { isAddress, Remote } from "./remote";
import { type AssetType, type Entry, frameFrom, idOf, type ResourceIndex } from "./resource_index";
import { unpackTable } from "./table";

export type Asset = AssetKinds[AssetType];

/** Font family of all texts. It covers the characters of every language. */
const FONT_FAMILY = "Fredoka";

/** Loads assets by path, always asynchronously. An asset stays in memory until its last use is released. */
export class Assets {
  /** Returns a placeholder for a missing image, or undefined to use the default one, a question mark. */
  placeholder: ((path: string) => Promise<string | undefined>) | undefined = undefined;
  readonly remote = new Remote();
  private readonly catalog = new Catalog();
  private readonly bundles = new Map([["resources", new Bundle("resources", "", this.catalog)]]);
  private readonly overrides = new Map<string, string>();
  private readonly loaded = new Map<string, Asset>();
  private readonly loading = new Map<string, Promise<Asset>>();
  private readonly frames = new Map<string, SpriteFrame>();
  private readonly ids = new WeakMap<Asset, string>();
  private readonly missed = new Set<string>();
  private readonly uses = new Map<string, number>();
  private files!: Files;
  private packs!: Packs;

  /** Registers the resource index, which the build creates. */
  open(index: ResourceIndex, files: Files) {
    this.files = files;
    this.packs = new Packs(files);
    this.catalog.addIndex(index);
    setFrameFinder((path) => this.frameAt(path));
    setPictureSource({
      svg: (path) => this.drawing(path),
      figure: (path) => this.load(path, "skeleton"),
      loadedFigure: (path) => this.get(path, "skeleton"),
    });
  }

  addModules(type: "prefab" | "scene", folder: string, modules: Modules) {
    this.catalog.addModules(type, folder, modules);
  }

  /** Registers a resource folder as a bundle. The folder may be empty. */
  addBundle(name: string) {
    this.bundles.set(name, new Bundle(name, `${name}/`, this.catalog));
  }

  bundle(name = "") {
    const bundle = this.bundles.get(name || "resources");
    if (!bundle) throw new Error(`no bundle "${name}"`);
    return bundle;
  }

  async loadBundle(name: string): Promise<Bundle> {
    return this.bundle(name);
  }

  /** Returns the bundle that contains an asset. Other bundles take precedence over "resources". */
  bundleOf(id: string): Bundle | undefined {
    return [...this.bundles.values()].findLast((bundle) => bundle.info(id));
  }

  /** Makes every later load of `id` return `replacement` instead. */
  override(id: string, replacement: string) {
    this.overrides.set(id, replacement);
    // Set the finder again, because that clears the frames which it has already found.
    setFrameFinder((path) => this.frameAt(path));
  }

  async load<T extends AssetType>(path: string, type?: T, bundle?: string): Promise<AssetKinds[T]> {
    return (await this.loadEntry(this.entry(path, type, bundle))) as AssetKinds[T];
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
    const one = async (path: string) => {
      const asset = await this.load(path, type, bundle);
      progress?.(++done, paths.length, path);
      return asset;
    };
    return Promise.all(paths.map(one));
  }

  /** Downloads what a later load will need, without creating the asset. */
  async preload(path: string, type?: AssetType): Promise<void> {
    const { file, module, type: kind } = this.entry(path, type);
    if (module) await module();
    else if (kind === "audio" && file) await this.files.bytes(file);
    else if (file) await this.packs.open(file);
  }

  /**
   * Loads a prefab before it is needed. On a slow connection, its images and figures are first downloaded in
   * the background.
   */
  async loadAhead(path: string): Promise<Prefab> {
    const { module } = this.entry(path, "prefab");
    if (module) await this.prepare(prefabOf(path, await module()));
    return this.load(path, "prefab");
  }

  /**
   * Prefetches the image and figure files that `paintAhead` will need. Only has an effect on a slow
   * connection.
   */
  async prepare(source: Prefab | readonly string[]) {
    const entries = [...textsIn(source)].map(
      (path) => this.catalog.find(path, "frame") ?? this.catalog.find(path, "skeleton"),
    );
    const files = new Set(entries.flatMap((entry) => entry?.file ?? []));
    await Promise.all([...files].map((file) => this.packs.prepare(file)));
  }

  /** Paints images and figures before they are shown: all those of a prefab, or those at the given paths. */
  paintAhead(source: Prefab | readonly string[]) {
    if (!screenReveal.isEnabled) return;
    const paths = [...new Set(textsIn(source))];
    // Put images requested by path first, because they are shown sooner than those of a prefab.
    const add = (...shown: (SpriteFrame | Figure)[]) =>
      source instanceof Prefab ? prepaintQueue.push(...shown) : prepaintQueue.unshift(...shown);
    add(...paths.filter((path) => this.catalog.find(path, "frame")).map(frameOf));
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
    const entry = this.lookUp(path, type, bundle);
    return this.loaded.get(entry?.id ?? idOf(path, type ?? "frame")) as AssetKinds[T] | undefined;
  }

  get count() {
    return this.loaded.size;
  }

  /** Whether any requested asset is still loading. */
  get isLoading() {
    return this.loading.size > 0;
  }

  idOf(asset: Asset) {
    return this.ids.get(asset);
  }

  /** Whether the asset is still in memory, which ends when its last use is released. */
  isLoaded(asset: Asset) {
    return this.loaded.get(this.ids.get(asset) ?? "") === asset;
  }

  /** Increases an asset's use count. */
  retain(asset: Asset, count = 1) {
    const id = this.ids.get(asset);
    if (id) this.uses.set(id, (this.uses.get(id) ?? 0) + count);
  }

  /** Decreases an asset's use count. At 0, the asset is dropped. */
  release(asset: Asset, count = 1) {
    const id = this.ids.get(asset);
    if (!id || !this.uses.has(id)) return;
    const left = (this.uses.get(id) ?? 0) - count;
    if (left > 0) {
      this.uses.set(id, left);
      return;
    }
    this.uses.delete(id);
    this.loaded.delete(id);
  }

  /** Returns the SVG source of an image or a figure. */
  async drawing(path: string): Promise<string | undefined> {
    if (isAddress(path)) return this.remote.drawing(path);
    const entry = this.catalog.find(path, "frame") ?? this.catalog.find(path, "skeleton");
    if (entry?.file) return this.packs.text(entry.file, nameIn(path));
    if (!this.missed.has(path)) console.warn(`no image at "${path}", showing a placeholder`);
    this.missed.add(path);
    return this.placeholder?.(path);
  }

  private lookUp(path: string, type?: AssetType, bundle?: string): Entry | undefined {
    const entry = this.bundle(bundle).find(path, type);
    return entry && (this.catalog.byId(this.overrides.get(entry.id) ?? "") ?? entry);
  }

  private entry(path: string, type?: AssetType, bundle?: string): Entry {
    const entry = this.lookUp(path, type, bundle);
    if (entry) return entry;
    if (!path || (type !== "frame" && type !== "skeleton"))
      throw new Error(`no ${type ?? "asset"} at "${path}"${bundle ? ` in "${bundle}"` : ""}`);
    return { id: idOf(path, type), path, type };
  }

  private loadEntry(entry: Entry): Promise<Asset> {
    const { id } = entry;
    const ready = this.loaded.get(id);
    if (ready) return Promise.resolve(ready);
    let load = this.loading.get(id);
    if (!load) {
      load = this.make(entry)
        .then((asset) => {
          this.loaded.set(id, asset);
          this.ids.set(asset, id);
          return asset;
        })
        .finally(() => this.loading.delete(id));
      this.loading.set(id, load);
    }
    return load;
  }

  private async make({ path, type, file, module }: Entry): Promise<Asset> {
    if (module) return this.makePrefab(path, module);
    if (type === "font") return new FontAsset(path, FONT_FAMILY);
    if (type === "skeleton") return readFigure((await this.drawing(path)) ?? plainGloop, path);
    if (file && type === "audio") return new AudioClip(path, file, this.files);
    if (file && type === "json")
      return new JsonAsset(path, unpackTable(JSON.parse(await this.packs.text(file, nameIn(path)))));
    if (file) await this.packs.open(file);
    return frameOf(path);
  }

  /** Loads a prefab together with its images, so that its screen doesn't appear piece by piece. */
  private async makePrefab(path: string, module: () => Promise<unknown>) {
    const script = await retryUntilLoaded(() =>
      module().catch((error) => {
        if (!isLost(error)) throw error;
      }),
    );
    const prefab = prefabOf(path, script);
    const packs = new Set([...textsIn(prefab.data)].map((text) => this.lookUp(text, "frame")?.file));
    packs.delete(undefined);
    await Promise.allSettled([...packs].map((file) => this.packs.open(file as string)));
    return prefab;
  }

  private frameAt(path: string): SpriteFrame | undefined {
    const entry = this.lookUp(path, "frame");
    if (!entry?.size) return undefined;
    let frame = this.frames.get(entry.id);
    if (!frame) {
      frame = frameFrom(entry.path, entry.size);
      this.frames.set(entry.id, frame);
    }
    return frame;
  }
}

function nameIn(path: string) {
  return path.slice(path.lastIndexOf("/") + 1);
}

export const assets = new Assets();
