import { SlotType } from "#scripts/entity/server_constants";
import { MineTool, ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { COIN_ID, GEM_ID } from "#scripts/global/definitions/currencies";
import { FUNCID } from "#scripts/global/definitions/game_enums";

/** How a mined reward is shown. */
enum OreShowType {
  /** A pile that flies off as a burst of icons. */
  Pile = 1,
  /** Items that fly to their counter. */
  Num = 2,
  /** Only shown as a text above the block. */
  Crystal = 3,
  /** A chest, whose contents are shown in a window. */
  Box = 4,
}

const ItemId = {
  Tiegao: MineTool.Pickaxe,
  HuangjinTeigao: MineTool.GoldenPickaxe,
  Zuantou: MineTool.Drill,
  Zhayao: MineTool.Dynamite,
  Lingshi: ORE_ID,
  Coin: COIN_ID,
  Diamond: GEM_ID,
} as const;

/** Ad placements that give more of a tool, by item. */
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
  /** Folder with the images of the mine. */
  MineItemPath: "images/hall/mine/",
};
