import type { NodeData } from "#engine/prefab";
import { label, node, type Placement, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner, tagRibbon } from "#kit/panels";

/** Width of a page of the shop. */
export const ROW_WIDTH = 692;

/** Size and layout of a product's card. */
interface CardLayout {
  width: number;
  height: number;
  /** Distance from the card's left edge to its texts. */
  indent: number;
  /** Whether the button is below the rewards, not beside them. */
  isNarrow: boolean;
}

const BUTTON_SIZE = { width: 156, height: 80 };

/** A product with its rewards, for "product_card" to fill. */
export function productCard(
  name: string,
  layout: CardLayout,
  behind: NodeData[] = [],
  inFront: NodeData[] = [],
): NodeData {
  const { width, height, indent, isNarrow } = layout;
  const rewardsSize = { width: isNarrow ? width - 16 : width - indent - BUTTON_SIZE.width - 42, height: 100 };
  const rewardsPosition = isNarrow ? { top: 76 } : { left: indent, bottom: 18 };
  const nameArea = isNarrow
    ? { top: 34, width: width - 40 }
    : { left: indent + 4, top: 34, width: rewardsSize.width };
  return card(name, { width, height }, [
    ...behind,
    label("name:lab", "", "strong", { ...nameArea, height: 36, align: isNarrow ? "center" : "left" }),
    inner("shelf", { ...rewardsSize, ...rewardsPosition }),
    node("rewards", {
      ...rewardsSize,
      ...rewardsPosition,
      components: [part("Layout", { type: "row", spacing: 4, countsScale: true })],
    }),
    label("limit:lab", "", "quiet", {
      ...(isNarrow ? { left: 16, bottom: 38, width: 122 } : { right: 16, top: 36, width: BUTTON_SIZE.width }),
      height: 30,
      align: "center",
    }),
    button("buy:but", "orange", "$0.99", { right: 16, bottom: isNarrow ? 16 : 22, ...BUTTON_SIZE, size: 32 }),
    ...inFront,
    tagRibbon("tag", "", { left: -4, top: -28 }),
  ]);
}

/** The image of a pack, with rays behind it, so that it looks like a present. */
export const packImage = (size: number, options: Placement): NodeData[] => [
  sprite("rays", "images/kit/rays", { ...options, width: size, height: size, opacity: 150 }),
  sprite("picture:spr", "", { ...options, width: size, height: size }),
];
