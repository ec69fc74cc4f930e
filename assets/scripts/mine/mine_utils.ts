import type { Node } from "#engine/node";
import { bus } from "#scripts/client_core/modules/business";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import type { MineItem } from "#scripts/entity/mine_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getBlockKey } from "#scripts/game_data/rules/mine_rules";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { MineConst } from "./mine_const";

/** A block of the mine, or undefined where there is none. */
type Cell = MineItem | undefined;

/** Item ID and count, as in the mine's responses. */
export type ItemAmount = readonly [itemId: number, count: number];

const { SlotType, MineItemPath } = MineConst;

/** Helpers for the blocks of the mine and their contents. */
export const mine_utils = {
  generateMineItemKey: getBlockKey,

  isBright: (cell: Cell) => cell?.Bright === 1,
  isStoneType: (cell: Cell) => cell?.SlotType === SlotType.Stone,
  isBlankType: (cell: Cell) => cell?.SlotType === SlotType.Blank,
  hasReward: (cell: Cell) => Boolean(cell?.BoxId),
  isDigged: (cell: Cell) => cell?.OreType === 0,

  getMineItemByPosition: (x: number, y: number): Cell =>
    GameDataPlayer.getGamePlayer().MineManager.Items.get(getBlockKey(x, y)),

  getMineItemKey: (cell: Cell) => cell && getBlockKey(cell.X, cell.Y),

  getRoomIconPath: (icon: string) => MineItemPath + icon,

  isEquipment: (itemId: number) => GameDataManager.getItemType(itemId) === ItemType.equip,

  getNodeWorldPos: (node: Node) => node.worldPosition,

  getOreShowType: (cell: Cell) => cell && ConfigLoad.MineOreData.getField(cell.OreType, "showType"),

  /** Returns the sums of the counts, by item ID. */
  makeItemIdNumMap(amounts: readonly ItemAmount[] | Record<string, ItemAmount> | undefined) {
    if (!amounts) return undefined;
    const sums: Record<number, number> = {};
    for (const [itemId, count] of Object.values(amounts))
      if (itemId && count) sums[itemId] = (sums[itemId] ?? 0) + Number(count);
    return sums;
  },
};

bus.setModule("mine_utils", mine_utils);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    mine_utils: typeof mine_utils;
  }
}
