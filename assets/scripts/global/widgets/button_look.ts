import type { Button } from "#engine/widgets/button";
import type { ButtonColor } from "#kit/buttons";
import { GF } from "#scripts/global/definitions/global_functions";

/** Changes the image of a button. The image for the pressed state has the same path with "_down". */
export function setButtonImage(button: Button, up: string) {
  if (button.looks?.up === up) return;
  button.looks = { up, down: `${up}_down`, off: "images/kit/button_grey" };
  GF.setTexture(button.node, up);
}

/**
 * Shows a button in its color if it can be used now, otherwise in gray. A gray button still reacts to taps,
 * so that the screen can explain why it can't be used.
 */
export const setButtonReady = (button: Button, isReady: boolean, color: ButtonColor = "green") =>
  setButtonImage(button, `images/kit/button_${isReady ? color : "grey"}`);
