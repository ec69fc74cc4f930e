import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

/**
 * Button that opens the season pass, in the style of the hall's other buttons. Each season has its own icon.
 */
export default () =>
  node("battlepass_entrance", { width: 84, height: 102 }, [
    sprite(
      "inner:but",
      "images/kit/round_purple",
      { width: 64, height: 64, y: 16, components: [pressable(0.92)] },
      [
        sprite("icon", "images/icon/battle_pass", { y: 6, width: 56, height: 63 }),
        badge("red", { x: 26, y: 26, width: 30, height: 30, active: false }),
      ],
    ),
    // The text is just wide enough for the days, so that the hours move to the next line together with their
    // unit.
    label("time:lab", "", outlined(20), { y: -25, width: 70, height: 46, alignY: "top", lineHeight: 20 }),
  ]);
