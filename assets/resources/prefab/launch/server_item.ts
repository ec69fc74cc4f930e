import { KIT_FOLDER, label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { textStyles } from "#kit/text";
import line from "./server_line";

const SIZE = { width: 416, height: 132 };

/** A label with a colored dot, which shows that a server is new or full, for example. */
const mark = (name: string, text: string, color: string) =>
  node(name, { left: 20, bottom: 24, width: 150, height: 32, active: false }, [
    sprite("dot", `${KIT_FOLDER}round_${color}`, { left: 0, width: 24, height: 24 }),
    label("text:lab", text, textStyles.quiet, { left: 32, width: 118, height: 30 }),
  ]);

export default () =>
  node("server_item", { ...SIZE, components: [pressable(0.97)] }, [
    label("name:lab", "i18n_342", textStyles.strong, { left: 20, top: 26, width: 180, height: 36 }),
    mark("current", "i18n_31030005", "yellow"),
    mark("new", "i18n_344", "green"),
    mark("full", "i18n_345", "red"),
    node("player", { right: 16, width: 196, height: 100 }, [
      node("head", { left: 0, width: 80, height: 80 }),
      nineSlice("pill", `${KIT_FOLDER}pill`, { right: 0, width: 112, height: 40 }),
      label("power:lab", "1.28M", textStyles.brightSmall, { right: 8, width: 96, height: 32 }),
    ]),
    node("nobody", { right: 16, width: 196, height: 40, active: false }, [
      label("text:lab", "i18n_343", textStyles.quiet, { width: 196, height: 34, align: "right" }),
    ]),
    { ...line(), y: -SIZE.height / 2 },
  ]);
