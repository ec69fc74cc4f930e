import { Container, Matrix } from "pixi.js";
import { game } from "../game";
import { changedNodes, Dirty, type Node } from "../node";
import { Visual } from "../visual";
import { Camera } from "../widgets/camera";
import { findCamera, getMatrixInParentView, getViewMatrix } from "./cameras";
import { NodeView } from "./node_view";
import { createPainter, type Painter } from "./painter";

/**
 * Number of frames without a change in size after which a node that has grown is painted at a higher
 * resolution.
 */
const SETTLE_FRAMES = 8;

/**
 * Keeps a view for every visible node. A node gets its view when it is first shown, and keeps it while it is
 * hidden. Only what has changed since the last frame is processed.
 */
export class ViewTree {
  readonly root = new Container();
  /** Whether anything visible has changed since the last drawing. */
  hasChanged = true;
  /** Views of nodes that are shown by another camera than their parents. */
  private readonly otherCameraViews = new Set<NodeView>();
  private lastViews = "";
  private lastMasks = "";
  /** Nodes that are changing their size, with the number of frames since the last change. */
  private readonly rescaledNodes = new Map<Node, number>();

  update() {
    this.setChildren(this.root, [game.scene, ...game.persistentNodes]);
    // Iterate by index, because the list may grow: a text sizes its node when it is laid out.
    for (let i = 0; i < changedNodes.length; i++) {
      const node = changedNodes[i];
      const flags = node._dirty;
      node._dirty = 0;
      if (flags !== 0) this.apply(node, flags);
    }
    changedNodes.length = 0;
    this.sharpen();
    this.updateCameras();
  }

  /** Makes a node visible or invisible, independently of its state in the game. */
  readonly setVisible = (node: Node, isVisible: boolean) => {
    const view = node._view as NodeView | undefined;
    if (!view || view.visible === isVisible) return;
    view.visible = isVisible;
    this.hasChanged = true;
  };

  /** Redraws a node and everything below it, or everything if none is given. */
  redraw(node?: Node) {
    if (!node) {
      for (const top of [game.scene, ...game.persistentNodes]) this.redraw(top);
      return;
    }
    if (!node.activeInHierarchy) return;
    const view = node._view as NodeView | undefined;
    if (view && view.painters.length > 0) node.markDirty(Dirty.visual);
    for (const child of node.children) this.redraw(child);
  }

  private apply(node: Node, flags: number) {
    const view = node._view as NodeView | undefined;
    if (!node.isValid) return this.removeView(node, view);
    if (flags & Dirty.active) {
      const parent = node.parent?._view as NodeView | undefined;
      if (parent) this.arrangeChildren(parent);
    }
    if (!view) return;
    if (flags & (Dirty.transform | Dirty.layer)) this.updateTransform(view);
    if (flags & Dirty.opacity) this.updateOpacity(view);
    if (flags & Dirty.children) this.arrangeChildren(view);
    if (flags & Dirty.visual) this.updatePainters(view);
    if (node.activeInHierarchy) this.hasChanged = true;
  }

  private getView(node: Node): NodeView {
    const existing = node._view as NodeView | undefined;
    if (existing) return existing;
    const view = new NodeView(node);
    node._view = view;
    node._dirty = 0;
    this.updateTransform(view);
    this.updateOpacity(view);
    this.updatePainters(view);
    this.arrangeChildren(view);
    return view;
  }

  private updateTransform(view: NodeView) {
    const { node } = view;
    if (Camera.active.length > 0 && node.parent && findCamera(node) !== findCamera(node.parent)) {
      this.otherCameraViews.add(view);
      return;
    }
    if (this.otherCameraViews.delete(view)) view.skew.set(0, 0);
    view.position.set(node.x, -node.y);
    view.rotation = (-node.angle * Math.PI) / 180;
    if (view.scale.x === node.scaleX && view.scale.y === node.scaleY) return;
    view.scale.set(node.scaleX, node.scaleY);
    this.rescaledNodes.set(node, 0);
  }

  /** Updates the opacity of a view. Fully transparent views are hidden, so that they cost nothing. */
  private updateOpacity(view: NodeView) {
    view.alpha = view.node.opacity / 255;
    view.visible = view.alpha > 0;
  }

