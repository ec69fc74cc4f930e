import { counter } from "#kit/bars";
import { DESIGN_SIZE, node } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { badge, panel } from "#kit/panels";
import { tabs } from "#kit/windows";
import { PAGE_SIZE } from "./stages";

const PANEL_AREA = { width: 704, height: PAGE_SIZE.height + 64, y: -66 };
const TAB_WIDTH = 196;

const tabRow = tabs("toggleGroup", ["i18n_11847", "i18n_11848", "i18n_8001049"], {
  x: -44,
  y: PANEL_AREA.height / 2 + 25,
  tabWidth: TAB_WIDTH,
  tabExtras: () => [
    badge("redpoint", { x: TAB_WIDTH / 2 - 20, y: 26, width: 36, height: 36, active: false }),
  ],
});

export default () =>
  node("personal_mount_window", DESIGN_SIZE, [
    panel("windowNode", PANEL_AREA, [
      tabRow,
      node("contentView", PAGE_SIZE),
      roundButton("btn_close", "close", { x: PANEL_AREA.width / 2 - 30, y: PANEL_AREA.height / 2 + 24 }),
    ]),
    node("node_item", { y: -368, width: 420, height: 50 }, [
      node("node_item_layout", { width: 420, height: 50 }, [
        counter("node_item1", { x: -110, width: 180 }),
        counter("node_item2", { x: 110, width: 180 }),
      ]),
    ]),
  ]);
