import { ref } from "#engine/prefab";
import { KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined } from "#kit/text";

const BUTTON_BOX = { right: 12, top: 5, width: 196, height: 74 };

/** A button that can be held down. The price in front of it moves down with it when it is pressed. */
const upgradeButton = nineSlice(
  "btn",
  `${KIT_FOLDER}button_green`,
  {
    ...BUTTON_BOX,
    components: [
      part("Button", {
        looks: { up: `${KIT_FOLDER}button_green`, down: `${KIT_FOLDER}button_green_down` },
        face: ref("layout"),
        pressDrop: 5,
        pays: true,
      }),
    ],
  },
  [
    node("layout", { y: 4, width: 170, height: 46, components: [rowLayout(6)] }, [
      sprite("coin", "images/item/item_11011002", { width: 42, height: 42 }),
      label("expend", "", outlined(30)),
    ]),
  ],
);

/**
 * A dull row that covers everything but the property's icon and name, and shows what has to be done first. It
 * is a button, because it must keep taps from the price below it, but still let the player scroll the list.
 */
const lockedRow = nineSlice(
  "lock",
  `${KIT_FOLDER}row_done`,
  { width: 688, height: 88, active: false, components: [part("Button")] },
  [
    label("lock", "", "quiet", { left: 94, top: 44, width: 480 }),
    sprite("icon", "images/icon/lock", { right: 24, width: 56, height: 56 }),
  ],
);

/** A property in the upgrade list: its name, its current effect, and the price of the next level. */
export default () =>
  row("hall_upgrade_item", { width: 688, height: 88 }, [
    label("lv", "", "label", { left: 94, top: 45, width: 226 }),
    node("allNode", { left: 330, top: 8, width: 126, height: 68 }, [
      label("all", "", "strong", { width: 126, align: "left" }),
    ]),
    sprite("light", `${KIT_FOLDER}up`, { left: 452, top: 28, width: 26, height: 28, active: false }),
    upgradeButton,
    nineSlice("btn_max", `${KIT_FOLDER}button_yellow`, { ...BUTTON_BOX, components: [part("Button")] }, [
      label("max:lab", "i18n_20", outlined(30), { y: 4, width: 160 }),
    ]),
    lockedRow,
    inner("typeBack", { left: 12, top: 8, width: 68, height: 66, tone: "peach" }),
    sprite("type", "images/hall/upgrade/attack", { left: 17, top: 11, width: 58, height: 58 }),
    label("name", "", "strong", { left: 94, top: 9, width: 216 }),
  ]);
