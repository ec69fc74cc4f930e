import { label, node, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card, newTag } from "#kit/panels";

const SIZE = { width: 220, height: 250 };

/** A gloop on its card. If its quality is high, the light behind the card has the quality's color. */
export default () =>
  node("role_receive_item", SIZE, [
    sprite("bg2", "images/common/glow", { width: 400, height: 400 }),
    sprite("bg1", "images/common/glow", { width: 300, height: 300, opacity: 110 }),
    card("card", SIZE),
    skeleton("role", "", { y: -50, scale: 0.95 }),
    sprite("quality", "", { x: -78, y: 96, scale: 0.85 }),
    label("role:lab", "", "strong", { y: -92, width: 196, height: 34 }),
    newTag("new", { x: 74, y: 106, active: false }),
    node("btn", { ...SIZE, components: [pressable()] }),
  ]);
