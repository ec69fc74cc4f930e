import type { Container } from "pixi.js";
import type { Visual } from "../visual";
import type { NodeView } from "./node_view";
import type { Quads } from "./quads";

/** Draws one component that can be seen. It lives as long as the component has been seen once. */
export abstract class Painter<V extends Visual = Visual> {
  /** What is drawn, back to front. */
  pieces: readonly Quads[] = [];
  /** For what pieces can't do; it lies behind the children. */
  content: Container | undefined;
  /** A box for the children's views, where they are not to lie in the open. */
  inner: Container | undefined;
  /** @internal */ awake = false;

  constructor(
    readonly visual: V,
    readonly view: NodeView,
  ) {}

  /** Brings the pieces in line with the component. */
  abstract draw(): void;

  /** It is out of sight, perhaps only for now: gives back what others could use. */
  rest() {}

  /** It will not come back. */
  free() {
    this.rest();
  }
}

type PainterClass = new (visual: never, view: NodeView) => Painter;

const painters = new Map<string, PainterClass>();

/** Tells who draws the components of a kind. */
export function painter(kind: string, cls: PainterClass) {
  painters.set(kind, cls);
}

export function painterFor(visual: Visual, view: NodeView): Painter | undefined {
  const cls = painters.get(visual.kind);
  return cls && new cls(visual as never, view);
}
