import type { NodeData } from "#engine/prefab";
import { badge } from "#kit/panels";

/** Tabs with a badge at the corner of each. */
export const badgedTabs = (row: NodeData): NodeData => ({
  ...row,
  children: row.children?.map((tab) => ({
    ...tab,
    children: [
      ...(tab.children ?? []),
      badge("redpoint", { x: (tab.width ?? 0) / 2 - 20, y: 26, width: 36, height: 36, active: false }),
    ],
  })),
});
