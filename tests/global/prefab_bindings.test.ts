import { expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { createPrefab, findStrings } from "#engine/assets/prefab_module";
import { findComponentClass } from "#engine/component";
import { game as engine } from "#engine/game";
import { isOverlapping } from "#engine/geometry";
import type { Node } from "#engine/node";
import { instantiate, type NodeData, type Prefab } from "#engine/prefab";
import { Align } from "#engine/widgets/align";
import { Button } from "#engine/widgets/button";
import { Label } from "#engine/widgets/label";
import { ScrollView } from "#engine/widgets/scroll_view";
import { Skeleton } from "#engine/widgets/skeleton";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { getComponentClasses } from "../../tools/types/component_classes";
import { openGame } from "../support/open_game";

const FOLDER = "../../assets/resources/";
const modules = import.meta.glob<{ default?: unknown }>("../../assets/resources/*/**/*.ts");

const getResPath = (name: string) => (findComponentClass(name) as { resPath?: string } | undefined)?.resPath;

/** Returns the paths of assets and the keys of texts that a prefab refers to, but that don't exist. */
function getMissingAssets({ data }: Prefab) {
  const named = [...findStrings(data)];
  const paths = named.filter((text) => /^(images|animation|sounds|prefab)\//.test(text));
  const keys = named.flatMap((text) => text.match(/i18n_\d+/g) ?? []);
  return [
    ...paths.filter((path) => !assets.getBundle().find(path)),
    ...keys.filter((key) => !I18N.langCfg?.has(key)),
  ];
}

it("every screen finds its prefab and bound nodes, and every prefab its images and texts", async () => {
  const game = await openGame();
  const missingNodes: string[] = [];
  const screens = new Set<string>();
  let path = "";
  vi.spyOn(console, "error").mockImplementation(
    (...line) => void missingNodes.push(`${path}: ${line.join(" ")}`),
  );

  const names = getComponentClasses(["engine", "assets/scripts", "assets/scene"]).flatMap(
    ({ name }) => name ?? [],
  );
  for (const name of names) {
    const resPath = getResPath(name);
    if (!findComponentClass(name)) missingNodes.push(`${name}: the game never imports its file`);
    else if (resPath && !assets.getBundle().find(resPath))
      missingNodes.push(`${name}: no prefab at "${resPath}"`);
  }

  for (const [file, load] of Object.entries(modules)) {
    // Skip files without a default export, which only contain parts for prefabs.
    if (!(await load()).default) continue;
    path = file.slice(FOLDER.length, -".ts".length);
    let response: { error?: Error | null; prefab?: Prefab } | undefined;
    AssetsLoader.loadPrefab(path, (error, prefab) => {
      response = { error, prefab };
    });
    const { error, prefab } = await game.waitUntil(() => response);
    if (!prefab) {
      missingNodes.push(`${path}: ${error}`);
      continue;
    }
    for (const missing of getMissingAssets(prefab)) missingNodes.push(`${path}: "${missing}" does not exist`);
    const isOwn = (name: string) =>
      findComponentClass(name) && (getResPath(name) ?? (name === prefab.data.name && path)) === path;
    for (const name of names.filter(isOwn)) {
      const node = UIUtils.instantiate(prefab);
      UIUtils.addScriptComponent(node, name);
      for (const { node: buttonNode, clickEvents } of node.getComponentsInChildren(Button))
        if (/close|back/.test(buttonNode.name) && clickEvents.length === 0)
          missingNodes.push(`${name}: the button ${buttonNode.path} has no click event`);
      screens.add(name);
      node.destroy();
    }
  }
  vi.restoreAllMocks();
  expect(missingNodes).toEqual([]);
  expect(screens.size).toBeGreaterThan(200);
}, 120_000);

/** Returns the buttons that cover lists on a phone of this height, in the layout before any script runs. */
function getButtonsOverLists(screen: NodeData, height: number) {
  engine.resize(engine.designSize.width, height);
  const lists: Node[] = [];
  const buttons: Node[] = [];
  const collect = (node: Node) => {
    if (!node.active) return;
    node.getComponent(Align)?.updateAlignment();
    if (node.getComponent(ScrollView)) lists.push(node);
    if (node.getComponent(Button)) buttons.push(node);
    node.children.forEach(collect);
  };
  collect(instantiate(screen));
  const isOver = (button: Node, list: Node) =>
    !list.isAncestorOf(button) && !button.isAncestorOf(list) && isOverlapping(button.worldBox, list.worldBox);
  return buttons.filter((button) => lists.some((list) => isOver(button, list))).map(({ path }) => path);
}

it("a taller phone doesn't make any button cover a list", async () => {
  await openGame();
  for (const load of Object.values(modules)) {
    const module = await load();
    if (!module.default) continue;
    const { data } = createPrefab("", module);
    expect(getButtonsOverLists(data, 1680)).toEqual(getButtonsOverLists(data, engine.designSize.height));
  }
});

it("no text is too small to read on a small phone", async () => {
  await openGame();
  const small: string[] = [];
  for (const load of Object.values(modules)) {
    const module = await load();
    if (!module.default) continue;
    for (const { node, fontSize } of instantiate(createPrefab("", module).data).getComponentsInChildren(
      Label,
    )) {
      const { a, b } = node.getWorldMatrix();
      // Halve the size, because the screen of a small phone is half as wide as the design.
      if ((fontSize * Math.hypot(a, b)) / 2 < 8) small.push(node.path);
    }
  }
  expect(small).toEqual([]);
});

it.each([
  ["personal/role/personal_role_item", "wing:ske"],
  ["social/social_personal_role_item", "wing"],
])("no wings cover the name on %s", async (card, wing) => {
  const game = await openGame();
  const module = await modules[`${FOLDER}prefab/hall/${card}.ts`]();
  const node = instantiate(createPrefab("", module).data);
  const name = node.find("name:lab") as Node;
  const { fontSize } = name.getComponent(Label) as Label;
  const wingNode = node.find(wing) as Node;
  const skeleton = wingNode.getComponent(Skeleton) as Skeleton;
  const over: string[] = [];
  const wings = assets
    .getBundle()
    .list()
    .filter(({ path }) => /^animation\/wing\/[^/]+$/.test(path));
  expect(wings.length).toBeGreaterThan(10);
  for (const { path } of wings) {
    let isThere = false;
    GF.setSpine(skeleton, path, () => {
      isThere = true;
    });
    await game.waitUntil(() => isThere);
    const lowest = Math.min(...(skeleton.data?.parts ?? []).map(({ box }) => box?.y ?? 0));
    if (wingNode.y + lowest * wingNode.scale < name.y + fontSize * 0.35) over.push(path);
  }
  expect(over).toEqual([]);
});

it("every window that the tables refer to exists", async () => {
  await openGame();
  const { ChatNoticeConfigData, ActivityConfigData } = ConfigLoad;
  const windows = [
    ...Object.values(ChatNoticeConfigData.getAll()).map(({ GotoWeb }) => GotoWeb),
    ...Object.values(ActivityConfigData.getAll()).map(({ Jump }) => Jump),
  ].filter((name) => name && name !== "hide");
  expect(windows.length).toBeGreaterThan(5);
  expect(windows.filter((name) => !findComponentClass(name))).toEqual([]);
});
