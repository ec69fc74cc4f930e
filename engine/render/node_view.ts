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

/** The visible content of one node: its own quads, then the views of its children. */
export class NodeView extends ViewContainer {
  override readonly renderPipeId = "node";
  override readonly batched = true;
  painters: readonly Painter[] = [];
  /** Own quads that aren't empty, back to front. */
  drawnQuads: readonly Quads[] = [];
  /** Containers that the painters have put behind the children. */
  contents: readonly Container[] = [];
  /** Container of the children's views. A mask provides its own. */
  childContainer: Container = this;
  constructor(readonly node: Node) {
    super({});
    this.allowChildren = true;
  }

  /** Collects the quads that the painters have filled. */
  refresh() {
    const before = this.drawnQuads;
    const pieces: Quads[] = [];
    for (const painter of this.painters)
      if (painter.isEnabled) for (const quads of painter.drawnQuads) if (quads.count > 0) pieces.push(quads);
    const isUnchanged =
      pieces.length === before.length && pieces.every((quads, i) => quads === before[i] && !quads.isResized);
    this.drawnQuads = pieces;
    for (const quads of pieces) quads.isResized = false;
    if (!isUnchanged) this._markStructureAsChanged();
    else if (pieces.length > 0) this.onViewUpdate();
  }

  protected override updateBounds() {}
}

/** Display status of a view that is visible together with all views above it. */
const VISIBLE_STATUS = 7;

/** Adds the quads of a view to the shared batch. */
class NodePipe implements RenderPipe<NodeView> {
  static readonly extension = { type: [ExtensionType.WebGLPipes], name: "node" };

  constructor(private readonly renderer: Renderer) {}

  addRenderable(view: NodeView, instructions: InstructionSet) {
    for (const quads of view.drawnQuads) this.renderer.renderPipes.batch.addToBatch(quads, instructions);
  }

  updateRenderable(view: NodeView) {
    for (const quads of view.drawnQuads) quads._batcher.updateElement(quads);
  }

  validateRenderable(view: NodeView) {
    // Skip invisible views, which aren't in the batch. They are added when they become visible.
    if (view.globalDisplayStatus < VISIBLE_STATUS) return false;
    for (const quads of view.drawnQuads)
      if (!quads._batcher.checkAndUpdateTexture(quads, quads.texture)) return true;
    return false;
  }

  destroy() {}
}

extensions.add(NodePipe);
