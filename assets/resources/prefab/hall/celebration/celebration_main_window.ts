import { countdown, counter } from "#kit/bars";
import { DESIGN_SIZE, node, part } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { blocker } from "#kit/panels";
import { fill } from "#kit/windows";
import {
  CURRENCY_ROW_HEIGHT,
  HEADER_HEIGHT,
  hubRoot,
  layer,
  MIN_PAGE_SIZE,
  TAB_BAR_HEIGHT,
} from "./page_size";

const currency = (name: string) => counter(name, { width: 158, components: [pressable()] });

const currencies = node(
  "node_item",
  { bottom: TAB_BAR_HEIGHT, pinned: true, width: 720, height: CURRENCY_ROW_HEIGHT },
  [
    node(
      "node_item_layout",
      {
        left: 222,
        width: 330,
        height: CURRENCY_ROW_HEIGHT,
        components: [part("Layout", { type: "row", spacing: 14, alignX: "left" })],
      },
      [1, 2, 3, 4].map((index) => currency(`node_item${index}`)),
    ),
  ],
);

const time = countdown("cele_time", "", {
  x: -252,
  bottom: TAB_BAR_HEIGHT + (CURRENCY_ROW_HEIGHT - 46) / 2,
  pinned: true,
  width: 192,
  height: 46,
  labelName: "txt:lab",
  active: false,
});

export default () =>
  hubRoot("celebration_main_window", [
    layer("windowNode", [
      layer("theme"),
      node("view_content", {
        ...MIN_PAGE_SIZE,
        left: 0,
        right: 0,
        top: HEADER_HEIGHT,
        bottom: TAB_BAR_HEIGHT + CURRENCY_ROW_HEIGHT,
        pinned: true,
      }),
      time,
      currencies,
      roundButton("help_btn", "info", { x: 308, top: 26, pinned: true, width: 60 }),
      {
        ...blocker("mask", { ...DESIGN_SIZE, active: false }),
        components: [fill(), part("InputBlocker")],
      },
    ]),
  ]);
