import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";
import { iconCell, iconGrid, joiningChoice } from "./parts";

const PANEL_SIZE = { width: 640, height: 960 };

/** The button that creates a guild. The window sets its price. */
const createButton = button("create", "green", "", {
  y: -396,
  width: 380,
  height: 112,
  pays: true,
  fixed: [
    label("text", "i18n_31710033", outlined(34), { y: 26, width: 340, height: 46 }),
    sprite("item_icon:spr", "images/item/item_11011001", { x: -44, y: -20, width: 42, height: 42 }),
    label("cost:lab", "", outlined(28), { left: 174, y: -20, width: 120, height: 36 }),
  ],
});

export default () =>
  popUp(
    "guild_create_window",
    "i18n_31710033",
    { ...PANEL_SIZE, panelName: "bg", closeName: "close", ribbon: "green" },
    [
      node("icon_layer", { y: 216, width: 560, height: 380 }, [
        inner("back", { width: 560, height: 380, tone: "sky" }),
        iconGrid({ width: 500, height: 330 }),
        iconCell("item", { active: false }),
      ]),
      joiningChoice("con_layer", { y: -134, width: 560 }),
      createButton,
    ],
  );
