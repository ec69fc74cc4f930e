import { label, node, sliced, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card, row } from "#kit/panels";
import { fan, PAGE, pip, stage } from "./parts";

const SKY = 440;
const LINE = { width: PAGE.width - 8, height: 106 };
const BELOW = { bottom: 0, width: PAGE.width, height: PAGE.height - SKY - 12 };

/** What there is to do while they are here. */
const tour = [
  { icon: "images/item/item_11015003", text: "i18n_31660002" },
  { icon: "images/hall/activity/linkage_card/card_front/joker2", text: "i18n_31660003" },
  { icon: "images/icon/friends", text: "i18n_31660004" },
];

export default () =>
  node("linkage86_tab1_window", PAGE, [
    stage("banner", { top: 0, width: PAGE.width, height: SKY }, [
      fan(["11061002", "11041011", "11041020", "11061030", "11041003"], { y: 34, cardWidth: 142 }),
      pip({ x: -20, y: -164, scale: 1.3 }),
      sliced("words", "images/kit/bubble", { x: 192, y: -96, width: 250, height: 92 }, [
        label("text:lab", "i18n_1191", "strong", { y: 4, width: 218, height: 64 }),
      ]),
      sliced("name", "images/kit/dark", { x: -20, y: -190, width: 120, height: 42 }, [
        label("text:lab", "i18n_1190", "bright", { width: 106, height: 34 }),
      ]),
    ]),
    node(
      "tour",
      BELOW,
      tour.map(({ icon, text }, index) =>
        row(`line${index + 1}`, { top: index * (LINE.height + 8), ...LINE }, [
          sprite("icon", icon, { left: 20, width: 78, height: 78 }),
          label("text:lab", text, "strong", {
            left: 118,
            width: LINE.width - 146,
            height: 76,
            lineHeight: 34,
            align: "left",
          }),
        ]),
      ),
    ),
    card("share", { ...BELOW, active: false }, [
      label("hint:lab", "i18n_11468", "heading", { top: 18, width: PAGE.width - 60, height: 44 }),
      sprite(
        "box",
        "images/event/chest_3_closed",
        { left: 40, bottom: 34, width: 210, height: 210, components: [pressable()] },
        [sprite("done", "images/kit/check", { width: 92, height: 92, active: false })],
      ),
      label("where:lab", "i18n_1193", "strong", { right: 30, top: 112, width: 340, height: 36 }),
      label("club:lab", "i18n_1194", "strong", { right: 30, top: 154, width: 340, height: 36 }),
      label("code:lab", "i18n_1195", "text", {
        right: 30,
        top: 196,
        width: 340,
        height: 100,
        lineHeight: 32,
      }),
    ]),
  ]);
