/** What happened to a followed value. */
export enum ObsOpt {
  /** There was nothing: false, 0, an empty text or no value. */
  Add = 0,
  Delete = 1,
  Update = 2,
  /** No change: the value is told again. */
  Refresh = 3,
}

/** How long a binding lives. */
export enum BindType {
  /** Until its screen hides. */
  Once = 0,
  /** Until its owner is destroyed. */
  Retain = 1,
  OnceInit = 2,
  OnceRelease = 3,
}
