import { type Asset, assets } from "#engine/assets/assets";

/** Reason for keeping an asset in memory. */
export enum PersistentType {
  /**
   * Assets that are kept from one fight to the next: those of the player's own units, and those that all
   * fights use.
   */
  PLAYER = 1,
  /** Assets in use while a stage or a replay loads. */
  LOADING,
  OTHER_FIGHT,
  /** Backgrounds. */
  MAP,
  MAIN_FIGHT,
}

/** Keeps an asset in memory. `count` is the number of uses of one kind that need the asset. */
interface Hold {
  asset: Asset;
  count: number;
}

/** By asset ID. */
type Holds = Map<string, Hold>;

/** Counts the uses of an asset. */
interface UseCounter {
  retainAssetRef(asset: Asset, count?: number): void;
  releaseAssetRef(asset: Asset, count?: number): void;
}

/** Counts the holds on each asset, by kind and asset ID. */
export class AssetHolds {
  private readonly holdsByKind = new Map<PersistentType, Holds>();

  constructor(private readonly useCounter: UseCounter) {}

  keep(asset: Asset, kind: PersistentType) {
    const id = assets.getId(asset);
    if (!id) return;
    const holds: Holds = this.holdsByKind.get(kind) ?? new Map();
    this.holdsByKind.set(kind, holds);
    holds.set(id, { asset, count: (holds.get(id)?.count ?? 0) + 1 });
    this.useCounter.retainAssetRef(asset);
  }

  release(asset: Asset, kind: PersistentType) {
    const holds = this.holdsByKind.get(kind);
    const id = assets.getId(asset) ?? "";
    const hold = holds?.get(id);
    if (!holds || !hold) return;
    if (--hold.count === 0) holds.delete(id);
    this.useCounter.releaseAssetRef(hold.asset);
  }

  countHolds(id: string) {
    let count = 0;
    for (const holds of this.holdsByKind.values()) count += holds.get(id)?.count ?? 0;
    return count;
  }

  /**
   * Moves all holds of one kind to another, and drops those that the other kind had. Returns the IDs of
   * assets that have no holds left.
   */
  moveAll(from: PersistentType, to: PersistentType) {
    if (from === to) return [];
    const replaced = this.holdsByKind.get(to);
    this.holdsByKind.set(to, this.holdsByKind.get(from) ?? new Map());
    this.holdsByKind.delete(from);
    return this.drop(replaced);
  }

  /** Drops all holds of a kind. Returns the IDs of assets that have no holds left. */
  removeAll(kind: PersistentType) {
    const removed = this.holdsByKind.get(kind);
    this.holdsByKind.delete(kind);
    return this.drop(removed);
  }

  private drop(holds: Holds = new Map()) {
    for (const { asset, count } of holds.values()) this.useCounter.releaseAssetRef(asset, count);
    return [...holds.keys()].filter((id) => this.countHolds(id) === 0);
  }
}
