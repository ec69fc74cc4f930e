import { type AssetType, type Entry, getAssetId, type ResourceIndex } from "./resource_index";

/** Types in the order in which a path without a type is looked up. */
const lookupOrder: AssetType[] = ["prefab", "frame", "skeleton", "json", "audio", "font", "scene"];

/** Modules by file name, as `import.meta.glob` returns them. */
export type Modules = Record<string, () => Promise<unknown>>;

/** Everything that can be loaded, by path and type. */
export class Catalog {
  private readonly entries = new Map<string, Entry>();

  addIndex({ packs, sounds, fonts }: ResourceIndex) {
    for (const { file, folder, type, names } of packs)
      for (const [name, size] of Object.entries(names))
        this.add({ path: `${folder}/${name}`, type, file, size: size || undefined });
    for (const [path, file] of Object.entries(sounds)) this.add({ path, type: "audio", file });
    for (const path of fonts) this.add({ path, type: "font" });
  }

  /**
   * Adds prefabs or scenes, which are modules. Their path is the file name without `folder` and the
   * extension.
   */
  addModules(type: "prefab" | "scene", folder: string, modules: Modules) {
    for (const [file, module] of Object.entries(modules))
      this.add({ path: file.slice(folder.length).replace(/\.ts$/, ""), type, module });
  }

  find(path: string, type?: AssetType): Entry | undefined {
    if (type) return this.entries.get(getAssetId(path, type));
    for (const each of lookupOrder) {
      const entry = this.entries.get(getAssetId(path, each));
      if (entry) return entry;
    }
    return undefined;
  }

  findById(id: string) {
    return this.entries.get(id);
  }

  getEntries(): Iterable<Entry> {
    return this.entries.values();
  }

  private add(entry: Omit<Entry, "id">) {
    const id = getAssetId(entry.path, entry.type);
    this.entries.set(id, { id, ...entry });
  }
}
