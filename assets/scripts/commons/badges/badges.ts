import type { Node } from "#engine/node";
import { GF } from "#scripts/global/facts/global_functions";
import { RedDotComp } from "./red_dot_comp";
import type { RedDotState } from "./red_dot_node";
import { RedDotSystem } from "./red_dot_system";

/** The screens that show a key just now: a page may have the same badges as the bar below it. */
const shownOn = new Map<string, Set<Badges>>();

/** The badges of one screen, by their keys. */
export class Badges {
  constructor(private readonly nodes: Record<string, Node>) {}

  /** The tree calls back once for each key, and so one call serves all screens. */
  bind() {
    const keys = Object.keys(this.nodes);
    for (const key of keys) shownOn.set(key, (shownOn.get(key) ?? new Set()).add(this));
    RedDotSystem.getInstance().bindRedsCallBack(keys, showEverywhere, shownOn);
  }

  /** What others have bound since, and what other screens still show, stays with them. */
  release() {
    const system = RedDotSystem.getInstance();
    for (const key of Object.keys(this.nodes)) {
      const screens = shownOn.get(key);
      screens?.delete(this);
      if (!screens?.size && system.getRedDotNode(key)?.instance === shownOn) system.removeRedCallBack(key);
    }
  }

  show(key: string, state: RedDotState) {
    const node = this.nodes[key];
    if (node.isValid) GF.addScriptComponent(node, RedDotComp).setState(state);
  }
}

function showEverywhere(key: string, state: RedDotState) {
  for (const badges of shownOn.get(key) ?? []) badges.show(key, state);
}
