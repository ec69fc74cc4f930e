import { DESIGN_SIZE, node, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { badge, panel } from "#kit/panels";
import { tabs } from "#kit/windows";
import { PAGE } from "../mount/stages";

const PANEL = { width: 704, height: PAGE.height + 64, y: -46 };
const TAB_WIDTH = 250;
const TABS = { x: -76, y: PANEL.height / 2 + 25 };

export default () =>
  node("personal_wing_new_window", DESIGN_SIZE, [
    panel("windowNode", PANEL, [
      tabs("toggleGroup", ["i18n_10214", "i18n_15704"], {
        ...TABS,
        tabWidth: TAB_WIDTH,
        tabExtras: () => [
          badge("redpoint", { x: TAB_WIDTH / 2 - 20, y: 26, width: 36, height: 36, active: false }),
        ],
      }),
      node(
        "btn_lock",
        { x: TABS.x + TAB_WIDTH / 2, y: TABS.y, width: TAB_WIDTH, height: 78, components: [pressable(1)] },
        [sprite("sign", "images/icon/lock", { x: TAB_WIDTH / 2 - 34, y: 14, width: 46, height: 46 })],
      ),
      node("contentView", PAGE),
      roundButton("close:but", "close", { x: PANEL.width / 2 - 30, y: PANEL.height / 2 + 24 }),
    ]),
  ]);
