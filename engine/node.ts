import type { ComponentKey } from "./component";
import { type Component, disableComponent, enableComponent, findComponentClass } from "./component";
import { Emitter } from "./emitter";
import {
  inverseTransformPoint,
  type Matrix,
  multiply,
  type Point,
  type Rect,
  transformPoint,
} from "./geometry";
import { scheduler } from "./scheduler";
import { getVisibilityFromNow, LONG_VISIBLE } from "./visibility";

/** Flags for what has changed in a node since it was last rendered. */
export const Dirty = { transform: 1, opacity: 2, active: 4, children: 8, visual: 16, layer: 32 } as const;

/** Nodes that have changed since the last frame. Emptied at the end of each frame. */
export const changedNodes: Node[] = [];

export const NodeEvent = {
  position: "position-changed",
  scale: "scale-changed",
  size: "size-changed",
  childAdded: "child-added",
  childRemoved: "child-removed",
  /** A child was shown, hidden, resized or reordered. */
  childChanged: "child-changed",
  touchStart: "touch-start",
  touchMove: "touch-move",
  touchEnd: "touch-end",
  touchCancel: "touch-cancel",
  wheel: "wheel",
} as const;

// biome-ignore lint/suspicious/noExplicitAny: listeners take what their event carries
type Listener = (...args: any[]) => unknown;

let lastId = 0;

/**
 * A node in the tree of a screen, with a transform, components and ordered children (the last one is on top).
 * y points up, angles are counterclockwise degrees, and the children's origin is their parent's anchor point.
 */
export class Node {
  readonly id = ++lastId;
  readonly children: readonly Node[] = [];
  readonly components: readonly Component[] = [];
  isValid = true;
  /**
   * Returns whether the node's mask shows a point, in local coordinates. Elsewhere, the node and its children
   * receive no touches. Undefined without a mask.
   */
  clip: ((x: number, y: number) => boolean) | undefined = undefined;
  /** Shape that receives touches, instead of the node's rectangle. */
  touchShape: ((x: number, y: number) => boolean) | undefined = undefined;
  /** While true, the node's own touch handlers aren't called; those of its children are. */
  isTouchPaused = false;
  /** When the node was last activated or deactivated. */
  activeChange = LONG_VISIBLE;
  /** @internal Set on the root of the running scene and on nodes kept across scenes. */
  _isSceneRoot = false;
  /** @internal */
  _dirty = 0;
  /** @internal What the renderer stores for this node. */
  _view: unknown = undefined;

  private _parent: Node | undefined = undefined;
  private _activeInHierarchy = false;
  private _active = true;
  private _x = 0;
  private _y = 0;
  private _scaleX = 1;
  private _scaleY = 1;
  private _angle = 0;
  private _width = 0;
  private _height = 0;
  private _anchorX = 0.5;
  private _anchorY = 0.5;
  private _opacity = 255;
  private _layer = 1;
  private readonly emitter = new Emitter();

  constructor(public name = "") {}

  // Tree

  get parent() {
    return this._parent;
  }

  set parent(parent: Node | undefined) {
    if (parent) parent.addChild(this);
    else this.removeFromParent();
  }

  get siblingIndex() {
    return this._parent ? this._parent.children.indexOf(this) : 0;
  }

  set siblingIndex(index: number) {
    if (!this._parent) return;
    const siblings = this._parent.children as Node[];
    const from = siblings.indexOf(this);
    // Count a negative index from the end, as in arrays.
    const to = Math.max(0, Math.min(index < 0 ? siblings.length + index : index, siblings.length - 1));
    if (from === to) return;
    siblings.splice(from, 1);
    siblings.splice(to, 0, this);
    this._parent.markDirty(Dirty.children);
    this.notifyParent();
  }

  addChild(child: Node, index?: number): Node {
    if (!this.isValid || !child.isValid) throw new Error(`"${child.name}" or "${this.name}" is destroyed`);
    if (child === this || child.isAncestorOf(this)) throw new Error(`"${child.name}" can't contain itself`);
    if (child._parent === this) {
      child.siblingIndex = index ?? this.children.length - 1;
      return child;
    }
    // Keep the node active when it moves between two active parents.
    const staysActive = child._activeInHierarchy && this._activeInHierarchy;
    child.detach(staysActive);
    const children = this.children as Node[];
    children.splice(
      index === undefined ? children.length : Math.max(0, Math.min(index, children.length)),
      0,
      child,
    );
    child._parent = this;
    this.markDirty(Dirty.children);
    this.emitter.emit(NodeEvent.childAdded, child);
    if (!staysActive) child.updateActiveInHierarchy();
    return child;
  }

