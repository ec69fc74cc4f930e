import type { MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import { ErrandState, PLOT_IDS, SeedType, SPECIAL_PLOT_ID } from "#scripts/game_data/rules/farm_rules";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { loadFarm } from "#server/game/farm/farm_land";
import { getPlayerDirectory, toPerson } from "#server/game/inhabitants/player_directory";
import { loadedTables, tables } from "#server/game/tables";
import { canTakeVassal, getLiegeId } from "#server/game/territory/territory_bonds";
import { getGrill, getGrillState } from "#server/game/territory/territory_grills";
import { repeatWhile } from "#server/repeat_while";
import type { AutoPlayer } from "./auto_player";

const BARBECUE_TYPES = [3, 2, 1];
/** Number of neighbors that the game's list shows. */
const NEIGHBOR_COUNT = 30;
/** Number of fights for vassals per visit. Each costs energy, won or lost. */
const RAIDS_PER_VISIT = 3;

export function playMine(me: AutoPlayer) {
  const { MineManager, ResearchManager } = me.record;
  me.tryRequest("MineOpen");
  repeatWhile(() => dig(me));
  for (const { Bright, BoxId, X, Y } of MineManager.Items.values())
    if (Bright && BoxId) me.tryRequest("MineGetItem", { Deep: Y, X });
  me.tryRequest("ResearchCenterOpen");
  for (const { ID: NodeId } of loadedTables.ResearchConfigData ?? []) {
    if (ResearchManager.CurResearchNodeId) return;
    const Stage = (ResearchManager.UnlockedNodes.get(NodeId)?.Stage ?? 0) + 1;
    me.tryRequest("ResearchNodeEnhance", { NodeId, Stage });
  }
}

/** Type of the tools in the mine, which are worth a detour. */
const TOOL_TYPE = 2;
/** Type of the chests in the mine, which are worth a detour. */
const CHEST_TYPE = 4;

/** Digs straight down, but leaves no tool or chest behind. Dynamite and drills need an empty space. */
function dig(me: AutoPlayer) {
  const isWanted = ({ OreType }: MineItem) =>
    [TOOL_TYPE, CHEST_TYPE].includes(tables.MineOreData.getField(OreType, "showType") ?? 0);
  const visibleCells = me.record.MineManager.Items.values()
    .filter(({ Bright }) => Bright)
    .sort((a, b) => b.Y - a.Y || a.HP - b.HP || b.OreType - a.OreType);
  const blocks = visibleCells.filter(({ SlotType: slot }) => slot !== SlotType.Blank);
  const nextBlock = blocks.find(isWanted) ?? blocks[0];
  const emptyCell = visibleCells.find(({ SlotType: slot }) => slot === SlotType.Blank);
  return (
    [
      [MineTool.Dynamite, emptyCell],
      [MineTool.Drill, emptyCell],
      [MineTool.GoldenPickaxe, nextBlock],
      [MineTool.Pickaxe, nextBlock],
    ] as const
  ).some(
    ([tool, cell]) =>
      cell &&
      me.getItemCount(tool) > 0 &&
      me.tryRequest("MineDig", { Deep: cell.Y, X: cell.X, ItemType: tool }),
  );
}

export function playFarm(me: AutoPlayer) {
  const { player } = me;
  const TarPlayerId = player.id;
  if (!me.tryRequest("DomainQueryMain")) return;
  const { Crops, HelpCrop } = loadFarm(player.players, toPerson(player));
  if (HelpCrop.HelpState === ErrandState.Done) me.tryRequest("DomainFarmCropHelpEventTake");
  for (const { CropUid, PlotId } of Crops.values()) {
    if (PlotId === SPECIAL_PLOT_ID) {
      for (const Stage of [2, 3, 4]) me.tryRequest("DomainFarmCropGetStageReward", { CropUid, Stage });
      me.tryRequest("DomainFarmCropHarvest", { CropUid });
      continue;
    }
    me.tryRequest("DomainFarmCropDealEvent", { CropUid, TarPlayerId });
    me.tryRequest("DomainFarmCropTake", { CropUid, TarPlayerId });
  }
  // Plant the most expensive seeds first. They are last in the table.
  for (const { ID: CropSeedId, type } of [...(loadedTables.FarmSeedConfigData ?? [])].reverse())
    for (const PlotId of type === SeedType.Common ? PLOT_IDS : [SPECIAL_PLOT_ID])
      if (me.getItemCount(CropSeedId) > 0) me.tryRequest("DomainFarmCropPlant", { CropSeedId, PlotId });
  for (const { ID: ItemId } of loadedTables.FarmCropConfigData ?? [])
    if (me.getItemCount(ItemId) > 0)
      me.tryRequest("DomainFarmCropExchange", { ItemId, ItemCount: me.getItemCount(ItemId) });
}

/** Claims the rewards of barbecues, occupies a free grill of each size, and takes vassals. */
export function playTerritory(me: AutoPlayer) {
  const { players, id } = me.player;
  const neighbors = getPlayerDirectory(players).selectInhabitantsNear(
    toPerson(me.player).power,
    NEIGHBOR_COUNT,
    id,
  );
  for (const Type of BARBECUE_TYPES) {
    me.tryRequest("DomainBBQClaim", { Type });
    me.tryRequest("DomainDelRobBBQ", { Type });
    const vacant = neighbors.find((owner) => {
      const grill = getGrill(players, owner);
      return grill.type === Type && getGrillState(players, owner, grill) === BBQ_state.unoccupied;
    });
    if (vacant) me.tryRequest("DomainBBQOccupy", { PlayerUid: vacant.id, Occupant: 0 });
  }
  me.tryRequest("DomainCoinCollect");
  if (canTakeVassal(players, id))
    for (const { id: PlayerUid } of neighbors
      .filter((neighbor) => !getLiegeId(players, neighbor.id))
      .slice(0, RAIDS_PER_VISIT))
      me.tryRequest("DomainConquer", { PlayerUid });
}
