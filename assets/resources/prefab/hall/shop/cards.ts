import type { NodeData } from "#engine/prefab";
import { label, node, type Placement, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner, tagRibbon } from "#kit/panels";

/** Width of a page of the shop. */
export const ROW_WIDTH = 692;

/** Size and layout of a product's card. */
interface CardSize {
  width: number;
  height: number;
  /** Distance from the card's left edge to its texts. */
  indent: number;
  /** Whether the button is below the rewards, not beside them. */
  isNarrow: boolean;
}

const BUTTON = { width: 156, height: 80 };

/** A product with its rewards, for "product_card" to fill. */
export function productCard(
  name: string,
  size: CardSize,
  behind: NodeData[] = [],
  before: NodeData[] = [],
): NodeData {
  const { width, height, indent, isNarrow } = size;
  const shelf = { width: isNarrow ? width - 16 : width - indent - BUTTON.width - 42, height: 100 };
  const shelfPlace = isNarrow ? { top: 76 } : { left: indent, bottom: 18 };
  const line = isNarrow ? { top: 34, width: width - 40 } : { left: indent + 4, top: 34, width: shelf.width };
  return card(name, { width, height }, [
    ...behind,
    label("name:lab", "", "strong", { ...line, height: 36, align: isNarrow ? "center" : "left" }),
    inner("shelf", { ...shelf, ...shelfPlace }),
    node("rewards", {
      ...shelf,
      ...shelfPlace,
      components: [part("Layout", { type: "row", spacing: 4, countsScale: true })],
    }),
    label("limit:lab", "", "quiet", {
      ...(isNarrow ? { left: 16, bottom: 38, width: 122 } : { right: 16, top: 36, width: BUTTON.width }),
      height: 30,
      align: "center",
    }),
    button("buy:but", "orange", "$0.99", { right: 16, bottom: isNarrow ? 16 : 22, ...BUTTON, size: 32 }),
    ...before,
    tagRibbon("tag", "", { left: -4, top: -28 }),
  ]);
}

/** The image of a pack, with rays behind it, so that it looks like a present. */
export const packPicture = (size: number, options: Placement): NodeData[] => [
  sprite("rays", "images/kit/rays", { ...options, width: size, height: size, opacity: 150 }),
  sprite("picture:spr", "", { ...options, width: size, height: size }),
];
