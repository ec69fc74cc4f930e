import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { badge, row } from "#kit/panels";
import { scrollArea } from "#kit/windows";

/** Width of the lists in the event's windows. */
export const LIST_WIDTH = 640;
const HEIGHT = 112;
const BUTTON_AREA = { right: 14, width: 152, height: 72 };

const rewardLayout = (spacing = 6) =>
  part("Layout", { type: "row", spacing, countsScale: true, alignX: "left" });

export function taskRow(name: string) {
  const claim = button("get_reward:but", "green", "i18n_201", {
    ...BUTTON_AREA,
    fixed: [badge("redpoint", { x: 66, y: 28, width: 34, height: 34 })],
  });
  const textBox = { left: 212, width: 252 };
  return node(name, { width: LIST_WIDTH, height: HEIGHT }, [
    row("bg", { width: LIST_WIDTH, height: HEIGHT }),
    node("rewards", { left: 12, width: 190, height: 92, components: [rewardLayout()] }),
    label("desc:lab", "", "strong", { ...textBox, top: 10, height: 52 }),
    bar("bar:pro", { ...textBox, bottom: 14, height: 30, color: "green" }),
    label("progress:lab", "", "brightTiny", { ...textBox, bottom: 14, height: 30, align: "center" }),
    claim,
    goButton("goto:but", BUTTON_AREA),
    node("received", BUTTON_AREA, [
      sprite("check", "images/kit/check", { y: 12, width: 52, height: 52 }),
      label("text:lab", "i18n_210", "gain", { y: -26, width: 146, height: 28 }),
    ]),
  ]);
}

/** A player's rank: a medal, or a number on a plate. */
const rankNodes = () => [
  sprite("medal:spr", "", { left: 18, width: 64, height: 64 }),
  label("rank:lab", "", "strong", { left: 8, width: 84, height: 64, align: "center" }),
];

export const rankRow = (name: string) =>
  node(name, { width: LIST_WIDTH, height: 92 }, [
    row("bg:spr", { width: LIST_WIDTH, height: 92 }),
    ...rankNodes(),
    node("head", { left: 100, width: 76, height: 76 }),
    label("name:lab", "", "strong", { left: 192, width: 230, height: 44 }),
    sprite("points", "images/item/item_11190112", { right: 150, width: 46, height: 46 }),
    label("score:lab", "", "strong", { right: 20, width: 126, height: 40, align: "left" }),
  ]);

export const rewardRow = (name: string) =>
  node(name, { width: LIST_WIDTH, height: HEIGHT }, [
    row("bg:spr", { width: LIST_WIDTH, height: HEIGHT }),
    ...rankNodes(),
    scrollArea("items:scroll", {
      x: 56,
      width: 500,
      height: 96,
      horizontal: true,
      layout: part("Layout", { type: "row", spacing: 10, countsScale: true, alignX: "left", fits: true }),
    }),
    label("none", "i18n_14105", "quiet", { x: 56, width: 480, height: 40 }),
  ]);
