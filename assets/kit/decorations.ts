import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, sprite } from "./build";
import { pressable } from "./buttons";
import { badge } from "./panels";

/**
 * A decoration in a list, for "decoration_item" to fill. `picture` must contain the node "picture", which
 * shows its image.
 */
export function decorationCell(
  name: string,
  size: { width: number; height: number },
  picture: NodeData[],
): NodeData {
  const { width, height } = size;
  return node(name, size, [
    nineSlice("slot", "images/kit/row", { width, height }),
    nineSlice("chosen", "images/kit/chosen", { width: width + 6, height: height + 6, active: false }),
    ...picture,
    sprite("lock", "images/icon/lock", { right: 2, bottom: 4, width: 40, height: 40, active: false }),
    nineSlice("using", "images/kit/level_tag", { bottom: -4, width: 98, height: 32, active: false }, [
      label("text:lab", "i18n_608", "brightTiny", { y: 1, width: 88, height: 26 }),
    ]),
    badge("redpoint", { right: -4, top: -6, width: 34, height: 34, active: false }),
    node("btn", { ...size, components: [pressable()] }),
  ]);
}
