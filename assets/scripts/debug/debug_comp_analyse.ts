import { type ComponentClass, getComponentName } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { Debug } from "#scripts/client_core/debug/debug";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";

interface ComponentCount {
  all: number;
  shownCount: number;
}

/** Counts the components in the scene, so that testers notice when their number keeps growing. */
class DebugCompAnalyseClass extends CoreModuleGenerate("debug_comp_analyse") {
  constructor() {
    super();
    Debug.regDebugList([{ title: "组件统计", callfunc: () => this.analyse() }]);
  }

  /** Returns a line per component type, most frequent first, with the number on the screen and in total. */
  analyse(root: Node = game.scene) {
    const counts = new Map<string, ComponentCount>();
    countComponents(root, counts);
    const kinds = [...counts].sort(([, a], [, b]) => b.all - a.all);
    return kinds.map(([name, { all, shownCount }]) => `${name} : ${shownCount}/${all}`).join("\n");
  }
}

function countComponents(node: Node, counts: Map<string, ComponentCount>) {
  for (const component of node.components) {
    const name = getComponentName(component.constructor as ComponentClass);
    const count = counts.get(name) ?? { all: 0, shownCount: 0 };
    count.all++;
    if (node.activeInHierarchy) count.shownCount++;
    counts.set(name, count);
  }
  for (const child of node.children) countComponents(child, counts);
}

export const DebugCompAnalyse = DebugCompAnalyseClass.initInstance(DebugCompAnalyseClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    debug_comp_analyse: DebugCompAnalyseClass;
  }
}