  private arrangeChildren(view: NodeView) {
    if (view.childContainer !== view) this.replaceChildren(view, [...view.contents, view.childContainer]);
    this.setChildren(
      view.childContainer,
      view.node.children,
      view.childContainer === view ? view.contents : [],
    );
  }

  private setChildren(container: Container, nodes: readonly Node[], contents: readonly Container[] = []) {
    const views = [...contents];
    for (const node of nodes) if (node.active) views.push(this.getView(node));
    this.replaceChildren(container, views);
  }

  /**
   * Sets a container's children. Views that are already in place stay, because adding one processes its whole
   * subtree.
   */
  private replaceChildren(container: Container, views: readonly Container[]) {
    const { children } = container;
    if (children.length === views.length && views.every((view, i) => view === children[i])) return;
    this.hasChanged = true;
    const wanted = new Set(views);
    for (let i = children.length - 1; i >= 0; i--)
      if (!wanted.has(children[i])) container.removeChild(children[i]);
    views.forEach((view, i) => {
      if (children[i] !== view) container.addChildAt(view, i);
    });
  }

  /**
   * Gives each visual component its painter. The painters of an inactive node only release what they hold.
   */
  private updatePainters(view: NodeView) {
    const { node } = view;
    const before = view.painters;
    const visuals = node.components.filter((component) => component instanceof Visual);
    if (visuals.length === 0 && before.length === 0) return;
    for (const painter of before) if (!visuals.includes(painter.visual)) painter.free();
    if (!node.activeInHierarchy) {
      for (const painter of before) painter.suspend();
      return;
    }
    const painters: Painter[] = [];
    for (const visual of visuals) {
      const painter = before.find((existing) => existing.visual === visual) ?? createPainter(visual, view);
      if (!painter) continue;
      painters.push(painter);
      painter.isEnabled = visual.enabledInHierarchy;
      if (painter.isEnabled) painter.draw();
      else painter.suspend();
    }
    view.painters = painters;
    view.refresh();
    const enabledPainters = painters.filter((painter) => painter.isEnabled);
    const contents = enabledPainters.flatMap((painter) => painter.content ?? []);
    const childContainer = enabledPainters.find((painter) => painter.childContainer)?.childContainer ?? view;
    if (contents.length === 0 && view.contents.length === 0 && childContainer === view.childContainer) return;
    view.contents = contents;
    view.childContainer = childContainer;
    this.arrangeChildren(view);
  }

  private removeView(node: Node, view: NodeView | undefined) {
    if (!view) return;
    for (const painter of view.painters) painter.free();
    this.otherCameraViews.delete(view);
    this.rescaledNodes.delete(node);
    node._view = undefined;
    view.destroy();
  }

  /** Repaints enlarged nodes at a higher resolution, once their size no longer changes. */
  private sharpen() {
    for (const [node, frames] of this.rescaledNodes) {
      if (frames < SETTLE_FRAMES) {
        this.rescaledNodes.set(node, frames + 1);
        continue;
      }
      this.rescaledNodes.delete(node);
      if (!node.isValid) continue;
      const { a, b } = node.getWorldMatrix();
      if (Math.hypot(a, b) > 1) this.redraw(node);
    }
  }

  private updateCameras() {
    const views = Camera.active.map((camera) => Object.values(getViewMatrix(camera)).join(" ")).join();
    const masks = Camera.active.map(({ mask }) => mask).join();
    if (views !== this.lastViews || masks !== this.lastMasks) this.hasChanged = true;
    this.lastViews = views;
    // Only check the masks, because the cameras' positions don't affect which one shows a node.
    if (masks !== this.lastMasks) {
      this.lastMasks = masks;
      for (const top of [game.scene, ...game.persistentNodes]) this.updateTransforms(top);
    }
    if (!this.hasChanged) return;
    for (const view of this.otherCameraViews) {
      if (!view.node.isValid) {
        this.otherCameraViews.delete(view);
        continue;
      }
      // Skip nodes that no camera shows, so that they stay where they were last visible.
      if (Camera.active.length > 0 && !findCamera(view.node)) continue;
      const { a, b, c, d, tx, ty } = getMatrixInParentView(view.node);
      view.setFromMatrix(new Matrix(a, -b, -c, d, tx, -ty));
    }
  }

  private updateTransforms(node: Node) {
    const view = node._view as NodeView | undefined;
    if (!view) return;
    this.updateTransform(view);
    for (const child of node.children) this.updateTransforms(child);
  }
}
