import { label, node, part, sprite } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";

const PANEL_SIZE = { width: 690, height: 1060 };
const ROW_SIZE = { width: 616, height: 114 };
const BOARD_AREA = { bottom: 24, width: PANEL_SIZE.width - 44, height: PANEL_SIZE.height - 158 };

const dayRow = row("lucky_card_all_rewards_item", ROW_SIZE, [
  sprite("dot", "images/icon/star", { left: 18, width: 44, height: 44 }),
  label("title:lab", "i18n_387", "strong", { left: 70, width: 150, height: 40 }),
  node("rewards", {
    right: 18,
    width: 330,
    height: 100,
    components: [part("Layout", { spacing: 12, countsScale: true, alignX: "right" })],
  }),
]);

export default () =>
  popUp("lucky_card_all_rewards_window", "i18n_376", { ...PANEL_SIZE, y: -30, ribbon: "orange" }, [
    tabs("tabs", ["i18n_11553", "i18n_11554", "", ""], {
      y: PANEL_SIZE.height / 2 - 96,
      tabWidth: 162,
      components: [part("Layout", { spacing: 4 })],
    }),
    inner("board", BOARD_AREA),
    table("list", dayRow, {
      bottom: 32,
      width: ROW_SIZE.width,
      height: BOARD_AREA.height - 16,
      values: { spacing: 8, PaddingUp: 4, PaddingDown: 4 },
    }),
  ]);
