import { expect, it, vi } from "vitest";
import { classNamed } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { openGame } from "../support/open_game";

const FOLDER = "../../assets/resources/";
const modules = import.meta.glob<{ default?: unknown }>("../../assets/resources/*/**/*.ts");

/** The class that a prefab was made for, if it has one of its own. */
function screenOf(name: string, path: string) {
  const screen = classNamed(name) as ReturnType<typeof classNamed> & { resPath?: string };
  return !screen?.resPath || screen.resPath === path ? screen : undefined;
}

it("every screen finds all that it binds in its prefab", async () => {
  const game = await openGame();
  const lost: string[] = [];
  const screens: string[] = [];
  let path = "";
  vi.spyOn(console, "error").mockImplementation((...line) => void lost.push(`${path}: ${line.join(" ")}`));
  for (const [file, load] of Object.entries(modules)) {
    // The others hold parts of several prefabs.
    if (!(await load()).default) continue;
    path = file.slice(FOLDER.length, -".ts".length);
    let answer: { error?: Error | null; prefab?: Prefab } | undefined;
    AssetsLoader.loadPrefab(path, (error, prefab) => {
      answer = { error, prefab };
    });
    const { error, prefab } = await game.until(() => answer);
    if (!prefab) {
      lost.push(`${path}: ${error}`);
      continue;
    }
    const node = UIUtils.instantiate(prefab);
    const screen = screenOf(node.name, path);
    if (screen) screens.push(UIUtils.addScriptComponent(node, screen).constructor.name);
    node.destroy();
  }
  vi.restoreAllMocks();
  expect(lost).toEqual([]);
  expect(screens.length).toBeGreaterThan(200);
}, 120_000);
