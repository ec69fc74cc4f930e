import type { Node } from "./node";
import { reportError, scheduler } from "./scheduler";

// biome-ignore lint/suspicious/noExplicitAny: any component class can be asked for
export type ComponentClass<T extends Component = Component> = abstract new (...args: any[]) => T;

/**
 * All registered classes by their names. A build, `npm test` or `npm run types` generates the list from the
 * `@component(...)` decorators.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by that list
export interface ComponentNames {}
/** Name of a registered component. Any string is allowed while the list hasn't been generated. */
export type ComponentName = [keyof ComponentNames] extends [never] ? string : keyof ComponentNames;
export type ComponentKey<T extends Component = Component> = ComponentName | ComponentClass<T>;

const classesByName = new Map<string, ComponentClass>();
const namesByClass = new Map<ComponentClass, ComponentName>();

/** Registers a component class under the name by which prefabs refer to it. */
export function component(name: string) {
  return <C extends ComponentClass>(cls: C) => {
    const registered = classesByName.get(name);
    if (registered && registered !== cls)
      console.warn(`component "${name}" is registered twice, using the last one`);
    classesByName.set(name, cls);
    namesByClass.set(cls, name as ComponentName);
  };
}

export function findComponentClass(name: string): ComponentClass | undefined {
  return classesByName.get(name);
}

/** Returns the registered name of a class, or of its nearest registered parent class. */
export function getComponentName(cls: ComponentClass): ComponentName {
  for (let c: unknown = cls; typeof c === "function"; c = Object.getPrototypeOf(c)) {
    const name = namesByClass.get(c as ComponentClass);
    if (name) return name;
  }
  return cls.name as ComponentName;
}

export function isComponentClass(value: unknown): value is ComponentClass {
  return typeof value === "function" && value.prototype instanceof Component;
}

/**
 * Behavior of a node. Life cycle: constructor, values from the prefab, `onLoad`, `onEnable`, `start` (before
 * the first update), `update`, `lateUpdate`, `onDisable`, `onDestroy`. A component that never became active
 * gets neither `onLoad` nor `onDestroy`.
 */
export class Component {
  /** Names of the properties that are copied with the component. */
  static readonly values: readonly string[] = [];

  declare node: Node;
  isValid = true;
  private _enabled = true;
  /** @internal */
  _isLoaded = false;
  /** @internal */
  _isRunning = false;
  /** @internal */
  _started = false;
  private isDestroying = false;
  /**
   * @internal Names of the properties set by the prefab or by `addComponent`, which are copied with the
   * component.
   */
  _valueKeys: readonly string[] | undefined = undefined;

  get enabled() {
    return this._enabled;
  }

  set enabled(value: boolean) {
    if (this._enabled === value) return;
    this._enabled = value;
    if (!this.node?.activeInHierarchy) return;
    if (value) enableComponent(this);
    else disableComponent(this);
  }

  get enabledInHierarchy() {
    return this._isRunning;
  }

  onLoad() {}
  onEnable() {}
  start() {}
  update(_seconds: number) {}
  lateUpdate(_seconds: number) {}
  onDisable() {}
  onDestroy() {}

  getComponent<T extends Component>(key: ComponentKey<T>): T | undefined {
    return this.node.getComponent(key);
  }

  addComponent<T extends Component>(key: ComponentKey<T>, values?: Record<string, unknown>): T {
    return this.node.addComponent(key, values);
  }

  schedule(callback: (seconds: number) => void, interval = 0, repeat?: number, delay?: number) {
    scheduler.schedule(this, callback, { interval, repeat, delay });
  }

  scheduleOnce(callback: (seconds: number) => void, delay = 0) {
    scheduler.once(this, callback, delay);
  }

  unschedule(callback: (seconds: number) => void) {
    scheduler.unschedule(this, callback);
  }

  unscheduleAll() {
    scheduler.unscheduleAll(this);
  }

  destroy() {
    // Ignore nested calls, because `onDisable` and `onDestroy` may destroy the node again.
    if (this.isDestroying) return;
    this.isDestroying = true;
    if (this._isRunning) disableComponent(this);
    if (this._isLoaded) callHook(this, "onDestroy");
    this.isValid = false;
    scheduler.unscheduleAll(this);
    this.node?.offOwner(this);
    this.node?._detachComponent(this);
  }
}

function callHook(target: Component, hook: "onLoad" | "onEnable" | "start" | "onDisable" | "onDestroy") {
  try {
    target[hook]();
  } catch (error) {
    reportError(error);
  }
}

const notStartedComponents: Component[] = [];
const updating = new Set<Component>();
const lateUpdating = new Set<Component>();

/** @internal Enables a component of an active node. Calls its `onLoad` the first time. */
export function enableComponent(target: Component) {
  if (!target.isValid || !target.enabled || target._isRunning) return;
  if (!target._isLoaded) {
    target._isLoaded = true;
    callHook(target, "onLoad");
    // Stop if `onLoad` has hidden or destroyed the node.
    if (!target.isValid || !target.enabled || !target.node.activeInHierarchy || target._isRunning) return;
  }
  target._isRunning = true;
  if (!target._started) notStartedComponents.push(target);
  if (target.update !== Component.prototype.update) updating.add(target);
  if (target.lateUpdate !== Component.prototype.lateUpdate) lateUpdating.add(target);
  callHook(target, "onEnable");
}

/** @internal */
export function disableComponent(target: Component) {
  if (!target._isRunning) return;
  target._isRunning = false;
  updating.delete(target);
  lateUpdating.delete(target);
  callHook(target, "onDisable");
}

/** @internal Calls `start` on components that have become active since the last frame. */
export function startComponents() {
  if (notStartedComponents.length === 0) return;
  for (const target of notStartedComponents.splice(0)) {
    if (target._started || !target._isRunning) continue;
    target._started = true;
    callHook(target, "start");
  }
}

/** @internal */
export function updateComponents(seconds: number) {
  for (const target of updating) {
    try {
      if (target._started) target.update(seconds);
    } catch (error) {
      reportError(error);
    }
  }
}

/** @internal */
export function lateUpdateComponents(seconds: number) {
  for (const target of lateUpdating) {
    try {
      if (target._started) target.lateUpdate(seconds);
    } catch (error) {
      reportError(error);
    }
  }
}

/** Returns the number of components that are updated in each frame. Tests use it to find leaks. */
export function countUpdatedComponents() {
  return updating.size + lateUpdating.size;
}
