import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, sprite } from "./build";
import { type ButtonColor, pressable } from "./buttons";

/** One of the things on a menu: a picture on a disc, its name in one or two lines below. */
export function menuEntry(
  name: string,
  icon: string,
  text: string,
  options: NodeOptions & { color?: ButtonColor; extra?: NodeData[] } = {},
): NodeData {
  const { color = "blue", extra = [], width = 148, height = 132, ...place } = options;
  return node(name, { ...place, width, height, components: [pressable()] }, [
    sprite("disc", `images/kit/round_${color}`, { top: 0, width: 80, height: 80 }),
    sprite("icon:spr", icon, { top: 4, width: 68, height: 68 }),
    label("name:lab", text, "label", { bottom: 0, width: width - 6, height: 50, alignY: "top" }),
    ...extra,
  ]);
}
