import { ItemType } from "#scripts/global/items/item_type";
import { type Keyed, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

export { ItemType };

export enum EquipType {
  weapon = 1,
  armor = 2,
}

type ItemRow = TableRow<"ItemConfigData">;

/** All items of the game, and lists of those that players collect. */
export class ItemConfigData {
  readonly _cfgs: Keyed<ItemRow>;
  readonly equip: Record<keyof typeof EquipType, number[]> = { weapon: [], armor: [] };
  readonly skill: number[] = [];
  readonly partner: number[] = [];

  constructor(rows: readonly ItemRow[] = []) {
    this._cfgs = keyRows(rows, "ID");
    for (const row of rows) this.findList(row)?.push(row.ID);
  }

  getItemInfo(id: number | string): ItemRow | undefined {
    return this._cfgs[id];
  }

  getItemType(id: number | string): number | null {
    return this._cfgs[id]?.itemType ?? null;
  }

  getItemQuality(id: number | string): number {
    return this._cfgs[id]?.quality ?? 0;
  }

  getAllWeapon(): readonly number[] {
    return this.equip.weapon;
  }

  getAllArmor(): readonly number[] {
    return this.equip.armor;
  }

  getAllSill(): readonly number[] {
    return this.skill;
  }

  getAllPartner(): readonly number[] {
    return this.partner;
  }

  private findList({ itemType, itemDetailType }: ItemRow): number[] | undefined {
    if (itemType === ItemType.skill) return this.skill;
    if (itemType === ItemType.partner) return this.partner;
    if (itemType !== ItemType.equip) return undefined;
    if (itemDetailType === EquipType.weapon) return this.equip.weapon;
    if (itemDetailType === EquipType.armor) return this.equip.armor;
    return undefined;
  }
}
