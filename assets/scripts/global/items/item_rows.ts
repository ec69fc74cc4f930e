import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { Const } from "#scripts/global/definitions/const2";
import { ItemType } from "./item_type";

export const getItemRow = (id: number) => getGameTables()?.ItemConfigData?.getItemInfo(id);

/** Returns the row of a box. If its type is "optional", the player chooses one of the rewards. */
export const getBoxRow = (id: number) => getGameTables()?.BoxConfigData?.getOne(id);
export type BoxRow = NonNullable<ReturnType<typeof getBoxRow>>;

/** Returns the path of the tile behind an item. */
export const getTilePath = (quality?: number) => `${Const.ItemsPath}quality_${quality || 1}`;

/** Returns the path of the image for a gloop's grade. Undefined for other items. */
export function getGradeImagePath(itemId: number) {
  if (getItemRow(itemId)?.itemType !== ItemType.Hero) return undefined;
  const grade = getGameTables()?.GloopHandBookData?.getDataByItemId(itemId)?.quality;
  return grade && `${Const.ItemsPath}quality_${grade}`;
}

/** Small icons that mark weapons and armor, by `itemDetailType`. */
const gearIcons: Partial<Record<number, string>> = { 1: "weapon", 2: "armor" };

/**
 * Returns the path of the small icon that marks weapons, armor, pets and skill books. Undefined for other
 * items.
 */
export function getKindIconPath(itemId: number) {
  const { itemType, itemDetailType = 0 } = getItemRow(itemId) ?? {};
  const iconNames: Partial<Record<number, string>> = {
    [ItemType.equip]: gearIcons[itemDetailType],
    [ItemType.partner]: "pet",
    [ItemType.skill]: "skill",
  };
  const iconName = iconNames[itemType ?? 0];
  return iconName && `${Const.ItemsPath}item_type_${iconName}`;
}
