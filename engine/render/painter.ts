import type { Container } from "pixi.js";
import type { Visual } from "../visual";
import type { NodeView } from "./node_view";
import type { Quads } from "./quads";

/** Draws one visible component. Created when the component is first shown, and kept as long as it exists. */
export abstract class Painter<V extends Visual = Visual> {
  /** What is drawn, back to front. */
  drawnQuads: readonly Quads[] = [];
  /** Container for content that can't be drawn with `drawnQuads`. It lies behind the children. */
  content: Container | undefined;
  /** Container for the children's views, if they need their own. */
  childContainer: Container | undefined;
  /** @internal */
  isEnabled = false;

  constructor(
    readonly visual: V,
    readonly view: NodeView,
  ) {}

  /** Updates the quads to match the component. */
  abstract draw(): void;

  /**
   * Called when the component is hidden, perhaps only temporarily. Releases what other painters could use.
   */
  suspend() {}

  /** Called when the component was removed. */
  free() {
    this.suspend();
  }
}

type PainterClass = new (visual: never, view: NodeView) => Painter;

const paintersByKind = new Map<string, PainterClass>();

/** Registers the painter for a kind of component. */
export function registerPainter(kind: string, cls: PainterClass) {
  paintersByKind.set(kind, cls);
}

export function createPainter(visual: Visual, view: NodeView): Painter | undefined {
  const cls = paintersByKind.get(visual.kind);
  return cls && new cls(visual as never, view);
}
