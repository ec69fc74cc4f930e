import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, type LabelOptions, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { badge, type InnerTone, inner, panel, ribbon, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { table } from "#kit/windows";

const WIDTH = 680;
const HEIGHT = 910;
const TOP = HEIGHT / 2;
const CARD_SIZE = { width: 612, height: 168 };
const CELL_SIZE = { width: 604, height: 118 };
const LIST_OPTIONS = { y: -232, width: CELL_SIZE.width + 4, height: 376 };
const BUTTON_OPTIONS = { right: 18, width: 180, height: 68, size: 26 };

/**
 * Position and size of the button that frees another player from their liege. In the player's own camp, the
 * button for a revolt takes its place, with the one that calls for help below.
 */
const RESCUE_BUTTON_OPTIONS = {
  x: 198,
  y: TOP - 320,
  width: BUTTON_OPTIONS.width,
  height: BUTTON_OPTIONS.height,
  size: BUTTON_OPTIONS.size,
};

const leftAligned = (options: LabelOptions): LabelOptions => ({ align: "left", ...options });

/** A player's avatar, with name and power beside it. */
const person = (initial: string, y: number): NodeData[] => [
  node(`${initial}_icon:spr`, { left: 18, width: 100, height: 100, components: [part("Sprite")] }),
  label(
    `${initial}_name:lab`,
    "",
    textStyles.heading,
    leftAligned({ left: 136, y: y + 38, width: 270, height: 40 }),
  ),
  sprite("weapon", "images/icon/weapon", { left: 134, y, width: 34, height: 34 }),
  label(`${initial}_fp:lab`, "", textStyles.strong, leftAligned({ left: 174, y, width: 220, height: 34 })),
];

/** A caption, followed by a number. */
const captionedNumber = (caption: string, name: string): NodeData[] => [
  label("caption", caption, textStyles.quiet, leftAligned({ left: 136, y: -40, width: 112, height: 32 })),
  label(name, "", textStyles.strong, leftAligned({ left: 256, y: -40, width: 150, height: 32 })),
];

const card = (name: string, y: number, tone: InnerTone, children: NodeData[]) =>
  inner(name, { y, ...CARD_SIZE, tone }, children);

const cardButton = node("btn", { left: 0, width: 416, height: CARD_SIZE.height, components: [pressable(1)] });

/** A vassal of the camp's owner. */
const vassalRow = row("territory_liege_item", CELL_SIZE, [
  node("icon:spr", { left: 12, width: 88, height: 88, components: [part("Sprite")] }),
  label("name:lab", "", textStyles.strong, leftAligned({ left: 116, y: 28, width: 300, height: 36 })),
  sprite("weapon", "images/icon/weapon", { left: 114, y: -20, width: 32, height: 32 }),
  label("fp:lab", "", textStyles.quiet, leftAligned({ left: 150, y: -20, width: 92, height: 32 })),
  label("tax:lab", "", textStyles.gain, leftAligned({ left: 246, y: -20, width: 194, height: 32 })),
  node("btn", { left: 0, width: 430, height: CELL_SIZE.height, components: [pressable(1)] }),
  button("btn_free", "blue", "i18n_747", { right: 14, width: 140, height: 64, size: 25 }),
]);

/** The liege and the vassals of a camp's owner. */
export default () =>
  node("territory_liege_window", DESIGN_SIZE, [
    panel("board", { width: WIDTH, height: HEIGHT }),
    ribbon("ribbon", "i18n_411", { y: TOP + 2, width: 420, color: "purple" }),
    card("self_info", TOP - 140, "sky", [
      ...person("s", 0),
      ...captionedNumber("i18n_410", "sub_num:lab"),
      cardButton,
      button("btn_conquer", "orange", "i18n_513", { ...BUTTON_OPTIONS, active: false }),
      button("btn_lineup", "blue", "i18n_4", { ...BUTTON_OPTIONS, active: false }),
    ]),
    card("bg_master", TOP - 320, "violet", [
      node("master_info", { ...CARD_SIZE, active: false }, [
        label(
          "heading",
          "i18n_415",
          textStyles.label,
          leftAligned({ left: 136, y: 64, width: 270, height: 26 }),
        ),
        ...person("m", -8),
        sprite("crown", "images/icon/crown", { left: 8, y: 54, width: 48, height: 48 }),
        ...captionedNumber("i18n_413", "m_tax:lab"),
        { ...cardButton, name: "btn_info" },
        button("btn_rebel", "red", "i18n_412", { ...BUTTON_OPTIONS, y: 38 }),
      ]),
      node("none_master", { ...CARD_SIZE, active: false }, [
        sprite("picture", "images/icon/liege", { left: 24, width: 110, height: 110 }),
        label(
          "text",
          "i18n_414",
          textStyles.text,
          leftAligned({ left: 156, width: 430, height: 100, lineHeight: 32 }),
        ),
      ]),
    ]),
    button("rescue:but", "green", "i18n_13173", { ...RESCUE_BUTTON_OPTIONS, active: false }),
    button("askForHelp:but", "green", "i18n_13174", {
      ...RESCUE_BUTTON_OPTIONS,
      y: TOP - 358,
      active: false,
    }),
    label("minions", "i18n_451", textStyles.heading, leftAligned({ left: 62, y: 6, width: 220, height: 40 })),
    row("btn_box", { x: 130, y: 6, width: 340, height: 72, components: [pressable(0.96)], active: false }, [
      label("caption", "i18n_419", textStyles.quiet, leftAligned({ left: 18, width: 236, height: 34 })),
      sprite("chest", "images/icon/treasure", { right: 12, width: 62, height: 62 }),
      badge("redpoint", { right: -4, top: -6, width: 34, height: 34, active: false }),
    ]),
    inner("field", { ...LIST_OPTIONS, width: LIST_OPTIONS.width + 10, height: LIST_OPTIONS.height + 8 }),
    table("common_table_view", vassalRow, { ...LIST_OPTIONS, values: { spacing: 7 } }),
    node("list_none", { ...LIST_OPTIONS, active: false }, [
      sprite("picture", "images/icon/gloops", { y: 104, width: 130, height: 130, opacity: 170 }),
      label("title", "i18n_416", textStyles.heading, { y: 14, width: 540, height: 40 }),
      label("text", "i18n_417", textStyles.quiet, { y: -42, width: 540, height: 64, lineHeight: 29 }),
      button("btn_get", "green", "i18n_418", { y: -126, width: 320, height: 82 }),
    ]),
    roundButton("help_btn", "info", { x: -WIDTH / 2 + 28, y: TOP - 26, width: 62 }),
    roundButton("close", "close", { x: WIDTH / 2 - 22, y: TOP - 22 }),
  ]);