  /**
   * @internal Adds a new node. It needs no events, cycle checks or activation, because nothing refers to it
   * yet.
   */
  _attachChild(child: Node) {
    (this.children as Node[]).push(child);
    child._parent = this;
    this.markDirty(Dirty.children);
  }

  /** Moves to another parent without moving on the screen. */
  moveToParent(parent: Node, index?: number) {
    const position = this.worldPosition;
    const outer = this._parent?.getWorldMatrix();
    const target = parent.getWorldMatrix();
    parent.addChild(this, index);
    if (outer) {
      const from = decompose(outer);
      const to = decompose(target);
      const mirror = from.mirror * to.mirror;
      this.setScale((this._scaleX * mirror * from.x) / to.x, (this._scaleY * from.y) / to.y);
      this.angle = to.mirror * (from.angle - to.angle) + mirror * this._angle;
    }
    this.worldPosition = position;
  }

  removeFromParent() {
    this.detach(false);
  }

  destroyAllChildren() {
    for (const child of [...this.children]) child.destroy();
  }

  destroy() {
    if (!this.isValid) return;
    this._isSceneRoot = false;
    this.detach(false);
    // Disable the whole subtree before any of it is destroyed.
    this.updateActiveInHierarchy();
    this.destroyTree();
  }

  /** Runs once for each destroyed node, whether it is destroyed itself or with a parent. */
  protected destroyTree() {
    if (!this.isValid) return;
    this.destroyChildren();
    for (const component of [...this.components]) component.destroy();
    // Destroy the children again, because an `onDestroy` that looks for a removed child may have created a
    // new one.
    this.destroyChildren();
    this.isValid = false;
    this._activeInHierarchy = false;
    this.emitter.clear();
    scheduler.unscheduleAll(this);
  }

  private destroyChildren() {
    const children = this.children as Node[];
    for (let child = children.shift(); child; child = children.shift()) {
      child._parent = undefined;
      child.destroyTree();
    }
  }

  private detach(staysActive: boolean) {
    const parent = this._parent;
    if (!parent) return;
    const siblings = parent.children as Node[];
    siblings.splice(siblings.indexOf(this), 1);
    this._parent = undefined;
    parent.markDirty(Dirty.children);
    if (!staysActive) this.updateActiveInHierarchy();
    parent.emitter.emit(NodeEvent.childRemoved, this);
  }

  isAncestorOf(node: Node) {
    for (let up = node._parent; up; up = up._parent) if (up === this) return true;
    return false;
  }

  getChildByName(name: string): Node | undefined {
    for (const child of this.children) if (child.name === name) return child;
    return undefined;
  }

  /** Returns the node at a path of child names, joined by dots. */
  find(path: string): Node | undefined {
    let node: Node | undefined = this;
    for (const name of path.split(".")) {
      if (!node) return undefined;
      if (name !== "") node = node.getChildByName(name);
    }
    return node;
  }

  /** Names from the root down to this node, joined by dots. */
  get path(): string {
    return this._parent ? `${this._parent.path}.${this.name}` : this.name;
  }

  // Active

  get active() {
    return this._active;
  }

  set active(value: boolean) {
    if (this._active === value) return;
    this._active = value;
    this.markDirty(Dirty.active);
    this.updateActiveInHierarchy();
    this.notifyParent();
  }

  /** Whether this node and all nodes above it are active, in the running scene or kept across scenes. */
  get activeInHierarchy() {
    return this._activeInHierarchy;
  }

  /** @internal Enables or disables components after this node or one above it has changed. */
  updateActiveInHierarchy() {
    const isActive =
      this.isValid && this._active && (this._isSceneRoot || (this._parent?._activeInHierarchy ?? false));
    if (isActive === this._activeInHierarchy) return;
    this._activeInHierarchy = isActive;
    this.activeChange = getVisibilityFromNow();
    // Redraw, because components may have been disabled while the node was inactive.
    if (isActive && this._view) this.markDirty(Dirty.visual);
    for (const component of [...this.components]) {
      if (this._activeInHierarchy !== isActive) return;
      if (isActive) enableComponent(component);
      else disableComponent(component);
    }
    for (const child of [...this.children]) {
      if (this._activeInHierarchy !== isActive) return;
      if (child._parent === this) child.updateActiveInHierarchy();
    }
  }

  // Components

  getComponent<T extends Component>(key: ComponentKey<T>): T | undefined {
    const cls = typeof key === "string" ? findComponentClass(key) : key;
    if (!cls) return undefined;
    for (const component of this.components) if (component instanceof cls) return component as T;
    return undefined;
  }

