import type { NodeData } from "#engine/prefab";
import { KIT_FOLDER, label, type NodeOptions, node, sprite } from "./build";
import type { ButtonColor } from "./buttons";
import { pressable } from "./buttons";
import { badge } from "./panels";
import { outlined } from "./text";

/** Height of each further line of the name. */
const LINE_HEIGHT = 20;

/**
 * A button that opens a feature: an icon on a colored disc, with its name below. The button is "inner:but",
 * its badge "inner:but.redpoint".
 */
export function featureButton(
  name: string,
  icon: string,
  text: string,
  options: NodeOptions & {
    color?: ButtonColor;
    labelName?: string;
    labelWidth?: number;
    /** Maximum number of lines of the name. */
    lines?: number;
    extra?: NodeData[];
  } = {},
): NodeData {
  const {
    color = "blue",
    labelName = "name:lab",
    labelWidth = 92,
    lines = 1,
    extra = [],
    ...nodeOptions
  } = options;
  const extraHeight = (lines - 1) * LINE_HEIGHT;
  return node(name, { width: 84, height: 82 + extraHeight, ...nodeOptions }, [
    sprite(
      "inner:but",
      `${KIT_FOLDER}round_${color}`,
      { width: 64, height: 64, y: 6 + extraHeight / 2, components: [pressable(0.92)] },
      [
        sprite("icon:spr", icon, { width: 56, height: 56, y: 4 }),
        label(labelName, text, outlined(20), {
          y: -30 - extraHeight / 2,
          width: labelWidth,
          height: 26 + extraHeight,
          lineHeight: LINE_HEIGHT,
          alignY: "top",
          overhangs: true,
        }),
        badge("redpoint", { x: 26, y: 26, width: 30, height: 30, active: false }),
        ...extra,
      ],
    ),
  ]);
}

/** An entry of a menu: an icon on a disc, with its name in one or two lines below. */
export function menuEntry(
  name: string,
  icon: string,
  text: string,
  options: NodeOptions & { color?: ButtonColor; extra?: NodeData[] } = {},
): NodeData {
  const { color = "blue", extra = [], width = 148, height = 132, components = [], ...nodeOptions } = options;
  return node(name, { ...nodeOptions, width, height, components: [pressable(), ...components] }, [
    sprite("disc", `${KIT_FOLDER}round_${color}`, { top: 0, width: 80, height: 80 }),
    sprite("icon:spr", icon, { top: 4, width: 68, height: 68 }),
    label("name:lab", text, "label", { bottom: 0, width: width - 6, height: 50, alignY: "top" }),
    ...extra,
  ]);
}
