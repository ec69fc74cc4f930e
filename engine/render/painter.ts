import type { Container } from "pixi.js";
import type { Visual } from "../visual";
import type { NodeView } from "./node_view";
import type { Quads } from "./quads";

/** Draws one visible component. Created when the component is first shown, and kept as long as it exists. */
export abstract class Painter<V extends Visual = Visual> {
  /** What is drawn, back to front. */
  pieces: readonly Quads[] = [];
  /** Container for content that can't be drawn with `pieces`. It lies behind the children. */
  content: Container | undefined;
  /** Container for the children's views, if they need their own. */
  inner: Container | undefined;
  /** @internal */ awake = false;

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

const painters = new Map<string, PainterClass>();

/** Registers the painter for a kind of component. */
export function registerPainter(kind: string, cls: PainterClass) {
  painters.set(kind, cls);
}

export function painterFor(visual: Visual, view: NodeView): Painter | undefined {
  const cls = painters.get(visual.kind);
  return cls && new cls(visual as never, view);
}
