import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { itemCell } from "#kit/items";
import { badge, card, inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 680;
const HEIGHT = 1020;
const LIST_SIZE = { width: WIDTH - 48, height: HEIGHT - 86 };
const CELL_SIZE = { width: LIST_SIZE.width - 6, height: 300 };
const GLOOP_WIDTH = 92;

const positionTag = (name: string, text: string, color: string) =>
  nineSlice(name, `images/kit/fill_${color}`, { width: 84, height: 26 }, [
    label("text:lab", text, outlined(19), { width: 78, height: 24 }),
  ]);

const gloopTile = node("lineup_recommend_item", { width: GLOOP_WIDTH, height: GLOOP_WIDTH + 20 }, [
  inner("tile", { tone: "sky", y: 8, width: GLOOP_WIDTH - 6, height: GLOOP_WIDTH - 6 }),
  sprite("icon", "", { y: 10, width: 72, height: 72 }),
  sprite("quality", "", { x: -20, y: 42, width: 54, height: 32 }),
  nineSlice("mask", "images/kit/dark", { y: 8, width: GLOOP_WIDTH - 6, height: GLOOP_WIDTH - 6 }, [
    label("text:lab", "i18n_8001846", outlined(18), { width: 80, height: 46 }),
  ]),
  node("title", { y: -40, width: 84, height: 26 }, [
    positionTag("battle", "i18n_5", "red"),
    positionTag("support", "i18n_6", "blue"),
  ]),
]);

const teamCell = card(
  "lineup_recommend_cell",
  { ...CELL_SIZE, components: [part("lineup_recommend_cell", { pfbBlop: new Prefab(gloopTile) })] },
  [
    node("top", { top: 12, width: CELL_SIZE.width, height: 110 }, [
      label("name", "", "heading", { left: 23, y: 26, width: 320, height: 42 }),
      node("Layout", { width: CELL_SIZE.width, height: 110 }, [
        richText("progress", "brightSmall", { x: -290, y: -18, anchorX: 0, maxWidth: 330, lineHeight: 30 }),
        node("reward", { x: 244, y: 5, width: 96, height: 96 }, [
          node("content", { width: 96, height: 96 }, [itemCell("reward_item", { scale: 0.86 })]),
          badge("redpoint", { x: 42, y: 42, width: 34, height: 34, active: false }),
        ]),
      ]),
    ]),
    inner("board", { y: -24, width: CELL_SIZE.width - 28, height: 124 }),
    node("content", {
      y: -24,
      width: CELL_SIZE.width - 36,
      height: 112,
      components: [part("Layout", { type: "row", spacing: 7 })],
    }),
    node("btm", { bottom: 14, width: CELL_SIZE.width, height: 40 }, [
      label("des", "", "quiet", { width: CELL_SIZE.width - 40, height: 40 }),
    ]),
  ],
);

export default () =>
  popUp("lineup_recommend_window", "i18n_8001845", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    table("list", teamCell, { bottom: 26, ...LIST_SIZE, values: { spacing: 10 } }),
  ]);
