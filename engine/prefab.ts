import { Component, type ComponentName, findComponentClass } from "./component";
import { Node } from "./node";

/**
 * A component as plain data. References in its values are replaced by the nodes or components that they refer
 * to.
 */
export interface ComponentData {
  type: ComponentName;
  values?: Record<string, unknown>;
}

/** A node as plain data. Properties that are left out keep the node's default. */
export interface NodeData {
  name: string;
  active?: boolean;
  x?: number;
  y?: number;
  width?: number;
  height?: number;
  anchorX?: number;
  anchorY?: number;
  scaleX?: number;
  scaleY?: number;
  angle?: number;
  opacity?: number;
  layer?: number;
  components?: ComponentData[];
  children?: NodeData[];
}

/** Refers to a node below the component's own node, or below the prefab's root with a leading "^". */
export interface Reference {
  $ref: string;
  /** Name of a component to take from that node. */
  component?: ComponentName;
}

export function ref(path: string, component?: ComponentName): Reference {
  return { $ref: path, component };
}

/** A prefab, loaded by path or contained in a component's values, such as the cell of a list. */
export class Prefab {
  constructor(
    readonly data: NodeData,
    readonly path = "",
  ) {}
}

/** A value that refers to nodes of the prefab, set once all of them have been built. */
interface LateValue {
  target: Component;
  key: string;
  value: unknown;
}

/** Builds the nodes of a prefab. Their components load when the nodes are put under an active parent. */
export function instantiate(prefab: Prefab | NodeData): Node {
  const data = prefab instanceof Prefab ? prefab.data : prefab;
  const lateValues: LateValue[] = [];
  const root = buildNode(data, lateValues);
  for (const { target, key, value } of lateValues)
    (target as unknown as Record<string, unknown>)[key] = replaceDeep(value, (part) =>
      isReference(part) ? resolveReference(part, target.node, root) : part,
    );
  return root;
}

function buildNode(data: NodeData, lateValues: LateValue[]): Node {
  const node = new Node(data.name);
  if (data.x !== undefined || data.y !== undefined) node.setPosition(data.x ?? 0, data.y ?? 0);
  if (data.anchorX !== undefined || data.anchorY !== undefined)
    node.setAnchor(data.anchorX ?? 0.5, data.anchorY ?? 0.5);
  if (data.width !== undefined || data.height !== undefined) node.setSize(data.width ?? 0, data.height ?? 0);
  if (data.scaleX !== undefined || data.scaleY !== undefined)
    node.setScale(data.scaleX ?? 1, data.scaleY ?? 1);
  if (data.angle !== undefined) node.angle = data.angle;
  if (data.opacity !== undefined) node.opacity = data.opacity;
  if (data.layer !== undefined) node.layer = data.layer;
  if (data.active === false) node.active = false;
  if (data.components) for (const part of data.components) addComponent(node, part, lateValues);
  if (data.children) for (const child of data.children) node._attachChild(buildNode(child, lateValues));
  return node;
}

/** How to build a component from its data. Cached, so that each prefab is analyzed only once. */
interface Recipe {
  type: new () => Component;
  keys: string[];
  /**
   * How to set the value of each key: "take" uses it as it is, "copy" copies a list, and "later" waits until
   * the nodes that it refers to have been built.
   */
  ways: ("take" | "copy" | "later")[];
}

const recipes = new WeakMap<ComponentData, Recipe>();

function createRecipe(data: ComponentData): Recipe | undefined {
  const type = findComponentClass(data.type) as (new () => Component) | undefined;
  if (!type) return undefined;
  const values = data.values ?? {};
  const keys = Object.keys(values);
  const ways = keys.map((key) =>
    containsReference(values[key]) ? "later" : Array.isArray(values[key]) ? "copy" : "take",
  );
  const recipe = { type, keys, ways };
  recipes.set(data, recipe);
  return recipe;
}

