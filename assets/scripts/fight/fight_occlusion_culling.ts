import { game } from "#engine/game";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { currentFight } from "./current_fight";
import { FDAdapter } from "./fight_device_adapter";
import { cameraX } from "./fight_layer";
import { GlobalData } from "./global_data";

/** What a figure needs beyond its place. */
const HALF_FIGURE = 120;

/** Saves the work for what nobody sees. */
export const FightOcclusionCulling = {
  /** Some fights are drawn on behind a window that covers them. */
  ignoresCover() {
    const { type } = currentFight;
    return type !== undefined && !!SystemInfo.ignoreCoverFights?.includes(type);
  },

  /** Whether a figure at this place is worth moving. */
  isSeen(x: number) {
    if (!GlobalData.FightCameraVisibility) return false;
    if (!FDAdapter.isOn("$outViewStopSpine")) return true;
    return Math.abs(x - cameraX()) <= game.view.width / 2 + HALF_FIGURE + FDAdapter.getNumber("$outViewDx");
  },
};
