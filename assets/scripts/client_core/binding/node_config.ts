import type { Component, ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";

export interface HandlerBinding {
  /** Name of the method to call. Default: "onClick" or "onCheck" followed by the field's name. */
  handler?: string;
  /**
   * Second argument of the method. Its `clickDelay` is a number of seconds: after two taps within this time,
   * the button ignores further ones for as long.
   */
  customEventData?: unknown;
}

/** Binds a component's field to a node, and sets up the node. */
export interface NodeBinding<
  Path = string,
  List = string | readonly (string | null)[],
  Type = ComponentKey | typeof Node | "Node" | undefined,
> {
  /**
   * Child names joined by "."; "" is the component's own node, "this.field" starts at the node of that field.
   */
  path?: Path;
  /** Several paths, or one with a range as in "item[1-3].icon:spr". Binds a list to the field. */
  list?: List;
  /**
   * What to bind to the field: a component by class or name, or the node itself with `Node`. By default the
   * node's suffix decides: "title:lab" is a label.
   */
  type?: Type;
  /**
   * Component to add to the node unless it already has it. With `list`: one for all nodes, or one for each.
   */
  comp?: ComponentKey | ComponentKey[];
  /** Values for the component in `comp`. */
  params?: Record<string, unknown> | Record<string, unknown>[];
  /** Whether the node may be missing. */
  optional?: boolean;
  /** The method that the node's button calls. */
  click?: HandlerBinding | boolean;
  /** The method that the node's toggle calls when it is checked or unchecked. */
  check?: HandlerBinding | boolean;
}

export interface ClickRecord {
  node: string;
  handler: string;
  customEventData?: unknown;
  optional?: boolean;
  /** Whether the method is called when a toggle changes, instead of when a button is tapped. */
  check?: boolean;
}

export interface EditRecord {
  node: string;
  handler: string;
  key: "editingDidBegan" | "textChanged" | "editingDidEnded" | "editingReturn";
  customEventData?: unknown;
  optional?: boolean;
}

/** All bindings of a component class to the nodes of its prefab. The other keys are names of fields. */
export interface NodeConfig {
  clickEvents?: ClickRecord[];
  editEvents?: EditRecord[];
  /**
   * Values for the component itself. `ignoreRedefine` lists fields that may already have a value when they
   * are bound.
   */
  params?: { ignoreRedefine?: string[]; [field: string]: unknown };
  [field: string]: unknown;
}

/** Component whose fields can be accessed by name. */
export type BoundComponent = Component & { className?: string; [field: string]: unknown };
