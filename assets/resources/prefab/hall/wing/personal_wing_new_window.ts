import { DESIGN_SIZE, node, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { badge, panel } from "#kit/panels";
import { tabs } from "#kit/windows";
import { PAGE_SIZE } from "../mount/stages";

const PANEL_AREA = { width: 704, height: PAGE_SIZE.height + 64, y: -46 };
const TAB_WIDTH = 250;
const TABS_POSITION = { x: -76, y: PANEL_AREA.height / 2 + 25 };

export default () =>
  node("personal_wing_new_window", DESIGN_SIZE, [
    panel("windowNode", PANEL_AREA, [
      tabs("toggleGroup", ["i18n_10214", "i18n_15704"], {
        ...TABS_POSITION,
        tabWidth: TAB_WIDTH,
        tabExtras: () => [
          badge("redpoint", { x: TAB_WIDTH / 2 - 20, y: 26, width: 36, height: 36, active: false }),
        ],
      }),
      node(
        "btn_lock",
        {
          x: TABS_POSITION.x + TAB_WIDTH / 2,
          y: TABS_POSITION.y,
          width: TAB_WIDTH,
          height: 78,
          components: [pressable(1)],
        },
        [sprite("sign", "images/icon/lock", { x: TAB_WIDTH / 2 - 34, y: 14, width: 46, height: 46 })],
      ),
      node("contentView", PAGE_SIZE),
      roundButton("close:but", "close", { x: PANEL_AREA.width / 2 - 30, y: PANEL_AREA.height / 2 + 24 }),
    ]),
  ]);
