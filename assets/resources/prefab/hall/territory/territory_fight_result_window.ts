import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, panel, type RibbonColor, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";

const WIDTH = 600;
const HEIGHT = 510;

/** Images of what a fight can be about: freedom, a barbecue, a vassal or a crop. */
const prizeImages = [
  "images/icon/liege",
  "images/farm/dish_3",
  "images/icon/territory",
  "images/icon/harvest",
];

const outcome = (
  name: string,
  options: { title: string; text: string; ribbon: RibbonColor; tone: "leaf" | "sky" },
): NodeData => {
  const isLost = name === "lose";
  return node(name, { width: WIDTH, height: HEIGHT }, [
    inner("stage", { y: 50, width: WIDTH - 60, height: 290, tone: options.tone }),
    skeleton("hero", "", { x: -110, y: -62, scale: 1.2 }),
    ...prizeImages.map((path, kind) =>
      sprite(`${name}${kind + 1}`, path, {
        x: 120,
        y: 40,
        width: 190,
        height: 170,
        opacity: isLost ? 90 : 255,
      }),
    ),
    label("text", options.text, textStyles.heading, {
      y: -158,
      width: WIDTH - 70,
      height: 84,
      lineHeight: 38,
    }),
    ribbon("ribbon", options.title, {
      y: HEIGHT / 2 + 2,
      width: 460,
      height: 88,
      size: 46,
      color: options.ribbon,
    }),
  ]);
};

/** The result of a fight for a camp, or for something in it. */
export default () =>
  node("territory_fight_result_window", DESIGN_SIZE, [
    panel("board", { width: WIDTH, height: HEIGHT }),
    outcome("win", {
      title: "i18n_31460008",
      text: "i18n_12387",
      ribbon: "green",
      tone: "leaf",
    }),
    outcome("lose", {
      title: "i18n_31340001",
      text: "i18n_12386",
      ribbon: "blue",
      tone: "sky",
    }),
    roundButton("close", "close", { x: WIDTH / 2 - 20, y: HEIGHT / 2 - 20 }),
  ]);