function addComponent(node: Node, data: ComponentData, lateValues: LateValue[]) {
  const recipe = recipes.get(data) ?? createRecipe(data);
  if (!recipe) {
    console.error(`prefab: unknown component "${data.type}" on node "${node.name}": is its class imported?`);
    return;
  }
  const part = new recipe.type();
  node._attachComponent(part);
  const { values } = data;
  if (!values) return;
  const { keys, ways } = recipe;
  part._valueKeys = keys;
  const target = part as unknown as Record<string, unknown>;
  for (let i = 0; i < keys.length; i++) {
    const key = keys[i];
    const value = values[key];
    if (ways[i] === "take") target[key] = value;
    else if (ways[i] === "copy") target[key] = [...(value as unknown[])];
    else lateValues.push({ target: part, key, value });
  }
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}

function containsReference(value: unknown): boolean {
  if (!Array.isArray(value) && !isRecord(value)) return false;
  return isReference(value) || Object.values(value).some(containsReference);
}

/**
 * Replaces parts of a value, however deep they are nested. The value itself is copied if it is a list,
 * because its component may add to it. Nested lists and objects are only copied if something in them was
 * replaced, because labels share their styles.
 */
function replaceDeep(value: unknown, replace: (part: unknown) => unknown, isNested = false): unknown {
  const replaced = replace(value);
  if (replaced !== value) return replaced;
  if (Array.isArray(value)) {
    const parts = value.map((part) => replaceDeep(part, replace, true));
    return isNested && parts.every((part, i) => part === value[i]) ? value : parts;
  }
  if (!isRecord(value)) return value;
  let copy: Record<string, unknown> | undefined;
  for (const key in value) {
    const part = replaceDeep(value[key], replace, true);
    if (part === value[key]) continue;
    copy ??= { ...value };
    copy[key] = part;
  }
  return copy ?? value;
}

function isReference(value: unknown): value is Reference {
  return typeof value === "object" && value !== null && "$ref" in value;
}

function resolveReference(reference: Reference, owner: Node, root: Node): Node | Component | undefined {
  const startsAtRoot = reference.$ref.startsWith("^");
  const node = (startsAtRoot ? root : owner).find(startsAtRoot ? reference.$ref.slice(1) : reference.$ref);
  if (!node) console.error(`prefab: "${root.name}" has no node "${reference.$ref}" for "${owner.name}"`);
  if (!node || !reference.component) return node;
  const part = node.getComponent(reference.component);
  if (!part) console.error(`prefab: node "${node.name}" has no component "${reference.component}"`);
  return part;
}

/**
 * Copies a node and everything below it, with all components. Of a component's properties, only those in its
 * class's `values` and those set by the prefab or by `addComponent` are copied.
 */
export function copyNode(source: Node): Node {
  const copies = new Map<Node, Node>();
  const copy = copyTree(source, copies);
  for (const [from, to] of copies) {
    from.components.forEach((part, i) => {
      copyValues(part, to.components[i], copies);
    });
  }
  return copy;
}

function copyTree(source: Node, copies: Map<Node, Node>): Node {
  const copy = new Node(source.name);
  copy.setPosition(source.x, source.y);
  copy.setAnchor(source.anchorX, source.anchorY);
  copy.setSize(source.width, source.height);
  copy.setScale(source.scaleX, source.scaleY);
  copy.angle = source.angle;
  copy.opacity = source.opacity;
  copy.layer = source.layer;
  copy.active = source.active;
  for (const part of source.components)
    copy._attachComponent(new (part.constructor as new () => Component)());
  copies.set(source, copy);
  for (const child of source.children) copy._attachChild(copyTree(child, copies));
  return copy;
}

function copyValues(from: Component, to: Component, copies: Map<Node, Node>) {
  const declared = (from.constructor as typeof Component).values;
  const source = from as unknown as Record<string, unknown>;
  const target = to as unknown as Record<string, unknown>;
  to._valueKeys = from._valueKeys;
  to.enabled = from.enabled;
  for (const key of new Set([...declared, ...(from._valueKeys ?? [])]))
    target[key] = replaceDeep(source[key], (part) => findCopy(part, copies));
}

/** Returns the counterpart, in the copy, of a node or component in the source. Other values stay the same. */
function findCopy(value: unknown, copies: Map<Node, Node>): unknown {
  if (value instanceof Node) return copies.get(value) ?? value;
  if (!(value instanceof Component)) return value;
  return copies.get(value.node)?.components[value.node.components.indexOf(value)] ?? value;
}
