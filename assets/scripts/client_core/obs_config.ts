/** One followed value of a component class. */
export interface ObsEntry {
  /** The field or method that follows. */
  name: string;
  [key: string]: unknown;
}

export interface ObsConfig {
  config: ObsEntry[];
}
