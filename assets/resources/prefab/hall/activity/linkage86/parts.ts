import type { NodeData } from "#engine/prefab";
import { type NodeOptions, node, part, skeleton, sprite } from "#kit/build";

/** Size of each page in the event's window. */
export const PAGE_SIZE = { width: 664, height: 800 };

export const PIP_PATH = "animation/linkage86/pip";

const CARD_PATH_PREFIX = "images/linkage_card/card_";

/** The main visitor of the event, with its feet at the node's position. */
export const pipFigure = (options: NodeOptions = {}) =>
  skeleton("pip", PIP_PATH, { ...options, animation: "stand" });

/** A fan of cards, as if held in a hand, from left to right. */
export function fan(images: readonly string[], options: NodeOptions & { cardWidth?: number } = {}): NodeData {
  const { cardWidth = 120, ...nodeOptions } = options;
  const middle = (images.length - 1) / 2;
  const height = cardWidth * 1.4;
  return node(
    "fan",
    nodeOptions,
    images.map((image, index) => {
      const stepsFromMiddle = index - middle;
      return node(
        `card${index + 1}`,
        {
          x: stepsFromMiddle * cardWidth * 0.62,
          y: -(stepsFromMiddle ** 2) * cardWidth * 0.08,
          angle: -stepsFromMiddle * 9,
        },
        [
          sprite("edge", "images/kit/card", { width: cardWidth + 12, height: height + 12, mode: "sliced" }),
          sprite("face", CARD_PATH_PREFIX + image, { width: cardWidth - 6, height: height - 6 }),
        ],
      );
    }),
  );
}

const SKY_SIZE = { width: 664, height: 800 };

/** The sky of the visitors' world, as a background. `rise` moves its light up from the center. */
export const skyBackdrop = (
  name: string,
  options: NodeOptions & { width: number; height: number; rise?: number },
  children: NodeData[] = [],
) => {
  const { rise = 0, ...nodeOptions } = options;
  return node(name, nodeOptions, [
    node(
      "sky",
      {
        width: nodeOptions.width,
        height: nodeOptions.height,
        components: [part("Mask", { shape: "rounded" })],
      },
      [sprite("picture", "images/hall/activity/linkage86/sky", { y: rise - 70, ...SKY_SIZE })],
    ),
    ...children,
  ]);
};

/** The four card suits, to fill empty space. */
export const suits = (options: NodeOptions) =>
  node(
    "suits",
    { width: 178, height: 50, components: [part("Layout", { type: "row", spacing: 10 })], ...options },
    [0, 1, 2, 3].map((suit) =>
      sprite(`suit${suit}`, `images/hall/activity/linkage_card/card_front/card_color_flag${suit}`, {
        width: 36,
        height: 36,
        opacity: 150,
      }),
    ),
  );
