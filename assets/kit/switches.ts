import type { NodeData } from "#engine/prefab";
import { type NodeOptions, sprite } from "./build";
import { pressable } from "./buttons";

/** On or off, as two buttons in the same place. The screen shows the one that is true. */
export function switchPair(on: string, off: string, options: NodeOptions = {}): NodeData[] {
  const half = (name: string, picture: string) =>
    sprite(name, `images/kit/switch_${picture}`, {
      width: 112,
      height: 58,
      ...options,
      components: [pressable()],
    });
  return [half(off, "off"), half(on, "on")];
}
