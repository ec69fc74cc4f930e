import type { Node } from "#engine/node";

/** Nodes that are used again: hidden where they are while nobody needs them. */
export class NodePool {
  private readonly free: Node[] = [];

  constructor(
    private readonly parent: Node,
    private readonly make: () => Node,
  ) {}

  get size() {
    return this.free.length;
  }

  get(): Node {
    const node = this.free.pop() ?? this.parent.addChild(this.make());
    node.opacity = 255;
    node.angle = 0;
    node.setScale(1);
    node.active = true;
    return node;
  }

  put(node: Node) {
    if (!node.isValid || this.free.includes(node)) return;
    node.active = false;
    this.free.push(node);
  }
}
