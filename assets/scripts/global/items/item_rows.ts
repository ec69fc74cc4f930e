import { gameTables } from "#scripts/client_core/modules/game_tables";
import { Const } from "#scripts/global/facts/const2";
import { ItemType } from "./item_type";

/** The row of an item. */
export const itemRow = (id: number) => gameTables()?.ItemConfigData?.getItemInfo(id);

/** The row of a box. The player chooses one of the rewards where its type is "optional". */
export const boxRow = (id: number) => gameTables()?.BoxConfigData?.getOne(id);
export type BoxRow = NonNullable<ReturnType<typeof boxRow>>;

/** The tile behind an item. */
export const tilePath = (quality?: number) => `${Const.ItemsPath}quality_${quality || 1}`;

/** The letters of a gloop's grade; nothing for an item that is no gloop. */
export function gradePath(itemId: number) {
  if (itemRow(itemId)?.itemType !== ItemType.Hero) return undefined;
  const grade = gameTables()?.GloopHandBookData?.getDataByItemId(itemId)?.quality;
  return grade && `${Const.ItemsPath}quality_${grade}`;
}

const gearBadges: Partial<Record<number, string>> = { 1: "weapon", 2: "armor" };

/** The sign of the goods that players wear or train; nothing for other items. */
export function kindBadge(itemId: number) {
  const { itemType, itemDetailType = 0 } = itemRow(itemId) ?? {};
  const badges: Partial<Record<number, string>> = {
    [ItemType.equip]: gearBadges[itemDetailType],
    [ItemType.partner]: "pet",
    [ItemType.skill]: "skill",
  };
  const badge = badges[itemType ?? 0];
  return badge && `${Const.ItemsPath}item_type_${badge}`;
}
