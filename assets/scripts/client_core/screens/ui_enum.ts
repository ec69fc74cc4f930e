/** How much of the screen a component covers; above `FreeFloat` it hides what lies below. */
export enum DisplayType {
  Unknow = 0,
  FreeFloat = 1,
  MaskOpacity = 2,
  FullCover = 3,
}

/** Touches go through a `None` window; the others take them. */
export enum TouchMode {
  None = 0,
  Screen = 1,
  Window = 2,
}

/** `Auto` and `Top` bring a screen to the top each time it is shown. */
export enum UIZorderType {
  None = 0,
  Auto = 1,
  Top = 2,
}

/** How a window opens and closes. */
export enum AnimationType {
  None = 0,
  Scale = 1,
  ScreenBottomInto = 2,
  ScreenTopInto = 3,
  ScreenRightInto = 4,
}

/** The animation of each `AnimationType`, by its number. */
export const AnimationTypeKeys = [
  "none",
  "scaleOut",
  "screenBottomInto",
  "screenTopInto",
  "screenRightInto",
] as const;
