import { label, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { table } from "#kit/windows";

const PAGE_SIZE = { width: 640, height: 776 };
const HINT_HEIGHT = 44;
const CELL_SIZE = { width: 632, height: 304 };
const HOLES_SIZE = { width: 456, height: 156 };
const HOLE_HEIGHT = 50;

const giftHole = (index: number) =>
  node(`hole${index + 1}`, { top: index * (HOLE_HEIGHT + 3), width: HOLES_SIZE.width, height: HOLE_HEIGHT }, [
    sprite("lock", "images/icon/unlock", { left: 0, width: 42, height: 42, components: [pressable()] }),
    sprite("quality", "", { left: 54, width: 28, height: 28 }),
    label("gift:lab", "", "quiet", { left: 90, width: 166, height: 34 }),
    node("new", { right: 0, width: 196, height: HOLE_HEIGHT }, [
      sprite("arrow", "images/icon/arrow_right", { left: 0, width: 22, height: 22 }),
      sprite("quality", "", { left: 28, width: 28, height: 28 }),
      label("gift:lab", "", "gain", { left: 60, width: 136, height: 34 }),
    ]),
  ]);

const ownedGuardView = node("owned", CELL_SIZE, [
  node("holes", { right: 10, top: 54, ...HOLES_SIZE }, [0, 1, 2].map(giftHole)),
  sprite("wearer", "", { left: 104, top: 130, width: 56, height: 56 }),
  button("wear", "blue", "i18n_15708", { left: 16, bottom: 14, width: 150, height: 70, size: 26 }),
  button("replace", "orange", "i18n_15710", { left: 226, bottom: 14, width: 170, height: 70, size: 26 }),
  button("train", "green", "i18n_31110005", {
    right: 16,
    bottom: 14,
    width: 190,
    height: 70,
    size: 24,
    cost: { icon: "images/item/item_11011003", text: "" },
  }),
]);

const cell = row("handbook_guard_cell", { ...CELL_SIZE, components: [part("handbook_guard_cell")] }, [
  inner("shelf", { left: 16, top: 50, width: 134, height: 134, tone: "sky" }),
  sprite("picture", "", { left: 25, top: 58, width: 116, height: 116 }),
  label("name:lab", "", "strong", { left: 20, top: 10, width: 400, height: 36 }),
  node("need", { right: 16, width: 440, height: 150 }, [
    sprite("lock", "images/icon/lock", { y: 34, width: 64, height: 64 }),
    label("text:lab", "", "quiet", { y: -32, width: 430, height: 40 }),
  ]),
  ownedGuardView,
]);

export default () =>
  node("handbook_guard", PAGE_SIZE, [
    table("common_table_view", cell, {
      top: 0,
      width: PAGE_SIZE.width,
      height: PAGE_SIZE.height - HINT_HEIGHT,
      values: { spacing: 10 },
    }),
    label("hint:lab", "i18n_31110007", "quiet", {
      bottom: 2,
      width: PAGE_SIZE.width - 20,
      height: HINT_HEIGHT - 8,
    }),
  ]);
