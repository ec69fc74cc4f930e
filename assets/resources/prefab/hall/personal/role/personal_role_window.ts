import { bar, pill, stars } from "#kit/bars";
import {
  DESIGN_SIZE,
  KIT_FOLDER,
  label,
  nineSlice,
  node,
  part,
  richText,
  skeleton,
  sprite,
} from "#kit/build";
import { button, payable, pressable, roundButton, rowLayout } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { palette } from "#kit/palette";
import { badge, bottomSheet, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";
import { drapes, fillScreen } from "#kit/windows";
import personalRoleCell, { gloopList } from "./personal_role_cell";
import personalRoleSkillView, { SKILL_VIEW_SIZE } from "./personal_role_skill_view";

const ICON_FOLDER = "images/icon/";

/** Upper edge of the panel that covers the stage's floor. */
const SHEET_TOP = 500;
const BUTTON_OPTIONS = { height: 88, size: 32 };

const itemCounter = (name: string, icon: string) =>
  pill(name, icon, "", { width: 150, height: 40, labelName: "num", iconName: "spr_item" });

/** A slot for something that the gloop wears. */
const wornSlot = (name: string, holderName: string, icon: string, y: number) =>
  nineSlice(name, `${KIT_FOLDER}slot`, { x: -298, y, width: 96, height: 96, components: [pressable()] }, [
    sprite("sign", icon, { width: 56, height: 56, opacity: 120 }),
    node(holderName, { width: 96, height: 96 }),
  ]);

const stage = node("stage", { top: 0, pinned: true, width: 720, height: 600 }, [
  sprite("curtains", "images/hall/role/stage", { width: 720, height: 600 }),
  skeleton("wing_spine:ske", "", { y: -134, scale: 1.4 }),
  skeleton("role:ske", "", { y: -134, scale: 1.4 }, [
    node("touch", { y: 60, width: 140, height: 130, components: [part("Button")] }),
  ]),
  node("items", { y: 174, width: 480, height: 40, components: [rowLayout(14)] }, [
    itemCounter("cost", "images/item/item_11012001"),
    itemCounter("crown", "images/item/item_11012002"),
    itemCounter("fragment", `${ICON_FOLDER}fragment`),
  ]),
  sprite("quality:spr", "", { x: -116, y: 130 }),
  stars("star", 3, { y: 130, size: 40 }),
  sprite("race:spr", "", { x: 106, y: 130, width: 54, height: 56, components: [pressable()] }),
  wornSlot("artifact", "artifact_item", `${ICON_FOLDER}rings`, 60),
  wornSlot("wing", "wing_item", `${ICON_FOLDER}wings`, -48),
  sprite("fashion:spr", "", { x: 298, y: 60, width: 88, height: 88, components: [pressable()] }, [
    badge("redpoint", { x: 34, y: 34, width: 34, height: 34, active: false }),
  ]),
  featureButton("troop", `${ICON_FOLDER}line_up`, "i18n_4", { x: 298, y: -30, color: "green" }),
  featureButton("bonds", `${ICON_FOLDER}fetters`, "i18n_65", { x: 298, y: -112, color: "orange" }),
  nineSlice("total_back", `${KIT_FOLDER}dark`, { y: -176, width: 470, height: 36 }),
  richText("total:ric", "brightTiny", { y: -176, lineHeight: 26 }),
]);

const levelRow = node("owned", { top: 26, pinned: true, width: 688, height: 48 }, [
  label("level:lab", "", "heading", { left: 4, width: 150 }),
  bar("exp:pro", { right: 0, width: 528, height: 44, text: "" }),
]);

const buttons = node(
  "buttons",
  {
    top: 292,
    pinned: true,
    width: 688,
    height: BUTTON_OPTIONS.height,
    components: [part("Layout", { type: "row", spacing: 14 })],
  },
  [
    sprite("video:but", `${KIT_FOLDER}round_purple`, { width: 80, height: 80, components: [payable()] }, [
      sprite("icon", `${ICON_FOLDER}ads`, { width: 56, height: 56, y: 4 }),
      nineSlice("tip", `${KIT_FOLDER}level_tag`, { x: 18, y: -28, width: 58, height: 28 }, [
        label("text:lab", "", textStyles.brightTiny, { width: 50, height: 26 }),
      ]),
    ]),
    button("upgrade:but", "green", "i18n_21", {
      ...BUTTON_OPTIONS,
      width: 340,
      cost: { icon: "images/item/item_11012001", text: "0/1" },
    }),
    button("break:but", "orange", "i18n_54", {
      ...BUTTON_OPTIONS,
      width: 340,
      icon: `${ICON_FOLDER}promote`,
    }),
    nineSlice("max", `${KIT_FOLDER}button_yellow`, { width: 340, height: BUTTON_OPTIONS.height }, [
      label("text:lab", "i18n_67", "button", { y: 4, width: 300 }),
    ]),
    button("activate:but", "green", "i18n_69", { ...BUTTON_OPTIONS, width: 340 }),
    button("get:but", "blue", "i18n_68", { ...BUTTON_OPTIONS, width: 340 }),
    button("battle:but", "blue", "i18n_63", { ...BUTTON_OPTIONS, width: 226 }),
  ],
);

const sheet = bottomSheet("sheet", { top: SHEET_TOP }, [
  levelRow,
  node("not_owned", { top: 26, pinned: true, width: 688, height: 48 }, [
    label("text:lab", "i18n_66", "heading", { width: 600 }),
  ]),
  node("center", { top: 84, pinned: true, ...SKILL_VIEW_SIZE }, [
    personalRoleSkillView(),
    node("fashions", { ...SKILL_VIEW_SIZE, active: false }),
  ]),
  gloopList("list", personalRoleCell(), { top: 388, bottom: 0 }),
  buttons,
  nineSlice(
    "long_tips",
    `${KIT_FOLDER}tip`,
    { top: 220, pinned: true, width: 420, height: 76, active: false },
    [label("text:lab", "i18n_31060001", "text", { y: 8, width: 380, height: 40 })],
  ),
]);

const header = node("top", { top: 0, pinned: true, width: 720, height: 120 }, [
  ribbon("ribbon", "", { width: 420, y: 4, color: "blue" }),
  roundButton("back:but", "back", { x: -304 }),
  roundButton("help:but", "info", { x: 304 }),
]);

/** A gloop in front of curtains, its abilities, and a list of all gloops to choose from. */
export default () =>
  node("personal_role_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    node("windowNode", { ...DESIGN_SIZE, components: [fillScreen()] }, [
      drapes(palette.red),
      stage,
      sheet,
      header,
    ]),
  ]);
