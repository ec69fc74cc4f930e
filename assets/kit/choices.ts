import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, sprite } from "./build";
import { type ButtonColor, pressable } from "./buttons";
import { row } from "./panels";
import { outlined, texts } from "./text";

const KIT = "images/kit/";

/** One of several ways to go on: its sign on a coloured disc, then its words. A sign is a picture or a letter. */
export function choice(
  name: string,
  text: string,
  options: NodeOptions & { color?: ButtonColor; letter?: string; icon?: string; labelName?: string } = {},
): NodeData {
  const { color = "blue", letter, icon, labelName = "name:lab", ...place } = options;
  const { width = 440, height = 104 } = place;
  return row(name, { ...place, width, height, components: [pressable(0.96)] }, [
    sprite("disc", `${KIT}round_${color}`, { left: 20, width: 68, height: 68 }, [
      ...(icon ? [sprite("icon", icon, { width: 56, height: 56, y: 3 })] : []),
      ...(letter ? [label("letter", letter, outlined(38), { y: 4 })] : []),
    ]),
    label(labelName, text, texts.heading, { left: 110, width: width - 190, height: 44 }),
    sprite("arrow", "images/icon/arrow_right", { right: 20, width: 40, height: 40 }),
  ]);
}
