import { GVGState } from "#scripts/entity/server_constants";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_player_data } from "../gvg_player_data";

const { March, PVC, PVP, Relive } = GVGState;
const REFUSAL_TEXTS: Partial<Record<GVGState, string>> = {
  [PVC]: "i18n_12418",
  [PVP]: "i18n_12419",
  [March]: "i18n_12420",
};

/** Whether the team can't start again at home now. If so, shows why. */
function isRefused() {
  const { State } = gvg_player_data.getSelfPlayer();
  const reason = REFUSAL_TEXTS[State] ?? (State >= Relive ? "i18n_12421" : undefined);
  if (reason) GF.showTip(reason);
  return reason !== undefined;
}

/**
 * Asks whether the team should start again at home. Checks twice whether that is possible, because a fight
 * may begin before the player has answered.
 */
export function confirmRebirth() {
  if (isRefused()) return;
  confirmThen("i18n_12422\ni18n_12423", () => {
    if (!isRefused()) void GameDataGVG.c2sGVGReborn();
  });
}
