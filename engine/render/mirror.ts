import { Container, Matrix } from "pixi.js";
import { game } from "../game";
import { changedNodes, Dirty, type Node } from "../node";
import { Visual } from "../visual";
import { Camera } from "../widgets/camera";
import { cameraOf, placeThrough, viewOf } from "./cameras";
import { NodeView } from "./node_view";
import { type Painter, painterFor } from "./painter";

/** Frames without a change of size after which what grew is painted finer. */
const SETTLED = 8;

/**
 * Keeps a view for every node that is seen. A node gets its view when it is first shown, and keeps it while it
 * is hidden; only what changed since the last frame is looked at.
 */
export class Mirror {
  readonly root = new Container();
  /** Something that can be seen changed. */
  stale = true;
  /** Seen by another camera than their parents. */
  private readonly apart = new Set<NodeView>();
  private views = "";
  private masks = "";
  /** Nodes that change their size, with the frames since. */
  private readonly growing = new Map<Node, number>();

  update() {
    this.setChildren(this.root, [game.scene, ...game.kept]);
    // More may be added on the way: a text sizes its node when it is laid out.
    for (let i = 0; i < changedNodes.length; i++) {
      const node = changedNodes[i];
      const what = node._dirty;
      node._dirty = 0;
      if (what !== 0) this.apply(node, what);
    }
    changedNodes.length = 0;
    this.sharpen();
    this.followCameras();
  }

  /** Puts a node in sight or out of it, whatever the game does with it. */
  readonly show = (node: Node, on: boolean) => {
    const view = node._picture as NodeView | undefined;
    if (!view || view.visible === on) return;
    view.visible = on;
    this.stale = true;
  };

  /** Draws everything anew. */
  redraw(node?: Node) {
    if (!node) {
      for (const top of [game.scene, ...game.kept]) this.redraw(top);
      return;
    }
    if (!node.activeInHierarchy) return;
    const view = node._picture as NodeView | undefined;
    if (view && view.painters.length > 0) node.changed(Dirty.visual);
    for (const child of node.children) this.redraw(child);
  }

  private apply(node: Node, what: number) {
    const view = node._picture as NodeView | undefined;
    if (!node.isValid) return this.free(node, view);
    if (what & Dirty.active) {
      const parent = node.parent?._picture as NodeView | undefined;
      if (parent) this.arrange(parent);
    }
    if (!view) return;
    if (what & (Dirty.transform | Dirty.layer)) this.place(view);
    if (what & Dirty.opacity) this.fade(view);
    if (what & Dirty.children) this.arrange(view);
    if (what & Dirty.visual) this.dress(view);
    if (node.activeInHierarchy) this.stale = true;
  }

  private viewFor(node: Node): NodeView {
    const known = node._picture as NodeView | undefined;
    if (known) return known;
    const view = new NodeView(node);
    node._picture = view;
    node._dirty = 0;
    this.place(view);
    this.fade(view);
    this.dress(view);
    this.arrange(view);
    return view;
  }

  private place(view: NodeView) {
    const { node } = view;
    if (Camera.active.length > 0 && node.parent && cameraOf(node) !== cameraOf(node.parent)) {
      this.apart.add(view);
      return;
    }
    if (this.apart.delete(view)) view.skew.set(0, 0);
    view.position.set(node.x, -node.y);
    view.rotation = (-node.angle * Math.PI) / 180;
    if (view.scale.x === node.scaleX && view.scale.y === node.scaleY) return;
    view.scale.set(node.scaleX, node.scaleY);
    this.growing.set(node, 0);
  }

  /** What cannot be seen at all costs nothing. */
  private fade(view: NodeView) {
    view.alpha = view.node.opacity / 255;
    view.visible = view.alpha > 0;
  }

  private arrange(view: NodeView) {
    if (view.inner !== view) this.line(view, [...view.contents, view.inner]);
    this.setChildren(view.inner, view.node.children, view.inner === view ? view.contents : []);
  }

  private setChildren(box: Container, nodes: readonly Node[], first: readonly Container[] = []) {
    const views = [...first];
    for (const node of nodes) if (node.active) views.push(this.viewFor(node));
    this.line(box, views);
  }

  /** Leaves those alone that are in their place already: adding a view walks through all below it. */
  private line(box: Container, views: readonly Container[]) {
    const { children } = box;
    if (children.length === views.length && views.every((view, i) => view === children[i])) return;
    this.stale = true;
    const wanted = new Set(views);
    for (let i = children.length - 1; i >= 0; i--) if (!wanted.has(children[i])) box.removeChild(children[i]);
    views.forEach((view, i) => {
      if (children[i] !== view) box.addChildAt(view, i);
    });
  }

  /** Brings the painters in line with the components. Out of sight they only give back what they hold. */
  private dress(view: NodeView) {
    const { node } = view;
    const before = view.painters;
    const visuals = node.components.filter((own) => own instanceof Visual);
    if (visuals.length === 0 && before.length === 0) return;
    for (const painter of before) if (!visuals.includes(painter.visual)) painter.free();
    if (!node.activeInHierarchy) {
      for (const painter of before) painter.rest();
      return;
    }
    const painters: Painter[] = [];
    for (const visual of visuals) {
      const painter = before.find((own) => own.visual === visual) ?? painterFor(visual, view);
      if (!painter) continue;
      painters.push(painter);
      painter.awake = visual.enabledInHierarchy;
      painter.awake ? painter.draw() : painter.rest();
    }
    view.painters = painters;
    view.refresh();
    const awake = painters.filter((painter) => painter.awake);
    const contents = awake.flatMap((painter) => painter.content ?? []);
    const inner = awake.find((painter) => painter.inner)?.inner ?? view;
    if (contents.length === 0 && view.contents.length === 0 && inner === view.inner) return;
    view.contents = contents;
    view.inner = inner;
    this.arrange(view);
  }

  private free(node: Node, view: NodeView | undefined) {
    if (!view) return;
    for (const painter of view.painters) painter.free();
    this.apart.delete(view);
    this.growing.delete(node);
    node._picture = undefined;
    view.destroy();
  }

  /** What has grown is painted finer once it stands still, not on the way. */
  private sharpen() {
    for (const [node, frames] of this.growing) {
      if (frames < SETTLED) {
        this.growing.set(node, frames + 1);
        continue;
      }
      this.growing.delete(node);
      if (!node.isValid) continue;
      const { a, b } = node.worldMatrix();
      if (Math.hypot(a, b) > 1) this.redraw(node);
    }
  }

  private followCameras() {
    const views = Camera.active.map((camera) => Object.values(viewOf(camera)).join(" ")).join();
    const masks = Camera.active.map(({ mask }) => mask).join();
    if (views !== this.views || masks !== this.masks) this.stale = true;
    this.views = views;
    // Who is seen by which of them changes only with what they look at, not with where they stand.
    if (masks !== this.masks) {
      this.masks = masks;
      for (const top of [game.scene, ...game.kept]) this.placeAll(top);
    }
    if (!this.stale) return;
    for (const view of this.apart) {
      if (!view.node.isValid) {
        this.apart.delete(view);
        continue;
      }
      // What no camera shows stays where it was last seen.
      if (Camera.active.length > 0 && !cameraOf(view.node)) continue;
      const { a, b, c, d, tx, ty } = placeThrough(view.node);
      view.setFromMatrix(new Matrix(a, -b, -c, d, tx, -ty));
    }
  }

  private placeAll(node: Node) {
    const view = node._picture as NodeView | undefined;
    if (!view) return;
    this.place(view);
    for (const child of node.children) this.placeAll(child);
  }
}
