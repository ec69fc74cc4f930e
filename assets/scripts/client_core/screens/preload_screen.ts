import { assets } from "#engine/assets/assets";
import type { ComponentName } from "#engine/component";
import { downloadQueue } from "#engine/download_queue";
import { screenReveal } from "#engine/screen_reveal";
import { screenScripts } from "#scripts/client_core/modules/chunks";
import { Relax } from "#scripts/client_core/modules/relax";
import { UIUtils } from "./ui_utils";

/** Seconds between preloading two screens, since each takes some time. */
const INTERVAL_SECONDS = 0.3;

const preloaded = new Set<ComponentName>();
const preloadQueue = Relax.getRelax("ScreensAhead", fetchScreen, 1);
preloadQueue.setInterval(INTERVAL_SECONDS);

/**
 * Loads a screen that a visible button opens, and draws its images in advance, so that it appears complete.
 */
export function preloadScreen(name: ComponentName) {
  // Without a renderer, nothing waits for images, so there is nothing to prepare.
  if (!screenReveal.isEnabled || preloaded.has(name)) return;
  preloaded.add(name);
  preloadQueue.addTask(name);
}

function fetchScreen(name: ComponentName) {
  if (screenReveal.isWaiting || screenScripts.isLoading || downloadQueue.isCongested) {
    preloadQueue.addTask(name);
    return;
  }
  const { viewClass } = UIUtils.toNameClass(name);
  const { resPath, dependentAssets = [] } = viewClass ?? {};
  const imagePaths = viewClass?.getImagesToPreload?.() ?? [];
  void assets.prefetchImages(imagePaths).then(() => assets.paintAhead(imagePaths));
  const parts = dependentAssets.filter(({ type }) => type === "prefab").map(({ path }) => path);
  for (const path of resPath ? [...parts, resPath] : parts)
    assets.loadAhead(path).then(
      (prefab) => assets.paintAhead(prefab),
      // Not reported here: opening the screen loads it again, and reports the error.
      () => preloaded.delete(name),
    );
}
