import type { BindType } from "./obs_enum";

/** One value that a component's field or method follows. */
export interface ObsEntry {
  /** A method is called with each change; a node is shown while the value is truthy. */
  name: string;
  /** The data object, the name of a service, or `$this` for the component itself. */
  source: object | string;
  /** Path of the value. */
  key: string;
  /** Components bind once in their life, so these stay until its end unless told otherwise. */
  type?: BindType;
  /** In a change of a class's bindings: the place of the one that it replaces. */
  replaceIdx?: number;
}

export interface ObsConfig {
  config: ObsEntry[];
}
