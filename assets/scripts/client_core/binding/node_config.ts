import type { Component, ComponentKey } from "#engine/component";
import type { Node } from "#engine/node";

export interface HandlerBinding {
  /** Left out, it is "onClick" or "onCheck" with the field's name behind it. */
  handler?: string;
  /** The method's second argument. Its `clickDelay` says how many seconds taps are held apart. */
  customEventData?: unknown;
}

/** Where a field finds its node, and what else happens there. */
export interface NodeBinding {
  /** Child names joined by "."; "" is the component's own node, "this.field" starts at what that field holds. */
  path?: string;
  /** Several paths, or one with a range as in "item[1-3].icon:spr"; the field gets a list. */
  list?: string | (string | null)[];
  /**
   * What the field gets: a component by class or name, or with `Node` the node itself. Left out, the node's suffix
   * tells: "title:lab" is a label.
   */
  type?: ComponentKey | typeof Node | "Node";
  /** A component that the node gets unless it has it; for a list one for all, or one for each. */
  comp?: ComponentKey | ComponentKey[];
  /** Values for that component. */
  params?: Record<string, unknown> | Record<string, unknown>[];
  /** The node may be missing. */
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
  /** Follows the checks of a toggle, not the taps of a button. */
  check?: boolean;
}

export interface EditRecord {
  node: string;
  handler: string;
  key: "editingDidBegan" | "textChanged" | "editingDidEnded" | "editingReturn";
  customEventData?: unknown;
  optional?: boolean;
}

/** Everything that a component class binds to the nodes of its prefab: fields by name, and three lists. */
export interface NodeConfig {
  clickEvents?: ClickRecord[];
  editEvents?: EditRecord[];
  /** Values for the component itself; `ignoreRedefine` names fields that may hold something before they are bound. */
  params?: { ignoreRedefine?: string[]; [field: string]: unknown };
  [field: string]: unknown;
}

/** A component seen by the names of its fields. */
export type BoundComponent = Component & { className?: string; [field: string]: unknown };
