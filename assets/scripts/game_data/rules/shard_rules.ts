import { ItemType } from "../tables/item_config_data";
import type { LoadedTables, TableRow } from "../tables/table_rows";

type Copies = Map<number, number>;

/** `Type` in `NewShardsRequiredConfigData`, by the type of items that are upgraded with copies. */
const ItemTypeShardsType: Partial<Record<number, number>> = {
  [ItemType.equip]: 1,
  [ItemType.skill]: 2,
  [ItemType.partner]: 3,
};

/** Calculates the number of copies that an item needs for its next level. */
export class ShardRules {
  private readonly uniformRows: readonly TableRow<"ShardsRequiredConfigData">[];
  private readonly rows: readonly TableRow<"NewShardsRequiredConfigData">[];
  /** By kind and quality, then by level. */
  private copies?: Map<string, Copies>;

  constructor(tables: LoadedTables = {}) {
    this.uniformRows = tables.ShardsRequiredConfigData ?? [];
    this.rows = tables.NewShardsRequiredConfigData ?? [];
  }

  /** Returns the number of copies by the older rule, which is the same for all items. */
  getUniformCount(level: number) {
    return this.uniformRows[level - 1]?.ShardsRequired;
  }

  /** Returns the number of copies for the next level. Undefined at the highest level. */
  getCopyCount({ itemType, quality }: TableRow<"ItemConfigData">, level: number) {
    return this.findLevels(itemType, quality)?.get(level);
  }

  getMaxLevel({ itemType, quality }: TableRow<"ItemConfigData">) {
    return (this.findLevels(itemType, quality)?.size ?? 0) + 1;
  }

  private findLevels(itemType: number, quality: number) {
    this.copies ??= this.groupCopies();
    return this.copies.get(`${ItemTypeShardsType[itemType]}:${quality}`);
  }

  private groupCopies() {
    const copies = new Map<string, Copies>();
    for (const { Type, Quality, lvl, ShardsRequired } of this.rows) {
      for (let quality = Quality[0]; quality <= Quality[1]; quality++) {
        const key = `${Type}:${quality}`;
        const levels = copies.get(key) ?? new Map();
        copies.set(key, levels.set(lvl, ShardsRequired));
      }
    }
    return copies;
  }
}
