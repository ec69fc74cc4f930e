import type { Node } from "#engine/node";

/** Nodes that are out of use for now and wait to be used again. */
export class SimplePool {
  private readonly free: Node[] = [];

  /** Without `create` the pool hands out only what was put into it. */
  constructor(private readonly create?: () => Node | undefined) {}

  get size() {
    return this.free.length;
  }

  /** A free node, or else a new one if there can be one already. */
  get(): Node | undefined {
    for (let node = this.free.pop(); node; node = this.free.pop()) if (node.isValid) return node;
    return this.create?.();
  }

  /** Takes a node out of its screen. */
  put(node: Node | undefined) {
    if (!node?.isValid || this.free.includes(node)) return;
    node.removeFromParent();
    this.free.push(node);
  }

  /** Makes nodes in advance, until so many are free. */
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
