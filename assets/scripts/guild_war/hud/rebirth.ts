import { GVGState } from "#scripts/entity/wire_rules";
import { GF } from "#scripts/global/facts/global_functions";
import { whenSure } from "#scripts/global/windows/when_sure";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_player_data } from "../gvg_player_data";

const { March, PVC, PVP, Relive } = GVGState;
const REFUSALS: Partial<Record<GVGState, string>> = {
  [PVC]: "i18n_12418",
  [PVP]: "i18n_12419",
  [March]: "i18n_12420",
};

function isRefused() {
  const { State } = gvg_player_data.getSelfPlayer();
  const reason = REFUSALS[State] ?? (State >= Relive ? "i18n_12421" : undefined);
  if (reason) GF.showTip(reason);
  return reason !== undefined;
}

/** Checks again after the confirmation, because a fight may have begun in the meantime. */
export function askForRebirth() {
  if (isRefused()) return;
  whenSure("i18n_12422\ni18n_12423", () => {
    if (!isRefused()) void GameDataGVG.c2sGVGReborn();
  });
}
