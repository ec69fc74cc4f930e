import { countdown, counter } from "#kit/bars";
import { node, part, SCREEN } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { blocker } from "#kit/panels";
import { fill } from "#kit/windows";
import { BAR, FOOT, HEAD, hubRoot, layer, ROOM } from "./room";

const currency = (name: string) => counter(name, { width: 158, components: [pressable()] });

const currencies = node("node_item", { bottom: BAR, stays: true, width: 720, height: FOOT }, [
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
]);

const time = countdown("cele_time", "", {
  x: -252,
  bottom: BAR + (FOOT - 46) / 2,
  stays: true,
  width: 192,
  height: 46,
  labelName: "txt:lab",
  active: false,
});

export default () =>
  hubRoot("celebration_main_window", [
    layer("windowNode", [
      layer("theme"),
      node("view_content", { ...ROOM, left: 0, right: 0, top: HEAD, bottom: BAR + FOOT, stays: true }),
      time,
      currencies,
      roundButton("help_btn", "info", { x: 308, top: 26, stays: true, width: 60 }),
      {
        ...blocker("mask", { ...SCREEN, active: false }),
        components: [fill(), part("InputBlocker")],
      },
    ]),
  ]);
