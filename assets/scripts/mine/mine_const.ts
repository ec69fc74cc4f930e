import { SlotType } from "#scripts/entity/wire_rules";
import { MineTool, ORE } from "#scripts/game_data/rules/mine_rules";
import { Const } from "#scripts/global/facts/const2";
import { FUNCID } from "#scripts/global/facts/game_enums";

/** How a find is shown. */
enum OreShowType {
  /** A heap that flies in a burst. */
  Pile = 1,
  /** Counted things that fly to their counter. */
  Num = 2,
  Crystal = 3,
  /** A chest: what was in it has a window of its own. */
  Box = 4,
}

const ItemId = {
  Tiegao: MineTool.Pickaxe,
  HuangjinTeigao: MineTool.GoldenPickaxe,
  Zuantou: MineTool.Drill,
  Zhayao: MineTool.Dynamite,
  Lingshi: ORE,
  Coin: Const.ITEMS.item_11011002,
  Diamond: Const.ITEMS.item_11011001,
} as const;

/** The placements whose ads bring more of a tool. */
const ItemId2FuncId: Readonly<Record<number, number | undefined>> = {
  [ItemId.Tiegao]: FUNCID.MINE_MATTOCK,
  [ItemId.Zuantou]: FUNCID.MINE_ELECTRODRILL,
  [ItemId.Zhayao]: FUNCID.MINE_BOMB,
};

export const MineConst = {
  ItemId,
  ItemId2FuncId,
  SlotType,
  OreShowType,
  /** Where the pictures of the mine lie. */
  MineItemPath: "images/hall/mine/",
};
