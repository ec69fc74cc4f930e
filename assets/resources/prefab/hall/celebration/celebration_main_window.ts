import { countdown, pill } from "#kit/bars";
import { node, part } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { blocker } from "#kit/panels";
import { BAR, FOOT, fill, HEAD, hubRoot, layer, ROOM } from "./room";

const currency = (name: string) =>
  pill(name, "", "0", {
    width: 158,
    labelName: "num",
    iconName: "spr_item",
    components: [part("common_item_view"), pressable()],
  });

const currencies = node(
  "node_item",
  { y: BAR + FOOT / 2 - 640, width: 720, height: FOOT, components: [part("Align", { bottom: BAR })] },
  [
    node(
      "node_item_layout",
      {
        left: 222,
        width: 330,
        height: FOOT,
        components: [part("Layout", { type: "row", spacing: 14, alignX: "left" })],
      },
      [1, 2, 3, 4].map((place) => currency(`node_item${place}`)),
    ),
  ],
);

const time = countdown("cele_time", "", {
  x: -252,
  y: BAR + FOOT / 2 - 640,
  width: 192,
  height: 46,
  labelName: "txt:lab",
  active: false,
  components: [part("Align", { bottom: BAR + (FOOT - 46) / 2 })],
});

export default () =>
  hubRoot("celebration_main_window", [
    layer("windowNode", [
      layer("theme"),
      node("view_content", {
        ...ROOM,
        y: (BAR + FOOT - HEAD) / 2,
        components: [part("Align", { left: 0, right: 0, top: HEAD, bottom: BAR + FOOT })],
      }),
      time,
      currencies,
      roundButton("help_btn", "info", {
        x: 308,
        y: 584,
        width: 60,
        components: [part("Align", { top: 26 })],
      }),
      {
        ...blocker("mask", { width: 720, height: 1280, active: false }),
        components: [fill(), part("InputBlocker")],
      },
    ]),
  ]);
