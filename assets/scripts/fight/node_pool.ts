import type { Node } from "#engine/node";

export interface NodePoolOptions {
  /** Whether unused nodes stay in the tree, hidden. Otherwise, they are removed from it. */
  inPlace?: () => boolean;
  /** Maximum number of unused nodes. */
  maxCount?: () => number;
}

/** All pools, for statistics. */
export const nodePools = new Set<NodePool>();

/** A pool of nodes for reuse, because a fight shows and hides them all the time. */
export class NodePool {
  private unusedNodes: Node[] = [];

  constructor(
    readonly parent: Node,
    private readonly createNode: () => Node,
    private readonly options: NodePoolOptions = {},
  ) {
    for (const pool of nodePools) if (!pool.parent.isValid) nodePools.delete(pool);
    nodePools.add(this);
  }

  get size() {
    return this.unusedNodes.length;
  }

  get(): Node {
    const node = this.unusedNodes.pop() ?? this.createNode();
    if (node.parent !== this.parent) this.parent.addChild(node);
    node.opacity = 255;
    node.angle = 0;
    node.setScale(1);
    node.active = true;
    return node;
  }

  put(node: Node) {
    if (!node.isValid || this.unusedNodes.includes(node)) return;
    const { inPlace, maxCount } = this.options;
    if (maxCount && this.unusedNodes.length >= maxCount()) return node.destroy();
    node.active = false;
    if (inPlace && !inPlace()) node.removeFromParent();
    this.unusedNodes.push(node);
  }

  destroyUnusedNodes(matches: (node: Node) => boolean) {
    const removed = this.unusedNodes.filter(matches);
    this.unusedNodes = this.unusedNodes.filter((node) => !removed.includes(node));
    for (const node of removed) node.destroy();
  }
}
