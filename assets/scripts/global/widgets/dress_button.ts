import type { Button } from "#engine/widgets/button";
import type { ButtonColor } from "#kit/buttons";
import { GF } from "#scripts/global/facts/global_functions";

/** Gives a button another face; the pressed one lies beside it. */
export function dressButton(button: Button, up: string) {
  if (button.looks?.up === up) return;
  button.looks = { up, down: `${up}_down`, off: "images/kit/button_grey" };
  GF.setTexture(button.node, up);
}

/** In its colour it does it now; grey is not yet, and a tap still tells why. */
export const showReady = (button: Button, isReady: boolean, color: ButtonColor = "green") =>
  dressButton(button, `images/kit/button_${isReady ? color : "grey"}`);
