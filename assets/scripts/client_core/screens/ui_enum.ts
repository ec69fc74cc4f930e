/** How much of the screen a component covers. Above `FreeFloat`, it hides or dims what is below. */
export enum DisplayType {
  Unknow = 0,
  FreeFloat = 1,
  MaskOpacity = 2,
  FullCover = 3,
}

/** How a view handles touches. `None` lets them through to what is below, the others take them. */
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

/** Animation with which a window opens and closes. */
export enum AnimationType {
  None = 0,
  Scale = 1,
  ScreenBottomInto = 2,
  ScreenTopInto = 3,
  ScreenRightInto = 4,
}

/** Animation key of each `AnimationType`, by its number. */
export const AnimationTypeKeys = [
  "none",
  "scaleOut",
  "screenBottomInto",
  "screenTopInto",
  "screenRightInto",
] as const;