  getComponents<T extends Component>(key: ComponentKey<T>): T[] {
    const cls = typeof key === "string" ? findComponentClass(key) : key;
    return cls ? (this.components.filter((component) => component instanceof cls) as T[]) : [];
  }

  /** Returns the first matching component on this node or below it. */
  getComponentInChildren<T extends Component>(key: ComponentKey<T>): T | undefined {
    const component = this.getComponent(key);
    if (component) return component;
    for (const child of this.children) {
      const found = child.getComponentInChildren(key);
      if (found) return found;
    }
    return undefined;
  }

  getComponentsInChildren<T extends Component>(key: ComponentKey<T>, found: T[] = []): T[] {
    found.push(...this.getComponents(key));
    for (const child of this.children) child.getComponentsInChildren(key, found);
    return found;
  }

  /** Adds a component. The values apply only to this instance, and are set before it loads. */
  addComponent<T extends Component>(key: ComponentKey<T>, values?: Record<string, unknown>): T {
    const cls = (typeof key === "string" ? findComponentClass(key) : key) as (new () => T) | undefined;
    if (!cls)
      throw new Error(`unknown component "${String(key)}" for node "${this.path}": is its class imported?`);
    const added = new cls();
    this._attachComponent(added);
    if (values) {
      added._valueKeys = Object.keys(values);
      Object.assign(added, values);
    }
    if (this._activeInHierarchy) enableComponent(added);
    return added;
  }

  /** @internal Attaches a component without starting it. */
  _attachComponent(component: Component) {
    component.node = this;
    (this.components as Component[]).push(component);
    this.markDirty(Dirty.visual);
  }

  /** @internal */
  _detachComponent(component: Component) {
    const components = this.components as Component[];
    const index = components.indexOf(component);
    if (index >= 0) components.splice(index, 1);
    this.markDirty(Dirty.visual);
  }

  // Transform

  get x() {
    return this._x;
  }

  set x(value: number) {
    this.setPosition(value, this._y);
  }

  get y() {
    return this._y;
  }

  set y(value: number) {
    this.setPosition(this._x, value);
  }

  get position(): Point {
    return { x: this._x, y: this._y };
  }

  set position(point: Point) {
    this.setPosition(point.x, point.y);
  }

  setPosition(x: number, y: number) {
    if (x === this._x && y === this._y) return;
    this._x = x;
    this._y = y;
    this.markDirty(Dirty.transform);
    if (this.emitter.hasListeners(NodeEvent.position)) this.emitter.emit(NodeEvent.position, this);
  }

  get scaleX() {
    return this._scaleX;
  }

  set scaleX(value: number) {
    this.setScale(value, this._scaleY);
  }

  get scaleY() {
    return this._scaleY;
  }

  set scaleY(value: number) {
    this.setScale(this._scaleX, value);
  }

  /** Scale of both axes. Returns the x axis's scale if they differ. */
  get scale() {
    return this._scaleX;
  }

  set scale(value: number) {
    this.setScale(value, value);
  }

  setScale(x: number, y = x) {
    if (x === this._scaleX && y === this._scaleY) return;
    this._scaleX = x;
    this._scaleY = y;
    this.markDirty(Dirty.transform);
    if (this.emitter.hasListeners(NodeEvent.scale)) this.emitter.emit(NodeEvent.scale, this);
  }

  get angle() {
    return this._angle;
  }

  set angle(value: number) {
    if (value === this._angle) return;
    this._angle = value;
    this.markDirty(Dirty.transform);
  }

  get width() {
    return this._width;
  }

  set width(value: number) {
    this.setSize(value, this._height);
  }

  get height() {
    return this._height;
  }

  set height(value: number) {
    this.setSize(this._width, value);
  }

  setSize(width: number, height: number) {
    if (width === this._width && height === this._height) return;
    this._width = width;
    this._height = height;
    this.onResized();
  }

  get anchorX() {
    return this._anchorX;
  }

  get anchorY() {
    return this._anchorY;
  }

  setAnchor(x: number, y: number) {
    if (x === this._anchorX && y === this._anchorY) return;
    this._anchorX = x;
    this._anchorY = y;
    this.onResized();
  }

  private onResized() {
    this.markDirty(Dirty.visual);
    if (this.emitter.hasListeners(NodeEvent.size)) this.emitter.emit(NodeEvent.size, this);
    this.notifyParent();
  }

