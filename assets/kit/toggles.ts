import type { NodeData } from "#engine/prefab";
import { ref } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part, sprite } from "./build";
import { pressable } from "./buttons";

const HEIGHT = 60;
const GAP = 10;

/** Radio buttons named "Toggle1", "Toggle2" and so on, in rows of `columns`. Each is `height` high. */
export function choices(
  name: string,
  texts: readonly string[],
  options: NodeOptions & { width: number; columns?: number },
): NodeData {
  const { columns = texts.length, height = HEIGHT, components = [], ...nodeOptions } = options;
  const width = (nodeOptions.width - (columns - 1) * GAP) / columns;
  const rows = Math.ceil(texts.length / columns);
  return node(
    name,
    {
      ...nodeOptions,
      height: rows * (height + GAP) - GAP,
      components: [
        part("ToggleContainer"),
        part("Layout", { type: "grid", columns, spacing: GAP }),
        ...components,
      ],
    },
    texts.map((text, index) =>
      nineSlice(
        `Toggle${index + 1}`,
        "images/kit/row",
        {
          width,
          height,
          components: [part("Toggle", { mark: ref("mark"), isChecked: index === 0, pressScale: 0.96 })],
        },
        [
          nineSlice("mark", "images/kit/chosen", { width, height }),
          label("text:lab", text, "quiet", { width: width - 24, height: height - 12 }),
        ],
      ),
    ),
  );
}

/** A checkbox, to be placed beside its label. */
export function tickBox(name: string, options: NodeOptions = {}): NodeData {
  const { components = [], width = 56, ...nodeOptions } = options;
  return sprite(
    name,
    "images/kit/check_off",
    {
      ...nodeOptions,
      width,
      height: width,
      components: [part("Toggle", { mark: ref("mark") }), ...components],
    },
    [sprite("mark", "images/kit/check_on", { width, height: width })],
  );
}

/** A switch made of two buttons in the same place. The screen shows the one for the current state. */
export function switchPair(on: string, off: string, options: NodeOptions = {}): NodeData[] {
  const half = (name: string, state: string) =>
    sprite(name, `images/kit/switch_${state}`, {
      width: 112,
      height: 58,
      ...options,
      components: [pressable(), ...(options.components ?? [])],
    });
  return [half(off, "off"), half(on, "on")];
}
