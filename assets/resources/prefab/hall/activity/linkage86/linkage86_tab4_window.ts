import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import place, { SLOT_SIZE } from "./linkage86_tab4_item";
import { PAGE_SIZE, pipFigure, skyBackdrop } from "./parts";

const STAGE_SIZE = { width: PAGE_SIZE.width, height: 390 };
const GAP = 12;

const box = sprite(
  "box",
  "images/event/chest_5_closed",
  { x: 130, top: 126, width: 220, height: 220, components: [pressable()] },
  [
    nineSlice("mask", "images/kit/dark", { width: 196, height: 150, active: false }, [
      sprite("check", "images/kit/check", { width: 92, height: 92 }),
    ]),
  ],
);

export default () =>
  node(
    "linkage86_tab4_window",
    {
      ...PAGE_SIZE,
      components: [part("linkage86_tab4_window", { linkage86_tab4_item: new Prefab(place()) })],
    },
    [
      node("bg", PAGE_SIZE, [
        skyBackdrop("stage", { top: 0, ...STAGE_SIZE }, [pipFigure({ x: -180, y: -120, scale: 1.5 })]),
        node("glow", { x: 130, top: 146, width: 180, height: 180 }),
        box,
        label("reward:lab", "i18n_376", "bright", { x: 130, top: 344, width: 220, height: 36 }),
        label("title:lab", "i18n_1197", "title", { top: 16, width: STAGE_SIZE.width - 60, height: 56 }),
        label("hint:lab", "i18n_1198", "bright", {
          top: 70,
          width: STAGE_SIZE.width - 60,
          height: 40,
        }),
        node("layout", {
          bottom: 14,
          width: 4 * SLOT_SIZE.width + 3 * GAP,
          height: 2 * SLOT_SIZE.height + GAP,
          components: [part("Layout", { type: "grid", columns: 4, spacing: GAP })],
        }),
      ]),
    ],
  );
