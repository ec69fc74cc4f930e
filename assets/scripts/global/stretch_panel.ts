import type { Node } from "#engine/node";

/** Makes an area on a panel as high as it has to be, and the panel with it. Things keep their distance from both. */
export function stretchPanel(panel: Node, area: Node, height: number) {
  const more = height - area.height;
  for (const child of panel.children)
    if (child !== area) child.y += child.y > area.y ? more / 2 : -more / 2;
  area.height += more;
  panel.height += more;
}
