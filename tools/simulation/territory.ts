import type { MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import { ErrandState, PLOT_IDS, SeedType, SPECIAL_PLOT_ID } from "#scripts/game_data/rules/farm_rules";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { farmOf } from "#server/game/farm/farm_land";
import { personOf, playerDirectory } from "#server/game/inhabitants/player_directory";
import { loaded, tables } from "#server/game/tables";
import { hasRoom, liegeOf } from "#server/game/territory/territory_bonds";
import { grillOf, grillState } from "#server/game/territory/territory_grills";
import type { AutoPlayer } from "./auto_player";

const BARBECUES = [3, 2, 1];
/** Number of neighbors that the game's list shows. */
const NEIGHBOR_COUNT = 30;
/** Raids per visit. Each costs energy, won or lost. */
const RAIDS_PER_VISIT = 3;

export function playMine(me: AutoPlayer) {
  const { MineManager, ResearchManager } = me.record;
  me.succeeds("MineOpen");
  while (dig(me));
  for (const { Bright, BoxId, X, Y } of MineManager.Items.values())
    if (Bright && BoxId) me.succeeds("MineGetItem", { Deep: Y, X });
  me.succeeds("ResearchCenterOpen");
  for (const { ID: NodeId } of loaded.ResearchConfigData ?? []) {
    if (ResearchManager.CurResearchNodeId) return;
    const Stage = (ResearchManager.UnlockedNodes.get(NodeId)?.Stage ?? 0) + 1;
    me.succeeds("ResearchNodeEnhance", { NodeId, Stage });
  }
}

/** Type of the tools in the mine, which are worth a detour. */
const TOOL = 2;
/** Type of the chests in the mine, which are worth a detour. */
const CHEST = 4;

/** Digs straight down, but leaves no tool or chest behind. Dynamite and drills need an empty space. */
function dig(me: AutoPlayer) {
  const isWanted = ({ OreType }: MineItem) =>
    [TOOL, CHEST].includes(tables.MineOreData.getField(OreType, "showType") ?? 0);
  const lit = me.record.MineManager.Items.values()
    .filter(({ Bright }) => Bright)
    .sort((a, b) => b.Y - a.Y || a.HP - b.HP || b.OreType - a.OreType);
  const blocks = lit.filter(({ SlotType: slot }) => slot !== SlotType.Blank);
  const solid = blocks.find(isWanted) ?? blocks[0];
  const openRoom = lit.find(({ SlotType: slot }) => slot === SlotType.Blank);
  return (
    [
      [MineTool.Dynamite, openRoom],
      [MineTool.Drill, openRoom],
      [MineTool.GoldenPickaxe, solid],
      [MineTool.Pickaxe, solid],
    ] as const
  ).some(
    ([tool, cell]) =>
      cell && me.itemCount(tool) > 0 && me.succeeds("MineDig", { Deep: cell.Y, X: cell.X, ItemType: tool }),
  );
}

export function playFarm(me: AutoPlayer) {
  const { player } = me;
  const TarPlayerId = player.id;
  if (!me.succeeds("DomainQueryMain")) return;
  const { Crops, HelpCrop } = farmOf(player.players, personOf(player));
  if (HelpCrop.HelpState === ErrandState.Done) me.succeeds("DomainFarmCropHelpEventTake");
  for (const { CropUid, PlotId } of Crops.values()) {
    if (PlotId === SPECIAL_PLOT_ID) {
      for (const Stage of [2, 3, 4]) me.succeeds("DomainFarmCropGetStageReward", { CropUid, Stage });
      me.succeeds("DomainFarmCropHarvest", { CropUid });
      continue;
    }
    me.succeeds("DomainFarmCropDealEvent", { CropUid, TarPlayerId });
    me.succeeds("DomainFarmCropTake", { CropUid, TarPlayerId });
  }
  // Plant the most expensive seeds first. They are last in the table.
  for (const { ID: CropSeedId, type } of [...(loaded.FarmSeedConfigData ?? [])].reverse())
    for (const PlotId of type === SeedType.Common ? PLOT_IDS : [SPECIAL_PLOT_ID])
      if (me.itemCount(CropSeedId) > 0) me.succeeds("DomainFarmCropPlant", { CropSeedId, PlotId });
  for (const { ID: ItemId } of loaded.FarmCropConfigData ?? [])
    if (me.itemCount(ItemId) > 0)
      me.succeeds("DomainFarmCropExchange", { ItemId, ItemCount: me.itemCount(ItemId) });
}

/** Claims the rewards of barbecues, occupies a free grill of each size, and takes vassals. */
export function playTerritory(me: AutoPlayer) {
  const { players, id } = me.player;
  const neighbors = playerDirectory(players).around(personOf(me.player).power, NEIGHBOR_COUNT, id);
  for (const Type of BARBECUES) {
    me.succeeds("DomainBBQClaim", { Type });
    me.succeeds("DomainDelRobBBQ", { Type });
    const vacant = neighbors.find((owner) => {
      const grill = grillOf(players, owner);
      return grill.type === Type && grillState(players, owner, grill) === BBQ_state.unoccupied;
    });
    if (vacant) me.succeeds("DomainBBQOccupy", { PlayerUid: vacant.id, Occupant: 0 });
  }
  me.succeeds("DomainCoinCollect");
  if (hasRoom(players, id))
    for (const { id: PlayerUid } of neighbors
      .filter((one) => !liegeOf(players, one.id))
      .slice(0, RAIDS_PER_VISIT))
      me.succeeds("DomainConquer", { PlayerUid });
}
