import { Prefab } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";
import { CARD_SIZE, wingCard } from "./tile";

const CARD_GAP = 10;
/** Space for the mark around the selected card. */
const PADDING = 8;
/** Width of four cards side by side. */
export const LIST_WIDTH = 4 * CARD_SIZE.width + 3 * CARD_GAP + 2 * PADDING;

const qualityItem = new Prefab(
  node("personal_wing_quality_item", { width: LIST_WIDTH, height: 54 }, [
    sprite("bg", "images/kit/white", { width: LIST_WIDTH, height: 4, y: -16 }),
    label("name:lab", "", outlined(27), { y: 4, width: LIST_WIDTH - 20, height: 40, align: "left" }),
  ]),
);

const wingItemCell = new Prefab(
  node("personal_wing_cell", {
    width: LIST_WIDTH,
    height: CARD_SIZE.height,
    components: [
      part("personal_wing_cell", { wingItem: new Prefab(wingCard("personal_wing_item")) }),
      part("Layout", {
        type: "grid",
        columns: 4,
        spacing: CARD_GAP,
        padding: [PADDING, PADDING, PADDING, PADDING + 2],
        alignX: "left",
        alignY: "top",
        fits: true,
      }),
    ],
  }),
);

/** Wings by quality, for "wing_list" to fill. */
export const wingList = (name: string, options: NodeOptions & { width: number; height: number }) =>
  scrollArea(name, {
    ...options,
    components: [part("scroll_component"), part("wing_list", { qualityItem, wingItemCell })],
  });
