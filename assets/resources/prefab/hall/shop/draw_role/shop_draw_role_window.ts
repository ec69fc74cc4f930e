import type { NodeData } from "#engine/prefab";
import { countdown, counter } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, skeleton } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { bottomSheet } from "#kit/panels";
import { fillScreen, page, rays, wallpaper } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";
import bigItem, { LARGE_PRIZE_SIZE } from "./shop_draw_role_big_item";
import middleItem, { MEDIUM_PRIZE_SIZE } from "./shop_draw_role_middle_item";

const SHEET_HEIGHT = 788;
const GAP = 8;
const BUTTON_OPTIONS = { width: 322, height: 116, bottom: 30, size: 34 };
const BUTTON_X = 169;
const SPECIAL_SLOT_COUNT = 4;
const NORMAL_COLUMN_COUNT = 3;

const heading = (name: string, text: string, top: number) =>
  label(name, text, "heading", { left: 26, top, width: 400, height: 38 });

/** Ten slots: the special prizes in one row, and all others below. */
const slots = (): NodeData[] =>
  Array.from({ length: 10 }, (_, slot) => {
    const isSpecial = slot < SPECIAL_SLOT_COUNT;
    const size = isSpecial ? LARGE_PRIZE_SIZE : MEDIUM_PRIZE_SIZE;
    const [columns, index] = isSpecial
      ? [SPECIAL_SLOT_COUNT, slot]
      : [NORMAL_COLUMN_COUNT, slot - SPECIAL_SLOT_COUNT];
    const row = Math.floor(index / columns);
    return node(
      `item${slot}`,
      {
        ...size,
        x: ((index % columns) - (columns - 1) / 2) * (size.width + GAP),
        top: isSpecial ? 70 : 364 + row * (size.height + GAP),
      },
      [isSpecial ? bigItem() : middleItem()],
    );
  });

/** Blocks all touches during a draw, and announces the result with an egg. */
const block = node(
  "block",
  { ...DESIGN_SIZE, active: false, components: [fillScreen(), part("InputBlocker")] },
  [skeleton("egg", "animation/ui_yinglingdian_zhaohuan/ui_shendian_zhaohuan", { speed: 1.6 })],
);

export default () =>
  page(
    "shop_draw_role_window",
    "",
    {
      background: "images/kit/white",
      ribbon: "red",
      above: [block],
    },
    [
      wallpaper("wall", "images/kit/white", { color: palette.purple }),
      rays(300),
      skeleton("heroes", "animation/banner_hero_ani/banner_juesechouka_0228", {
        bottom: SHEET_HEIGHT + 124,
        pinned: true,
        scale: 1.1,
        animation: "animation",
      }),
      counter("held", { x: 256, top: 127, pinned: true, width: 170 }),
      countdown("left", "", { top: 131, pinned: true, width: 220 }),
      roundButton("help:but", "info", { x: -304, top: 120, pinned: true, width: 60 }),
      button("shop:but", "yellow", "i18n_175", { x: -250, y: 420, width: 180, height: 64, size: 24 }),
      { ...recorder(), name: "recorder", x: 304, y: 400 },
      bottomSheet("sheet", { left: 0, right: 0, height: SHEET_HEIGHT }, [
        ...slots(),
        heading("special:lab", "i18n_314", 26),
        heading("normal:lab", "i18n_315", 320),
        button("draw_1", "orange", "i18n_310", {
          ...BUTTON_OPTIONS,
          x: -BUTTON_X,
          cost: { icon: "", text: "x1" },
        }),
        button("draw_2", "orange", "i18n_311", {
          ...BUTTON_OPTIONS,
          x: BUTTON_X,
          cost: { icon: "", text: "x10" },
        }),
      ]),
    ],
  );
