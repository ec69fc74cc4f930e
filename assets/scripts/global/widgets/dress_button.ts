import type { Button } from "#engine/widgets/button";
import { GF } from "#scripts/global/facts/global_functions";

/** Gives a button another face; the pressed one lies beside it. */
export function dressButton(button: Button, up: string) {
  if (button.looks?.up === up) return;
  button.looks = { up, down: `${up}_down`, off: "images/kit/button_grey" };
  GF.setTexture(button.node, up);
}
