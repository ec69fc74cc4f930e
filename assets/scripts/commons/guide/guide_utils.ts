import type { Node } from "#engine/node";
import { Log } from "#scripts/client_core/reports/log";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";

export const GuideUtils = {
  logGuide(...args: unknown[]) {
    Log.d("[Guide]", ...args);
  },

  getCanvasChild(name: string): Node | undefined {
    return SceneManager.getCanvas()?.node.getChildByName(name);
  },

  walkOneLevel(content: Node, isWanted: (node: Node) => boolean): Node | undefined {
    return content.children.find(isWanted);
  },

  walkTwoLevel(content: Node, isWanted: (node: Node) => boolean): Node | undefined {
    return content.children.flatMap((child) => child.children).find(isWanted);
  },
};
