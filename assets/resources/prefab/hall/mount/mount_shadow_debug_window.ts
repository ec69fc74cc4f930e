import { field } from "#kit/bars";
import { label, nineSlice, node } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { popUp } from "#kit/windows";

const INPUT_NAMES = ["offsetY", "width", "offsetX", "scale"];

export default () =>
  popUp("mount_shadow_debug_window", "i18n_12293", { width: 640, height: 800 }, [
    label("name:lab", "", "heading", { top: 60, width: 500 }),
    nineSlice("shadow", "images/kit/pill", { width: 120, height: 26, opacity: 120 }),
    node("mount", { y: 20 }),
    roundButton("left:but", "back", { x: -250, y: 120 }),
    roundButton("right:but", "next", { x: 250, y: 120 }),
    ...INPUT_NAMES.flatMap((name, index) => {
      const x = index % 2 === 0 ? -146 : 146;
      const y = index < 2 ? -150 : -280;
      return [
        label(name, name, "quiet", { x, y: y + 54, width: 260 }),
        field(`${name}:edi`, "0", { x, y, width: 260, maxLength: 8 }),
      ];
    }),
  ]);
