import { assets } from "#engine/assets/assets";
import type { ComponentName } from "#engine/component";
import { curtain } from "#engine/curtain";
import { traffic } from "#engine/traffic";
import { screensChunk } from "#scripts/client_core/modules/chunks";
import { Relax } from "#scripts/client_core/modules/relax";
import { UIUtils } from "./ui_utils";

/** Seconds between two screens, since each takes some time. */
const PAUSE = 0.3;

const prepared = new Set<ComponentName>();
const tasks = Relax.getRelax("ScreensAhead", fetchScreen, 1);
tasks.setInterval(PAUSE);

/**
 * Loads a screen that a visible button opens, and draws its images in advance, so that it appears complete.
 */
export function prepareScreen(name: ComponentName) {
  // Without a renderer, nothing waits for images.
  if (!curtain.isHung || prepared.has(name)) return;
  prepared.add(name);
  tasks.addTask(name);
}

function fetchScreen(name: ComponentName) {
  if (curtain.isInHaste || screensChunk.areMissing || traffic.isFull) {
    tasks.addTask(name);
    return;
  }
  const { viewClass } = UIUtils.toNameClass(name);
  const { resPath, dependentAssets = [] } = viewClass ?? {};
  const shown = viewClass?.shownSoon?.() ?? [];
  void assets.prepare(shown).then(() => assets.paintAhead(shown));
  const parts = dependentAssets.filter(({ type }) => type === "prefab").map(({ path }) => path);
  for (const path of resPath ? [...parts, resPath] : parts)
    assets.loadAhead(path).then(
      (prefab) => assets.paintAhead(prefab),
      // Not reported here: opening the screen loads it again, and reports the error.
      () => prepared.delete(name),
    );
}
