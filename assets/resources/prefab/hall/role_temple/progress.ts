import { type NodeData, ref } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part } from "#kit/build";
import type { ButtonColor } from "#kit/buttons";
import { outlined } from "#kit/text";

const HEIGHT = 46;

/**
 * A bar with two fillings in the same trough: one for the current amount, and a longer one that includes the
 * selected amount.
 */
export function templeProgress({ width = 500, ...nodeOptions }: NodeOptions): NodeData {
  const size = { width, height: HEIGHT };
  const length = width - 12;
  const barFilling = (name: string, color: ButtonColor) =>
    node(
      name,
      {
        ...size,
        components: [
          part("ProgressBar", { bar: ref("filling", "Sprite"), totalLength: length, progress: 0 }),
        ],
      },
      [
        nineSlice("filling", `images/kit/fill_${color}`, {
          x: -length / 2,
          anchorX: 0,
          width: 0,
          height: HEIGHT - 12,
        }),
      ],
    );
  return nineSlice(
    "progress",
    "images/kit/bar",
    { ...nodeOptions, ...size, components: [part("role_temple_progress")] },
    [
      barFilling("select:pro", "green"),
      barFilling("inject:pro", "yellow"),
      label("inject:lab", "", outlined(26), { width: width - 200, height: HEIGHT }),
      label("select:lab", "", outlined(24), { right: 16, width: 80, height: HEIGHT, align: "right" }),
    ],
  );
}
