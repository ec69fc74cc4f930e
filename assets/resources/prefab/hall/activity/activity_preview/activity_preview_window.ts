import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { itemCell } from "#kit/items";
import { badge, plate, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 684;
const HEIGHT = 1040;
const LIST_SIZE = { width: WIDTH - 48, height: HEIGHT - 110 };
const CELL_SIZE = { width: LIST_SIZE.width - 6, height: 190 };

const stateTag = (name: string, text: string, color: string): NodeData =>
  node(name, { right: 12, top: 12, width: 132, height: 34 }, [
    nineSlice("back", `images/kit/fill_${color}`, { width: 132, height: 34 }),
    label("text", text, outlined(19), { width: 120, height: 28 }),
  ]);

const cell = row("activity_preview_cell", { ...CELL_SIZE, components: [{ type: "activity_preview_cell" }] }, [
  nineSlice("bg_cell_underway", "images/kit/row_done", CELL_SIZE),
  sprite("icon:spr", "", { left: 14, width: 150, height: 150 }),
  node("node_layout", { x: 8, width: 300, height: 150 }, [
    label("name:lab", "", "heading", { y: 52, width: 290, height: 40, align: "left" }),
    label("info:lab", "", "quiet", { y: 3, width: 290, height: 60, align: "left" }),
  ]),
  node("node_time", { x: 12, y: -52, width: 298, height: 50 }, [
    label("time:lab", "", "label", { width: 298, height: 50, align: "left" }),
  ]),
  node("reward", { x: 224, y: -22, width: 96, height: 96 }, [
    node(
      "content",
      { width: 96, height: 96, components: [part("Layout", { wraps: true, countsScale: true })] },
      [1, 2, 3, 4].map((number) => itemCell(`item${number}`)),
    ),
    badge("redpoint", { x: 42, y: 42, width: 34, height: 34, active: false }),
  ]),
  stateTag("node_underway", "i18n_8001806", "green"),
  stateTag("node_notopen", "i18n_151", "blue"),
  stateTag("node_time_end", "i18n_1172", "grey"),
  plate("node_unLock", { ...CELL_SIZE, active: false }, [
    sprite("icon", "images/icon/lock", { x: -230, width: 60, height: 60 }),
    label("text:lab", "", "bright", { x: 30, width: 440, height: 60 }),
  ]),
]);

export default () =>
  popUp(
    "activity_preview_window",
    "i18n_8001804",
    { width: WIDTH, height: HEIGHT, ribbon: "green", panelName: "windowNode", closeName: "btn_close:but" },
    [table("ScrollView", cell, { bottom: 26, ...LIST_SIZE })],
  );
