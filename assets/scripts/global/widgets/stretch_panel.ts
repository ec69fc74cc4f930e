import type { Node } from "#engine/node";
import type { ScrollView } from "#engine/widgets/scroll_view";

/**
 * Changes the height of an area on a panel, and the height of the panel by the same amount. Everything else
 * on the panel keeps its distance from the area and from the panel's edge.
 */
export function stretchPanel(panel: Node, area: Node, height: number) {
  const extraHeight = height - area.height;
  for (const child of panel.children)
    if (child !== area) child.y += child.y > area.y ? extraHeight / 2 : -extraHeight / 2;
  area.height += extraHeight;
  panel.height += extraHeight;
}

/** Like `stretchPanel`, for an area that contains a scroll view. */
export function stretchScroll(panel: Node, area: Node, scroll: ScrollView, height: number) {
  const margins = area.height - scroll.node.height;
  stretchPanel(panel, area, height);
  scroll.node.height = height - margins;
  if (scroll.content?.parent) scroll.content.parent.height = height - margins;
}
