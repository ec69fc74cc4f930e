import { counter } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { badgedButton, button, pressable } from "#kit/buttons";
import { badge, card, inner, panel, plate, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { fill } from "#kit/windows";

const PAGE_SIZE = { width: 720, height: 936 };
const TILE_SIZE = { width: 148, height: 176 };
const ICON_WIDTH = 132;
const DAY_SIZE = { width: 86, height: 92 };

/** Positions of the seven types of relics: four in the upper row, three in the lower one. */
const typePositions = [1, 2, 3, 4, 5, 6, 7].map((type) => ({
  type,
  x: type < 5 ? (type - 2.5) * 160 : (type - 6) * 160,
  y: type < 5 ? 94 : -94,
}));

const relicType = ({ type, x, y }: (typeof typePositions)[number]) =>
  card(`item${type}`, { ...TILE_SIZE, x, y, components: [pressable()] }, [
    inner("back", { y: 10, width: 104, height: 104 }),
    sprite("icon:spr", "", { y: 12, width: ICON_WIDTH, height: ICON_WIDTH }),
    plate("cover", { y: 12, width: ICON_WIDTH, height: ICON_WIDTH, opacity: 120 }),
    sprite("lock", "images/icon/lock", { y: 12, width: 60, height: 60 }),
    node("corner", { x: -48, y: 60, width: 44, height: 44 }, [
      sprite("type:spr", "", { width: 44, height: 44 }),
    ]),
    label("level:lab", "", outlined(22), { y: -64, width: 130 }),
    badge("redpoint", { x: 62, y: 76, width: 36, height: 36, active: false }),
  ]);

const openingDay = (type: number) =>
  inner(`item${type}`, { ...DAY_SIZE, x: (type - 4) * 91 }, [
    sprite("icon:spr", "", { y: 8, width: 58, height: 58 }),
    plate("overlay", { ...DAY_SIZE, opacity: 210 }, [
      sprite("lock", "images/icon/lock", { y: 16, width: 36, height: 36 }),
      label("time:lab", "i18n_733", outlined(18), { y: -24, width: DAY_SIZE.width - 8, height: 40 }),
    ]),
  ]);

/** The relics, as a page of the personal screen. */
export default () =>
  node("personal_remains_view", { ...PAGE_SIZE, components: [fill()] }, [
    panel("board", { width: 704, height: 924 }),
    label("found:lab", "i18n_940", "heading", { left: 40, y: 416, width: 380 }),
    counter("cost_item", { x: 236, y: 416, width: 180 }),
    inner("relics", { y: 190, width: 660, height: 396, tone: "sky" }, typePositions.map(relicType)),
    node(
      "open_time",
      { y: -68, width: 660, height: DAY_SIZE.height, components: [part("personal_remains_open_time")] },
      [1, 2, 3, 4, 5, 6, 7].map(openingDay),
    ),
    row("bonus", { y: -204, width: 660, height: 140 }, [
      label("title:lab", "i18n_99", "strong", { left: 20, width: 280 }),
      label("value:lab", "", "gain", { left: 305, y: -14, width: 330, height: 110 }),
    ]),
    button("btn_book", "blue", "i18n_118", { x: -190, y: -375, width: 240, height: 100, size: 34 }),
    badgedButton("btn_find", "green", "i18n_117", {
      x: 130,
      y: -375,
      width: 360,
      height: 108,
      size: 34,
      cost: { icon: "", text: "" },
    }),
  ]);
