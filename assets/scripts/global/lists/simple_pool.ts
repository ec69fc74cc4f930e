import type { Node } from "#engine/node";

/** Unused nodes, kept for reuse. */
export class SimplePool {
  private readonly free: Node[] = [];

  /** `create` makes a node if none is free. Without it, the pool only returns nodes that were put into it. */
  constructor(private readonly create?: () => Node | undefined) {}

  get size() {
    return this.free.length;
  }

  /** Returns a free node or, if possible, a new one. */
  get(): Node | undefined {
    for (let node = this.free.pop(); node; node = this.free.pop()) if (node.isValid) return node;
    return this.create?.();
  }

  /** Removes a node from its screen, and keeps it for reuse. */
  put(node: Node | undefined) {
    if (!node?.isValid || this.free.includes(node)) return;
    node.removeFromParent();
    this.free.push(node);
  }

  /** Creates nodes in advance, until this many are free. */
  fill(count: number) {
    while (this.size < count) {
      const node = this.create?.();
      if (!node) return;
      this.free.push(node);
    }
  }

  clear() {
    for (const node of this.free.splice(0)) node.destroy();
  }
}
