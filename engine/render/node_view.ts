import {
  type Container,
  ExtensionType,
  extensions,
  type InstructionSet,
  type Renderer,
  type RenderPipe,
  ViewContainer,
} from "pixi.js";
import type { Node } from "../node";
import type { Painter } from "./painter";
import type { Quads } from "./quads";

/** What is seen of one node: its own pieces, then the views of its children. */
export class NodeView extends ViewContainer {
  override readonly renderPipeId = "node";
  override readonly batched = true;
  painters: readonly Painter[] = [];
  /** Own pieces with something in them, back to front. */
  pieces: readonly Quads[] = [];
  /** What painters put behind the children. */
  contents: readonly Container[] = [];
  /** Where the children's views go; a mask has a box for them. */
  inner: Container = this;
  constructor(readonly node: Node) {
    super({});
    this.allowChildren = true;
  }

  /** Takes over the pieces that the painters made. */
  refresh() {
    const before = this.pieces;
    const pieces: Quads[] = [];
    for (const painter of this.painters)
      if (painter.awake) for (const quads of painter.pieces) if (quads.count > 0) pieces.push(quads);
    const same =
      pieces.length === before.length && pieces.every((quads, i) => quads === before[i] && !quads.resized);
    this.pieces = pieces;
    for (const quads of pieces) quads.resized = false;
    if (!same) this._markStructureAsChanged();
    else if (pieces.length > 0) this.onViewUpdate();
  }

  protected override updateBounds() {}
}

/** Of a view that is shown, as are all those above it. */
const IN_SIGHT = 7;

/** Hands the pieces of a view to the common batch. */
class NodePipe implements RenderPipe<NodeView> {
  static readonly extension = { type: [ExtensionType.WebGLPipes], name: "node" };

  constructor(private readonly renderer: Renderer) {}

  addRenderable(view: NodeView, instructions: InstructionSet) {
    for (const quads of view.pieces) this.renderer.renderPipes.batch.addToBatch(quads, instructions);
  }

  updateRenderable(view: NodeView) {
    for (const quads of view.pieces) quads._batcher.updateElement(quads);
  }

  validateRenderable(view: NodeView) {
    // What is out of sight was left out of the batch, and is put there when it comes into sight.
    if (view.globalDisplayStatus < IN_SIGHT) return false;
    for (const quads of view.pieces)
      if (!quads._batcher.checkAndUpdateTexture(quads, quads.texture)) return true;
    return false;
  }

  destroy() {}
}

extensions.add(NodePipe);
