import { core } from "#scripts/client_core/modules/core_module";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import type { Crop } from "./farm_events";
import { GameDataFarm } from "./gamedata_farm";

/**
 * Returns the spins left today at an animal's wheel, and the daily maximum. Sharing the farm outside the game
 * raises both, sharing it in the chat doesn't.
 */
export function getSpinsLeft({ CropId, PlayerWateringRecords }: Crop, owner: number) {
  const isShared = ButtonEventInterface.getBtnAdStatus(FUNCID.TERRITORY_FARM).cnt !== 0;
  const relation = GameDataFarm.farmTypeCheck(owner);
  const maxCount = ConfigLoad.FarmSpclCropConfigData.getTurningTimes(CropId, relation, isShared) ?? 0;
  const { waterCntPreDay } = GameDataFarm.getWaterRecords(PlayerWateringRecords, core.UserInfo.playerId ?? 0);
  return { left: Math.max(0, maxCount - waterCntPreDay), maxSpins: maxCount };
}
