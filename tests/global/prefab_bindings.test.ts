import { expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { prefabOf, textsIn } from "#engine/assets/prefab_module";
import { classNamed } from "#engine/component";
import { game as engine } from "#engine/game";
import { overlap } from "#engine/geometry";
import type { Node } from "#engine/node";
import { instantiate, type NodeData, type Prefab } from "#engine/prefab";
import { Align } from "#engine/widgets/align";
import { Button } from "#engine/widgets/button";
import { ScrollView } from "#engine/widgets/scroll_view";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { namesIn } from "../../tools/component_names.mjs";
import { openGame } from "../support/open_game";

const FOLDER = "../../assets/resources/";
const modules = import.meta.glob<{ default?: unknown }>("../../assets/resources/*/**/*.ts");

const resPathOf = (name: string) => (classNamed(name) as { resPath?: string } | undefined)?.resPath;

/** Pictures, figures and texts that a prefab names, and that nobody has made. */
function missingIn({ data }: Prefab) {
  const named = [...textsIn(data)];
  const paths = named.filter((text) => /^(images|animation|sounds|prefab)\//.test(text));
  const keys = named.flatMap((text) => text.match(/i18n_\d+/g) ?? []);
  return [
    ...paths.filter((path) => !assets.bundle().find(path)),
    ...keys.filter((key) => !I18N.langCfg?.has(key)),
  ];
}

it("every screen finds its prefab and all that it binds there, and every prefab its pictures and texts", async () => {
  const game = await openGame();
  const lost: string[] = [];
  const screens = new Set<string>();
  let path = "";
  vi.spyOn(console, "error").mockImplementation((...line) => void lost.push(`${path}: ${line.join(" ")}`));

  const names = namesIn(["engine", "assets/scripts", "assets/scene"]);
  for (const name of names) {
    const resPath = resPathOf(name);
    if (!classNamed(name)) lost.push(`${name}: nothing that the game loads imports its file`);
    else if (resPath && !assets.bundle().find(resPath)) lost.push(`${name}: no prefab at "${resPath}"`);
  }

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
    for (const missing of missingIn(prefab)) lost.push(`${path}: no "${missing}"`);
    const isOwn = (name: string) => (resPathOf(name) ?? (name === prefab.data.name && path)) === path;
    for (const name of names.filter(isOwn)) {
      const node = UIUtils.instantiate(prefab);
      UIUtils.addScriptComponent(node, name);
      screens.add(name);
      node.destroy();
    }
  }
  vi.restoreAllMocks();
  expect(lost).toEqual([]);
  expect(screens.size).toBeGreaterThan(200);
}, 120_000);

/** Buttons that lie over lists on a phone of that height. No script has run: each node has only taken its place. */
function overLists(screen: NodeData, height: number) {
  engine.resize(engine.design.width, height);
  const lists: Node[] = [];
  const buttons: Node[] = [];
  const lay = (node: Node) => {
    if (!node.active) return;
    node.getComponent(Align)?.updateAlignment();
    if (node.getComponent(ScrollView)) lists.push(node);
    if (node.getComponent(Button)) buttons.push(node);
    node.children.forEach(lay);
  };
  lay(instantiate(screen));
  const isOver = (button: Node, list: Node) =>
    !list.isAncestorOf(button) && !button.isAncestorOf(list) && overlap(button.worldBox, list.worldBox);
  return buttons.filter((button) => lists.some((list) => isOver(button, list))).map(({ path }) => path);
}

it("no screen has buttons over a list only because the phone is taller", async () => {
  await openGame();
  for (const load of Object.values(modules)) {
    const module = await load();
    if (!module.default) continue;
    const { data } = prefabOf("", module);
    expect(overLists(data, 1680)).toEqual(overLists(data, engine.design.height));
  }
});

it("every window that a table leads to is there", async () => {
  await openGame();
  const { ChatNoticeConfigData, ActivityConfigData } = ConfigLoad;
  const windows = [
    ...Object.values(ChatNoticeConfigData.getAll()).map(({ GotoWeb }) => GotoWeb),
    ...Object.values(ActivityConfigData.getAll()).map(({ Jump }) => Jump),
  ].filter((name) => name && name !== "hide");
  expect(windows.length).toBeGreaterThan(5);
  expect(windows.filter((name) => !classNamed(name))).toEqual([]);
});
