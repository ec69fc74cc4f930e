import { node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";

/** A chest under a balloon, small enough for the sky. All of it can be tapped, because it moves. */
export default () =>
  node("fly_box_item", { y: 330 }, [
    node("box", { active: false, scale: 0.62 }, [
      node("bob", {}, [
        sprite("glow", "images/common/glow", { y: -6, width: 170, height: 170 }),
        sprite("balloon", "images/event/balloon", { y: 62, width: 74, height: 106 }),
        node("chest:but", { y: 20, width: 130, height: 190, components: [pressable()] }, [
          sprite("chest", "images/event/chest_6_closed", { y: -40, width: 116, height: 86 }),
        ]),
      ]),
    ]),
  ]);
