import { game } from "#engine/game";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { currentFight } from "./current_fight";
import { FDAdapter } from "./fight_device_adapter";
import { getCameraX } from "./fight_layer";
import { GlobalData } from "./global_data";

/** Space that a figure needs beyond its position. */
const FIGURE_MARGIN = 120;

/** Avoids work for figures that aren't visible. */
export const FightOcclusionCulling = {
  /** Whether the current fight is still rendered when a window covers it. */
  ignoresCover() {
    const { type } = currentFight;
    return type !== undefined && !!SystemInfo.ignoreCoverFights?.includes(type);
  },

  /** Whether a figure at this position has to be animated. */
  isSeen(x: number) {
    if (!GlobalData.FightCameraVisibility) return false;
    if (!FDAdapter.isOn("$outViewStopSpine")) return true;
    return (
      Math.abs(x - getCameraX()) <=
      game.visibleSize.width / 2 + FIGURE_MARGIN + FDAdapter.getNumber("$outViewDx")
    );
  },
};
