import type { NodeData } from "#engine/prefab";
import { counter } from "#kit/bars";
import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { badge, bottomSheet } from "#kit/panels";
import { fill } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";

const SHEET_HEIGHT = 330;
const BUTTON_OPTIONS = { width: 322, height: 116, bottom: 36, size: 34 };
const BUTTON_X = 169;

/** A button for getting more tickets. */
export const sideButton = (icon: string) =>
  button("box:but", "yellow", "", {
    x: -290,
    y: 210,
    width: 92,
    height: 84,
    icon,
    fixed: [badge("redpoint", { x: 40, y: 36, width: 34, height: 34, active: false })],
  });

/** A page with the machine that gloops come from. */
export const drawPage = (name: string, children: NodeData[] = []) =>
  node(name, { ...DESIGN_SIZE, components: [fill()] }, [
    skeleton("machine:ske", "animation/gloop_machine/gloop_machine", {
      y: -290,
      scale: 0.86,
      animation: "stand",
    }),
    counter("held", { x: 256, y: 396, width: 170 }),
    ...children,
    roundButton("help:but", "info", { x: -304, y: 396, width: 60 }),
    { ...recorder(), name: "recorder", x: -304, y: 306 },
    bottomSheet("sheet", { left: 0, right: 0, height: SHEET_HEIGHT }, [
      node("promise", { top: 30, width: 660, height: 36, components: [rowLayout(10)] }, [
        label("when:lab", "i18n_12226", "strong"),
        label("what:lab", "i18n_12227", "gain"),
      ]),
      node(
        "free",
        { x: -BUTTON_X, top: 92, width: BUTTON_OPTIONS.width, height: 36, components: [rowLayout(8)] },
        [
          sprite("clock", "images/icon/clock", { width: 32, height: 32 }),
          label("time:lab", "i18n_309", "text"),
        ],
      ),
      button("one:but", "orange", "i18n_310", {
        ...BUTTON_OPTIONS,
        x: -BUTTON_X,
        cost: { icon: "", text: "x1" },
        fixed: [badge("redpoint", { x: 146, y: 46 })],
      }),
      button("ten:but", "orange", "i18n_311", {
        ...BUTTON_OPTIONS,
        x: BUTTON_X,
        cost: { icon: "", text: "x10" },
      }),
    ]),
  ]);
