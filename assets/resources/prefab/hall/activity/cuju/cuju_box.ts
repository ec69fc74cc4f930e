import { label, node, part, sprite } from "#kit/build";
import { button, payable } from "#kit/buttons";
import { outlined } from "#kit/text";

const DOOR_SIZE = { width: 120, height: 120 };
const confetti = { flight: { speed: [160, 520], size: [12, 22], life: [0.5, 1], spread: 220 } };

/** A door in the Sky City, with a prize behind it. */
export default () =>
  node("cuju_box", DOOR_SIZE, [
    sprite("door", "images/hall/activity/cuju/door_closed", { ...DOOR_SIZE, components: [payable()] }),
    node("prize", { y: -8, width: 80, height: 80, active: false }, [
      sprite("icon", "", { y: 6, width: 74, height: 74 }),
      label("count", "", outlined(21), { y: -34, width: 96, height: 28 }),
    ]),
    node("effect", { components: [part("gravity_comp", confetti)] }),
    button("next:but", "green", "i18n_171", { y: -50, width: 160, height: 56, size: 21, active: false }),
  ]);
