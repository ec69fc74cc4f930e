/** Kind of change to an observed value. */
export enum ObsOpt {
  /** The previous value was missing, false, 0 or an empty string. */
  Add = 0,
  Delete = 1,
  Update = 2,
  /** No change: the current value is reported again. */
  Refresh = 3,
}

/** How long a binding lasts. */
export enum BindType {
  /** Until the owner hides, if it is a screen. For other components, the same as `Retain`. */
  Once = 0,
  /** Until its owner is destroyed. */
  Retain = 1,
  /** Same as `Once`. */
  OnceInit = 2,
  /** Same as `Once`. */
  OnceRelease = 3,
}
