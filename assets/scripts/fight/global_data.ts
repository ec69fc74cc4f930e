import type { Camera } from "#engine/widgets/camera";

/** The two cameras of the hall, for the parts of the fight's picture. */
export const GlobalData = {
  UICamera: undefined as Camera | undefined,
  FightCamera: undefined as Camera | undefined,
  /** Off behind windows that cover everything: the fight goes on unseen. */
  FightCameraVisibility: true,
};
