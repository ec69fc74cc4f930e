import type { Node } from "#engine/node";
import { GF } from "#scripts/global/facts/global_functions";
import { RedDotComp } from "./red_dot_comp";
import type { RedDotState } from "./red_dot_node";
import { RedDotSystem } from "./red_dot_system";

/** The badges of one screen, by their keys. A key serves one screen at a time: the last that bound it. */
export class Badges {
  constructor(private readonly nodes: Record<string, Node>) {}

  bind() {
    RedDotSystem.getInstance().bindRedsCallBack(Object.keys(this.nodes), this.show, this);
  }

  /** What another screen has bound since stays with it. */
  release() {
    const system = RedDotSystem.getInstance();
    for (const key of Object.keys(this.nodes))
      if (system.getRedDotNode(key)?.instance === this) system.removeRedCallBack(key);
  }

  private show(key: string, state: RedDotState) {
    const node = this.nodes[key];
    if (node.isValid) GF.addScriptComponent(node, RedDotComp).setState(state);
  }
}
