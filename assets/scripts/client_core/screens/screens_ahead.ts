import { assets } from "#engine/assets/assets";
import type { ComponentName } from "#engine/component";
import { curtain } from "#engine/curtain";
import { traffic } from "#engine/traffic";
import { screensChunk } from "#scripts/client_core/modules/chunks";
import { Relax } from "#scripts/client_core/modules/relax";
import { UIUtils } from "./ui_utils";

/** Seconds between two screens, for each costs a moment. */
const PAUSE = 0.3;

const prepared = new Set<ComponentName>();
const tasks = Relax.getRelax("ScreensAhead", fetchScreen, 1);
tasks.setInterval(PAUSE);

/** Fetches a screen that a button in sight opens, and has its pictures painted, so that it is whole at once. */
export function prepareScreen(name: ComponentName) {
  // Without a picture nobody waits for one.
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
      // Whoever opens the screen asks again, and tells.
      () => prepared.delete(name),
    );
}
