import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { roundButton, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined, textStyles } from "#kit/text";
import { passButton } from "./parts";

/**
 * Position and size of the season's image. It shows a pedestal for the gloop, and below that a plate for its
 * name.
 */
const IMAGE_AREA = { y: 60, width: 648, height: 768 };
const PEDESTAL_Y = -122;
const PLATE_Y = -241;

export default () =>
  node("battlepass_role_pop_window", DESIGN_SIZE, [
    sprite("bg", "", IMAGE_AREA),
    node("role", { y: PEDESTAL_Y }),
    node("ui", DESIGN_SIZE, [
      node("layout", { y: 322, width: 420, height: 66, components: [rowLayout(10)] }, [
        label("qualityTitle:lab", "", outlined(34, palette.brightYellow)),
        sprite("quality", "", { width: 100, height: 60 }),
      ]),
      label("name:lab", "", textStyles.heading, { y: PLATE_Y, width: 500, height: 64 }),
      passButton("buyPass:but", { y: -420, width: 330, height: 116 }, [
        { name: "name:lab", text: "", size: 32, y: 24 },
        { name: "price:lab", text: "", size: 32, y: -16 },
      ]),
      roundButton("help_btn:but", "info", { x: -276, y: 396 }),
      roundButton("close:but", "close", { x: 290, y: 410 }),
    ]),
  ]);
