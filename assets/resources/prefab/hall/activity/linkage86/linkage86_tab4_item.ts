import { label, node, part, sprite } from "#kit/build";
import { card } from "#kit/panels";

export const PLACE = { width: 152, height: 172 };

/** Images of the hunt's places, in order. */
const places = ["summon", "guild", "coin_cave", "forge", "pets", "mine", "arena", "collection"];

export default () =>
  node(
    "linkage86_tab4_item",
    {
      ...PLACE,
      components: [part("linkage86_tab4_item", { pictures: places.map((place) => `images/icon/${place}`) })],
    },
    [
      card("board", PLACE),
      sprite("icon:spr", "", { y: 24, width: 94, height: 94 }),
      label("fname:lab", "", "strong", { bottom: 10, width: PLACE.width - 20, height: 52, lineHeight: 24 }),
      sprite("received", "images/kit/check", { x: 44, y: -8, width: 52, height: 52, active: false }),
    ],
  );
