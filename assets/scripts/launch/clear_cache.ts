import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { GF } from "#scripts/global/definitions/global_functions";

const restartOrExit = () => core.Device.restartOrExitMiniProgram();

function clearCacheAndRestart() {
  // This pause is never released, because the game restarts or exits.
  AssetsDownload.asyncPause("loadtask_clear_cache");
  Engine.clearCacheAssets();
  Timer.setTimer(AssetsDownload, restartOrExit, SystemInfo.loadTaskClearCacheExitTimeout / 1000, 0);
}

/** Offers for players who can't get into the game, by `loadTaskClearCacheMode`. */
const offersByMode: Record<number, { content: string; run: () => void } | undefined> = {
  1: { content: "i18n_702", run: restartOrExit },
  2: { content: "i18n_703", run: clearCacheAndRestart },
};

/** Offers a restart to a player who is stuck on the login scene. */
export function offerClearCache() {
  const { loadTaskClearCacheMode: status } = SystemInfo;
  const logStage = (stage: string) =>
    GALog.ga(GAEvent.c_tech, { name: "loadtask_clear_cache", stage, status });
  logStage(GAPropValue.start);
  const offer = offersByMode[status];
  if (!offer) return;
  GF.showModal({
    title: "i18n_3",
    content: offer.content,
    showCancel: false,
    confirmText: "i18n_27",
    success() {
      logStage(GAPropValue.complete);
      offer.run();
    },
  });
}
