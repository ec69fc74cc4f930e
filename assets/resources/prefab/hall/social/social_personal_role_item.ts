import { stars } from "#kit/bars";
import { label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { card, inner } from "#kit/panels";
import { outlined } from "#kit/text";

const CARD_SIZE = { width: 220, height: 200 };

/** A gloop on a card, with further nodes in front of it. */
export const gloopCard = (name: string, extraNodes: ReturnType<typeof node>[] = []) =>
  node(name, CARD_SIZE, [
    card("card", CARD_SIZE),
    inner("field", { tone: "sky", top: 12, width: 196, height: 112 }),
    skeleton("wing", "", { y: -3, scale: 0.5 }),
    skeleton("role", "", { y: -12, scale: 0.52 }),
    sprite("quality", "", { x: -72, y: 74, scale: 0.75 }),
    node("artifact", { right: 12, top: 48, width: 48, height: 48 }),
    stars("star", 3, { y: -27, size: 25 }),
    label("name:lab", "", "strong", { y: -51, width: 192, height: 30 }),
    label("level:lab", "", "quiet", { y: -75, width: 192, height: 26 }),
    node("role_pos", { right: 8, top: 8, width: 92, height: 32 }, [
      nineSlice("role_pos_bg:spr", "images/hall/role/role_pos_bg0", { width: 92, height: 34 }),
      label("pos:lab", "", outlined(18), { width: 80, height: 24 }),
    ]),
    ...extraNodes,
  ]);

export default () => gloopCard("social_personal_role_item");
