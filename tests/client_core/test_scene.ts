import { assets } from "#engine/assets/assets";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import type { NodeData } from "#engine/prefab";
import "#engine/widgets/all";
import { CoreConfig } from "#scripts/client_core/settings/default_config";

/** Opens a scene that only contains the roots for windows and for pages. */
export function openEmptyScene(name = "test_scene") {
  CoreConfig.$Load({ UI: { Scene: { MainUIPath: "window" } } });
  const scene = new Node(name);
  const canvas = scene.addChild(new Node("Canvas"));
  canvas.addComponent("Canvas");
  const roots = { window: canvas.addChild(new Node("window")), view: canvas.addChild(new Node("view")) };
  game.runScene(scene);
  return roots;
}

/** Puts prefabs where the game looks for them. A promise delays a prefab. */
export function addPrefabs(prefabs: Record<string, NodeData | Promise<NodeData>>) {
  const modules = Object.entries(prefabs).map(([path, data]) => [
    `./${path}.ts`,
    async () => ({ default: await data }),
  ]);
  assets.addModules("prefab", "./", Object.fromEntries(modules));
}

/** Lets this many seconds pass, frame by frame. Responses can arrive between the frames. */
export async function play(seconds: number, frame = 1 / 20) {
  for (let passed = 0; passed < seconds - 1e-9; passed += frame) {
    await new Promise(setImmediate);
    game.step(frame);
  }
}
