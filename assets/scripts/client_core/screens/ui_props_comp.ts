import { Component, type ComponentClass } from "#engine/component";

/** Public fields of a screen that its opener may set. */
export type UIProps = Record<string, unknown>;

/** Sets the default values of fields for a class and its subclasses. */
export function RegisterUIProps(target: ComponentClass, defaults: UIProps) {
  for (const [name, value] of Object.entries(defaults)) {
    Object.defineProperty(target.prototype, name, {
      value,
      writable: true,
      enumerable: true,
      configurable: true,
    });
  }
}

/** Root class of `BaseComponent`, and so of all screens. */
export class UIPropComponent extends Component {}
