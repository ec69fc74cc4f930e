import type { NodeData } from "#engine/prefab";
import { countdown } from "#kit/bars";
import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, panel } from "#kit/panels";
import { table, tabs } from "#kit/windows";
import { LIST_WIDTH, rankRow, rewardRow } from "./rows";

const PANEL_SIZE = { width: 700, height: 900 };
const PAGE_SIZE = { width: LIST_WIDTH + 16, height: 780 };
const OWN_ROW_HEIGHT = 126;

/** A list, and the player's own row below it. */
const listPage = (name: string, cell: () => NodeData, ownCard: NodeData, extraNodes: NodeData[] = []) =>
  node(name, { y: -40, ...PAGE_SIZE }, [
    inner("field", { top: 0, width: PAGE_SIZE.width, height: PAGE_SIZE.height - OWN_ROW_HEIGHT }),
    table("list", cell, {
      top: 6,
      width: LIST_WIDTH,
      height: PAGE_SIZE.height - OWN_ROW_HEIGHT - 12,
      values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
    }),
    { ...ownCard, y: (OWN_ROW_HEIGHT - PAGE_SIZE.height) / 2 - 4 },
    ...extraNodes,
  ]);

const emptyNotice = node("empty", { y: 40, width: 560, height: 320 }, [
  sprite("picture", "images/icon/ranking", { y: 60, width: 150, height: 150 }),
  label("text:lab", "", "heading", { y: -70, width: 540, height: 90 }),
]);

const time = countdown("time", "", { x: 70, y: PANEL_SIZE.height / 2 - 46, width: 220, height: 44 }, [
  label("text:lab", "i18n_13957", "strong", { x: -216, width: 190, align: "right" }),
]);

export default () =>
  node("ultimate_adventurer_rank_window", DESIGN_SIZE, [
    panel("window", { y: -30, ...PANEL_SIZE }, [
      time,
      label("hint:lab", "", "label", { y: PANEL_SIZE.height / 2 - 83, width: 640, height: 28 }),
      listPage("ranking", () => rankRow("ultimate_adventurer_rank_item"), rankRow("own"), [emptyNotice]),
      listPage("rewards", () => rewardRow("ultimate_adventurer_rank_reward"), rewardRow("own")),
      tabs("tabs", ["i18n_423", "i18n_12504"], { y: PANEL_SIZE.height / 2 + 26, tabWidth: 240 }),
      roundButton("close:but", "close", { x: PANEL_SIZE.width / 2 - 26, y: PANEL_SIZE.height / 2 + 14 }),
    ]),
  ]);
