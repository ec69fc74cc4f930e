import type { Catalog } from "./catalog";
import type { AssetType, Entry } from "./resource_index";

/** An asset in a bundle. The path is relative to the bundle's folder. */
export interface AssetInfo {
  path: string;
  type: AssetType;
  id: string;
}

/** A named folder of the resources. The bundle "resources" contains all resources. */
export class Bundle {
  constructor(
    readonly name: string,
    /** "" or a folder with a trailing "/". */
    readonly folder: string,
    private readonly catalog: Catalog,
  ) {}

  find(path: string, type?: AssetType): Entry | undefined {
    return this.catalog.find(this.folder + path, type);
  }

  list(): AssetInfo[] {
    return Array.from(this.catalog.getEntries(), (entry) => this.toInfo(entry)).filter(
      (info) => info !== undefined,
    );
  }

  findInfo(id: string): AssetInfo | undefined {
    const entry = this.catalog.findById(id);
    return entry && this.toInfo(entry);
  }

  private toInfo({ path, type, id }: Entry): AssetInfo | undefined {
    return path.startsWith(this.folder) ? { path: path.slice(this.folder.length), type, id } : undefined;
  }
}