  private notifyParent() {
    const parentEmitter = this._parent?.emitter;
    if (parentEmitter?.hasListeners(NodeEvent.childChanged)) parentEmitter.emit(NodeEvent.childChanged, this);
  }

  /** 0 to 255. Applies to the node and everything below it. */
  get opacity() {
    return this._opacity;
  }

  set opacity(value: number) {
    const clamped = Math.max(0, Math.min(255, value));
    if (clamped === this._opacity) return;
    this._opacity = clamped;
    this.markDirty(Dirty.opacity);
  }

  /** Layer as a bit. The first camera with this bit in its mask shows the node. */
  get layer() {
    return this._layer;
  }

  set layer(value: number) {
    if (value === this._layer) return;
    this._layer = value;
    this.markDirty(Dirty.layer);
  }

  // Scene coordinates

  getLocalMatrix(): Matrix {
    if (this._angle === 0) return { a: this._scaleX, b: 0, c: 0, d: this._scaleY, tx: this._x, ty: this._y };
    const radians = (this._angle * Math.PI) / 180;
    const cos = Math.cos(radians);
    const sin = Math.sin(radians);
    return {
      a: cos * this._scaleX,
      b: sin * this._scaleX,
      c: -sin * this._scaleY,
      d: cos * this._scaleY,
      tx: this._x,
      ty: this._y,
    };
  }

  getWorldMatrix(): Matrix {
    const local = this.getLocalMatrix();
    return this._parent ? multiply(this._parent.getWorldMatrix(), local) : local;
  }

  toWorld(x: number, y: number): Point {
    return transformPoint(this.getWorldMatrix(), x, y);
  }

  /** Converts scene coordinates to local ones. The result is infinite if the node's scale is 0. */
  toLocal(x: number, y: number): Point {
    return (
      inverseTransformPoint(this.getWorldMatrix(), x, y) ?? {
        x: Number.POSITIVE_INFINITY,
        y: Number.POSITIVE_INFINITY,
      }
    );
  }

  get worldPosition(): Point {
    return this._parent ? this._parent.toWorld(this._x, this._y) : this.position;
  }

  set worldPosition(point: Point) {
    const local = this._parent ? this._parent.toLocal(point.x, point.y) : point;
    // Keep the position if the parent's scale is 0, because it then has no local coordinates.
    if (Number.isFinite(local.x) && Number.isFinite(local.y)) this.position = local;
  }

  /** The node's rectangle in its local coordinates. */
  get box(): Rect {
    return {
      x: -this._anchorX * this._width,
      y: -this._anchorY * this._height,
      width: this._width,
      height: this._height,
    };
  }

  /** Axis-aligned bounding box of the node's rectangle, in scene coordinates. */
  get worldBox(): Rect {
    const { x, y, width, height } = this.box;
    const matrix = this.getWorldMatrix();
    const corners = [
      transformPoint(matrix, x, y),
      transformPoint(matrix, x + width, y),
      transformPoint(matrix, x, y + height),
      transformPoint(matrix, x + width, y + height),
    ];
    const xs = corners.map((corner) => corner.x);
    const ys = corners.map((corner) => corner.y);
    const left = Math.min(...xs);
    const low = Math.min(...ys);
    return { x: left, y: low, width: Math.max(...xs) - left, height: Math.max(...ys) - low };
  }

  // Events

  on(event: string, listener: Listener, owner?: unknown) {
    this.emitter.on(event, listener, owner);
  }

  once(event: string, listener: Listener, owner?: unknown) {
    this.emitter.once(event, listener, owner);
  }

  off(event: string, listener?: Listener, owner?: unknown) {
    this.emitter.off(event, listener, owner);
  }

  offOwner(owner: unknown) {
    this.emitter.offOwner(owner);
  }

  emit(event: string, ...args: unknown[]) {
    this.emitter.emit(event, ...args);
  }

  hasListener(event: string) {
    return this.emitter.hasListeners(event);
  }

  /** Marks a change for the next rendered frame. */
  markDirty(flags: number) {
    if (this._dirty === 0) changedNodes.push(this);
    this._dirty |= flags;
  }
}

/** Splits a matrix into scale, rotation and mirroring (left to right, before the rotation). */
function decompose({ a, b, c, d }: Matrix) {
  const mirror = a * d - b * c < 0 ? -1 : 1;
  return {
    mirror,
    // Use 1 instead of 0, because a parent's scale of 0 must not change the child's scale for good.
    x: Math.hypot(a, b) || 1,
    y: Math.hypot(c, d) || 1,
    angle: (Math.atan2(b * mirror, a * mirror) * 180) / Math.PI,
  };
}
