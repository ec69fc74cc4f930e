import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { claimButton, rewardRow } from "./parts";

export const CARD_SIZE = { width: 660, height: 860 };
const INNER_WIDTH = CARD_SIZE.width - 64;

const rewards = (name: string, title: string, top: number) =>
  node(name, { top, width: INNER_WIDTH, height: 166 }, [
    label("title:lab", title, "strong", { left: 6, top: 0, width: INNER_WIDTH - 12, height: 36 }),
    ...rewardRow({ bottom: 0, width: INNER_WIDTH, height: 126 }),
  ]);

/** Distances of a card's price and daily rewards from the top. A gift has nothing above either of them. */
export const TOPS = { card: { price: 230, daily: 482 }, gift: { price: 140, daily: 410 } };

/** A card as large as the page: an image, its bonuses, its rewards and its button. */
export const cardPage = (name: ComponentName, picture: string, children: NodeData[] = [], tops = TOPS.card) =>
  node(name, { ...CARD_SIZE, components: [part(name)] }, [
    panel("card", CARD_SIZE),
    node("privilegeCard", CARD_SIZE, [
      inner("stage", { top: 34, width: INNER_WIDTH, height: 250, tone: "sky" }, [
        sprite("rays", "images/kit/rays", { left: 20, width: 240, height: 240 }),
        sprite("picture", picture, { left: 56, width: 168, height: 168 }),
      ]),
      node(
        "grants",
        {
          right: 46,
          top: 50,
          width: 300,
          height: 170,
          components: [part("Layout", { type: "column", spacing: 6, alignX: "left" })],
        },
        [richText("line", "strong", { maxWidth: 300, lineHeight: 32 })],
      ),
      label("price:lab", "", "heading", { right: 46, top: tops.price, width: 300, height: 40 }),
      rewards("once", "i18n_31210001", 302),
      rewards("daily", "i18n_31210002", tops.daily),
      ribbon("ribbon", "", { y: CARD_SIZE.height / 2, width: 420, color: "purple", labelName: "name:lab" }),
    ]),
    nineSlice(
      "discount",
      "images/kit/ribbon_red",
      { left: 14, top: 38, width: 212, height: 54, active: false },
      [label("text:lab", "i18n_457", "brightSmall", { y: 4, width: 140, height: 30 })],
    ),
    button("green:but", "green", "$0.99", { bottom: 40, width: 300, height: 100, pays: true }),
    claimButton("yellow:but", "yellow", { bottom: 40, width: 300, height: 100 }),
    ...children,
  ]);
