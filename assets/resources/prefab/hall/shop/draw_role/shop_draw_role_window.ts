import type { NodeData } from "#engine/prefab";
import { countdown, counter } from "#kit/bars";
import { label, node, part, SCREEN, skeleton } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { sheet } from "#kit/panels";
import { fillScreen, page, rays, wallpaper } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";
import bigItem, { LARGE } from "./shop_draw_role_big_item";
import middleItem, { MIDDLE } from "./shop_draw_role_middle_item";

const SHEET = 788;
const GAP = 8;
const BUTTON = { width: 322, height: 116, bottom: 30, size: 34 };
const SIDE = 169;
const SPECIAL = 4;
const COLUMNS = 3;

const heading = (name: string, text: string, top: number) =>
  label(name, text, "heading", { left: 26, top, width: 400, height: 38 });

/** Ten slots: the special prizes in one row, and all others below. */
const slots = (): NodeData[] =>
  Array.from({ length: 10 }, (_, place) => {
    const isSpecial = place < SPECIAL;
    const size = isSpecial ? LARGE : MIDDLE;
    const [columns, index] = isSpecial ? [SPECIAL, place] : [COLUMNS, place - SPECIAL];
    const row = Math.floor(index / columns);
    return node(
      `item${place}`,
      {
        ...size,
        x: ((index % columns) - (columns - 1) / 2) * (size.width + GAP),
        top: isSpecial ? 70 : 364 + row * (size.height + GAP),
      },
      [isSpecial ? bigItem() : middleItem()],
    );
  });

/** During a draw, nothing else can be touched, and an egg announces the result. */
const block = node("block", { ...SCREEN, active: false, components: [fillScreen(), part("InputBlocker")] }, [
  skeleton("egg", "animation/ui_yinglingdian_zhaohuan/ui_shendian_zhaohuan", { speed: 1.6 }),
]);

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
        bottom: SHEET + 124,
        stays: true,
        scale: 1.1,
        animation: "animation",
      }),
      counter("held", { x: 256, top: 127, stays: true, width: 170 }),
      countdown("left", "", { top: 131, stays: true, width: 220 }),
      roundButton("help:but", "info", { x: -304, top: 120, stays: true, width: 60 }),
      button("shop:but", "yellow", "i18n_175", { x: -250, y: 420, width: 180, height: 64, size: 24 }),
      { ...recorder(), name: "recorder", x: 304, y: 400 },
      sheet("sheet", { left: 0, right: 0, height: SHEET }, [
        ...slots(),
        heading("special:lab", "i18n_314", 26),
        heading("normal:lab", "i18n_315", 320),
        button("draw_1", "orange", "i18n_310", { ...BUTTON, x: -SIDE, cost: { icon: "", text: "x1" } }),
        button("draw_2", "orange", "i18n_311", { ...BUTTON, x: SIDE, cost: { icon: "", text: "x10" } }),
      ]),
    ],
  );
