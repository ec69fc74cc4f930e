import { label, node, part, sprite } from "#kit/build";
import { card } from "#kit/panels";

export const SLOT_SIZE = { width: 152, height: 172 };

/** Icons of the places where the event's visitors hide, by the visitor's index. */
const icons = ["summon", "guild", "coin_cave", "forge", "pets", "mine", "arena", "collection"];

export default () =>
  node(
    "linkage86_tab4_item",
    {
      ...SLOT_SIZE,
      components: [part("linkage86_tab4_item", { pictures: icons.map((icon) => `images/icon/${icon}`) })],
    },
    [
      card("board", SLOT_SIZE),
      sprite("icon:spr", "", { y: 24, width: 94, height: 94 }),
      label("fname:lab", "", "strong", {
        bottom: 10,
        width: SLOT_SIZE.width - 20,
        height: 52,
        lineHeight: 24,
      }),
      sprite("received", "images/kit/check", { x: 44, y: -8, width: 52, height: 52, active: false }),
    ],
  );
