import { label, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";

const PANEL_SIZE = { width: 680, height: 1020 };
const BOARD_SIZE = { width: 628, height: 804 };
const LIST_SIZE = { width: BOARD_SIZE.width - 12, height: BOARD_SIZE.height - 84 };
const ROW_SIZE = { width: LIST_SIZE.width - 8, height: 116 };

const rewardRow = row("guild_gvg_reward_cell", ROW_SIZE, [
  sprite("medal:spr", "", { left: 22, width: 74, height: 74 }),
  label("rank:lab", "", "heading", { left: 8, width: 102, height: 44, align: "center" }),
  node("items", {
    right: 6,
    width: 490,
    height: 96,
    components: [part("Layout", { type: "row", spacing: 10, alignX: "left", countsScale: true })],
  }),
]);

const tabBar = tabs("toggleContainer", ["i18n_9950", "i18n_9952"], {
  tabWidth: 210,
  names: ["toggle0", "toggle1"],
});

export default () =>
  popUp(
    "guild_gvg_reward_window",
    "i18n_376",
    { ...PANEL_SIZE, ribbon: "orange", panelName: "bg", closeName: "close" },
    [
      node("TOP", { top: 56, width: PANEL_SIZE.width, height: 78 }, [
        node("togglebg", { width: PANEL_SIZE.width, height: 78 }, [tabBar]),
      ]),
      inner("bg", { top: 128, ...BOARD_SIZE }, [
        node("guild", { top: 10, width: BOARD_SIZE.width, height: 60 }, [
          label("label", "", "heading", { width: 340, height: 44 }),
          roundButton("sub", "back", { x: -230, width: 56 }),
          roundButton("add", "next", { x: 230, width: 56 }),
        ]),
        node("personal", { top: 10, width: BOARD_SIZE.width, height: 60, active: false }, [
          label("text", "i18n_31710043", "heading", { width: BOARD_SIZE.width - 40, height: 44 }),
        ]),
        table("common_table_view", rewardRow, { top: 76, ...LIST_SIZE }),
      ]),
      label("lbl_title", "i18n_31710042", "quiet", { bottom: 36, width: BOARD_SIZE.width, height: 36 }),
    ],
  );
