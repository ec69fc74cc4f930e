import { Component, type ComponentClass } from "#engine/component";

/** Public fields of a screen that its opener may set. */
export type UIProps = Record<string, unknown>;

/** Gives all instances of a class, and of those that derive from it, these values until they set their own. */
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

/** The root of all components that screens are made of. */
export class UIPropComponent extends Component {}
