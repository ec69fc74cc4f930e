import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum } from "#scripts/game_data/rules/guild_war_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_player_data } from "../gvg_player_data";

export const getSpeedUpCost = () =>
  parseItems(`${GameDataGVG.getGvgParamValue(GVGParamEnum.MARCH_SPEED_UP_COST)}`)[0];

/** Seconds until the player can speed up their march again. */
export function getSpeedUpWaitSeconds() {
  const { lastSpeedupTime } = gvg_player_data.getSelfPlayer();
  return Math.max(0, lastSpeedupTime + gvg_player_data.SpeedUpCD - ServerTime.getServerTime());
}

/** Speeds up the player's march. Asks for confirmation, unless the player has turned that off for today. */
export function speedUpMarch() {
  const ownPlayer = gvg_player_data.getSelfPlayer();
  const { itemId, count } = getSpeedUpCost();
  if (getSpeedUpWaitSeconds() > 0) return;
  if (GameDataPlayer.getItemCount(itemId) < count)
    return GF.showTip(`i18n_12417(${ConfigLoad.ItemConfigData.getItemInfo(itemId)?.name ?? ""})`);
  const speedUp = () => {
    // Do nothing if the team has arrived while the dialog was open.
    if (ownPlayer.State === GVGState.March)
      void runExclusively("gvg speed up", () => GameDataGVG.c2sGVGSpeedUpMarch());
  };
  if (ownPlayer.isNotNeedPopSpeedupTip()) return speedUp();
  let skipsNextConfirmations = false;
  openWindow("msg_box_window", {
    content: `i18n_31610029(${count})`,
    isCheckNex: true,
    checkContent: "i18n_9960",
    checkCallBack: (isTicked: boolean) => {
      skipsNextConfirmations = isTicked;
    },
    btns: [
      { content: "i18n_136" },
      {
        content: "i18n_31610028",
        callback: () => {
          if (skipsNextConfirmations) ownPlayer.setNeedPopSpeedupTip(true);
          speedUp();
        },
      },
    ],
  });
}
