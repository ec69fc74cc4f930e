import { ServerTime } from "#scripts/client_core/time/server_time";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { findStealObstacle } from "#scripts/game_data/rules/farm_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { TerritoryFight } from "../territory_const";
import type { Crop } from "./farm_events";
import { CropGrowState, GameDataFarm } from "./gamedata_farm";

/** `Type` for the line-up window when the opponent is a thief. */
const THIEF_TYPE = 4;

const getRipeFigure = ({ CropId }: Crop) =>
  GameDataFarm.getCropInfo(CropId)?.image.split(",")[CropGrowState.GrowFinsh - 1];

/** Texts that say why the player can't steal a crop. */
const refusalTexts = {
  underWay: "i18n_13519",
  unpaid: "i18n_13519",
  tired: "i18n_13521",
  bare: "i18n_13520",
};

/**
 * Lets the player choose the gloops that defend them during the theft, and then starts to steal a ripe crop.
 */
export function stealCrop(crop: Crop, TarPlayerId: number) {
  const stealRecord = GameDataFarm.selfFarmInfo?.StealCrop;
  const obstacle =
    stealRecord && findStealObstacle(ConfigLoad, stealRecord, crop, ServerTime.getServerTimeMS());
  // No tip, because the other thief is visible.
  if (!stealRecord || obstacle === "otherThief") return;
  if (obstacle) return GF.showTip(refusalTexts[obstacle]);
  openWindow("territory_lineup_window", {
    fight: { fightType: TerritoryFight.Farm, aimUid: TarPlayerId },
    selectedFightType: AppConst.FarmStealType,
    obj: { CropUid: crop.CropUid, TarPlayerId },
    protoId: ClientProtocols.DomainFarmCropTake,
    aimID: 0,
    aimFp: 0,
    cropSpinePath: getRipeFigure(crop),
  });
}

/**
 * Prepares a fight against the thief at another player's crop. `isWindowOpen` returns whether the crop's window
 * is still open once the thief's power has been loaded.
 */
export async function prepareThiefFight(crop: Crop, TarPlayerId: number, isWindowOpen: () => boolean) {
  const aimID = crop.BeStealCropInfo.StealPlayerId || 0;
  const { Code = 1, Data } =
    (await sendRequestOnce("GetFpInfo", { TargetUid: aimID, Scene: socialScene.territory })) ?? {};
  if (Code || !isWindowOpen()) return;
  openWindow("territory_lineup_window", {
    fight: { fightType: TerritoryFight.Farm, aimUid: TarPlayerId },
    selectedFightType: AppConst.FarmStealType,
    obj: { CropUid: crop.CropUid, TarPlayerId, RelationShipType: GameDataFarm.farmTypeCheck(TarPlayerId) },
    protoId: ClientProtocols.DomainFarmCropHelpSteal,
    aimID,
    aimFp: Number(Data ?? 0),
    Type: THIEF_TYPE,
    cropSpinePath: getRipeFigure(crop),
  });
}
