import { type Asset, assets } from "#engine/assets/assets";

/** Reason for keeping an asset in memory. */
export enum PersistentType {
  /** The player's own line-up, kept from one fight to the next. */
  PLAYER = 1,
  /** Assets in use while a stage or a replay loads. */
  LOADING,
  OTHER_FIGHT,
  /** Backgrounds. */
  MAP,
  MAIN_FIGHT,
}

/** Holds of one kind on an asset. */
interface Reference {
  asset: Asset;
  count: number;
}

/** By asset ID. */
type Holds = Map<string, Reference>;

/** Counts the uses of an asset. */
interface References {
  retainAssetRef(asset: Asset, count?: number): void;
  releaseAssetRef(asset: Asset, count?: number): void;
}

/** Counts the holds on each asset, by kind and asset ID. */
export class AssetReferences {
  private readonly kinds = new Map<PersistentType, Holds>();

  constructor(private readonly references: References) {}

  keep(asset: Asset, kind: PersistentType) {
    const id = assets.idOf(asset);
    if (!id) return;
    const references: Holds = this.kinds.get(kind) ?? new Map();
    this.kinds.set(kind, references);
    references.set(id, { asset, count: (references.get(id)?.count ?? 0) + 1 });
    this.references.retainAssetRef(asset);
  }

  unkeep(asset: Asset, kind: PersistentType) {
    const references = this.kinds.get(kind);
    const id = assets.idOf(asset) ?? "";
    const reference = references?.get(id);
    if (!references || !reference) return;
    if (--reference.count === 0) references.delete(id);
    this.references.releaseAssetRef(reference.asset);
  }

  count(id: string) {
    let count = 0;
    for (const references of this.kinds.values()) count += references.get(id)?.count ?? 0;
    return count;
  }

  /**
   * Moves all holds of one kind to another, and drops those that the other kind had. Returns the IDs of
   * assets that have no holds left.
   */
  change(from: PersistentType, to: PersistentType) {
    if (from === to) return [];
    const before = this.kinds.get(to);
    this.kinds.set(to, this.kinds.get(from) ?? new Map());
    this.kinds.delete(from);
    return this.drop(before);
  }

  /** Drops all holds of a kind. Returns the IDs of assets that have no holds left. */
  remove(kind: PersistentType) {
    const before = this.kinds.get(kind);
    this.kinds.delete(kind);
    return this.drop(before);
  }

  private drop(references: Holds = new Map()) {
    for (const { asset, count } of references.values()) this.references.releaseAssetRef(asset, count);
    return [...references.keys()].filter((id) => this.count(id) === 0);
  }
}
