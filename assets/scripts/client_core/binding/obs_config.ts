import type { BindType } from "./obs_enum";

/** A value that a field or method of a component observes. */
export interface DeclaredBinding {
  /**
   * Name of the field or method. A method is called with each change. The node in a field is visible while
   * the value is truthy.
   */
  name: string;
  /** The data object, the name of a service, or `$this` for the component itself. */
  source: object | string;
  /** Path of the value. */
  key: string;
  /**
   * How long the binding lasts. Default: until the component is destroyed, because components bind only once.
   */
  type?: BindType;
  /**
   * Index of the class's binding that this one replaces. Only used by changes from the remote configuration.
   */
  replaceIdx?: number;
}

export interface BindingConfig {
  config: DeclaredBinding[];
}
