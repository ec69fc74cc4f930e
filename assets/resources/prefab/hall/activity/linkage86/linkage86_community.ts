import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, card } from "#kit/panels";

const LINK_SIZE = { width: 196, height: 190 };
const GAP = 14;
export const COMMUNITY_SIZE = { width: 3 * LINK_SIZE.width + 2 * GAP, height: 2 * LINK_SIZE.height + GAP };

const link = (index: number) =>
  card(`Community_${index}`, { ...LINK_SIZE, components: [pressable()] }, [
    sprite("guangquan", "images/common/glow", { y: 22, width: 172, height: 172, opacity: 130 }, [
      badge("redpoint", { x: 62, y: 46, width: 34, height: 34 }),
    ]),
    sprite("icon", "", { y: 22, width: 112, height: 112 }),
    label("time", "", "strong", { bottom: 12, width: LINK_SIZE.width - 24, height: 36 }),
  ]);

/** Links to websites where players meet, three in a row. */
export const community = (name: string, options: { x?: number; y?: number }) =>
  node(
    name,
    {
      ...options,
      ...COMMUNITY_SIZE,
      components: [part("linkage86_community"), part("Layout", { type: "grid", columns: 3, spacing: GAP })],
    },
    [0, 1, 2, 3, 4, 5].map(link),
  );
