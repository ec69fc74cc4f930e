import type { Camera } from "#engine/widgets/camera";

/** The two cameras of the hall, for the parts of the fight's view. */
export const GlobalData = {
  UICamera: undefined as Camera | undefined,
  FightCamera: undefined as Camera | undefined,
  /**
   * False while a window covers the whole screen, except in fights of `ignoreCoverFights`. The fight then
   * continues unseen.
   */
  FightCameraVisibility: true,
};
