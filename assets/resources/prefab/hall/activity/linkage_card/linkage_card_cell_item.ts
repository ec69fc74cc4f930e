import { label, type NodeOptions, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";

export const CARD_SIZE = { width: 196, height: 268 };
const FACE_SIZE = { width: CARD_SIZE.width - 14, height: CARD_SIZE.height - 14 };

const edge = (name: string, options: NodeOptions = {}) => card(name, { ...CARD_SIZE, ...options });

/** A card with both sides. */
export const cardFace = (options: NodeOptions = {}) =>
  node("linkage_card_cell_item", { ...CARD_SIZE, components: [pressable(0.96)], ...options }, [
    node("card_back", CARD_SIZE, [
      sprite("back:spr", "images/hall/activity/linkage_card/back", {
        width: CARD_SIZE.width,
        height: CARD_SIZE.height,
      }),
    ]),
    node("card_front", CARD_SIZE, [
      edge("paper"),
      sprite("card:spr", "", FACE_SIZE),
      node("quality1", CARD_SIZE),
      node("quality2", CARD_SIZE, [
        nineSlice("gold", "images/kit/chosen", CARD_SIZE),
        sprite("shine", "images/star/star_1", { right: 2, top: 2, width: 54, height: 54 }),
      ]),
      card("corner", { left: 8, top: 8, width: 62, height: 90 }),
      node("top", CARD_SIZE, [
        label("num:lab", "", "heading", { left: 14, top: 14, width: 50, height: 40, align: "center" }),
        sprite("flag:spr", "", { left: 21, top: 54, width: 36, height: 36 }),
        sprite("joker:spr", "", { left: 13, top: 27, width: 52, height: 52 }),
      ]),
      node("btm", CARD_SIZE, [
        label("cnt:lab", "", outlined(26), { right: 16, bottom: 14, width: 90, height: 36, align: "right" }),
      ]),
    ]),
  ]);

export default () => cardFace();
