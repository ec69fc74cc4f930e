import { gameTables } from "#scripts/client_core/modules/game_tables";
import { Const } from "#scripts/global/facts/const2";

declare module "#scripts/client_core/modules/game_tables" {
  interface GameTables {
    BoxRewardConfigData: { getOne(id: number): { itemId: number; fix: number } | undefined };
    GloopHandBookData: { getDataByItemId(itemId: number): { quality: string } | null | undefined };
  }
}

/** Kinds of items that are shown in ways of their own, as the table of items numbers them. */
export enum ItemKind {
  Equip = 3,
  Pet = 4,
  SkillBook = 5,
  Gloop = 6,
  Wing = 15,
  Fashion = 18,
  Mount = 19,
  SeniorWing = 23,
}

/** What the table of items tells whoever shows one. */
export interface ItemRow {
  name: string;
  desc: string;
  itemType: number;
  itemDetailType: number;
  /** What the item counts as; empty for most. */
  itemTypeDesc: string;
  quality: number;
}

export interface BoxRow {
  displayName: string;
  des: string;
  /** "optional": the player chooses one of the rewards. */
  type: string;
  /** The quality of a box. */
  star: number;
  /** Ids of box rewards. */
  rewards: number[];
}

export const itemRow = (id: number) => gameTables()?.ItemConfigData?.getItemInfo(id) as ItemRow | undefined;

export const boxRow = (id: number) => gameTables()?.BoxConfigData?.getOne(id) as BoxRow | undefined;

/** The tile behind an item. */
export const tilePath = (quality?: number) => `${Const.ItemsPath}quality_${quality || 1}`;

/** The letters of a gloop's grade; nothing for an item that is no gloop. */
export function gradePath(itemId: number) {
  if (itemRow(itemId)?.itemType !== ItemKind.Gloop) return undefined;
  const grade = gameTables()?.GloopHandBookData?.getDataByItemId(itemId)?.quality;
  return grade && `${Const.ItemsPath}quality_${grade}`;
}

const gearBadges: Partial<Record<number, string>> = { 1: "weapon", 2: "armor" };

/** The sign of the goods that players wear or train; nothing for other items. */
export function kindBadge(itemId: number) {
  const { itemType, itemDetailType = 0 } = itemRow(itemId) ?? {};
  const badges: Partial<Record<number, string>> = {
    [ItemKind.Equip]: gearBadges[itemDetailType],
    [ItemKind.Pet]: "pet",
    [ItemKind.SkillBook]: "skill",
  };
  const badge = badges[itemType ?? 0];
  return badge && `${Const.ItemsPath}item_type_${badge}`;
}
