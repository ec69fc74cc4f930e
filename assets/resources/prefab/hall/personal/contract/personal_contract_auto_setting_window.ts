import { DESIGN_SIZE, KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { card, inner, row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 770;
const ROW_SIZE = { width: WIDTH - 80, height: 76 };
const CHOICE_SIZE = { width: 252, height: 56 };

/** A setting: its title, the selected value, and a checkbox. */
const settingRow = (name: string, title: string, top: number) =>
  row(name, { ...ROW_SIZE, top }, [
    label("title:lab", title, "strong", { left: 20, width: 160 }),
    nineSlice(
      "btn_text",
      `${KIT_FOLDER}field`,
      { x: 58, width: 236, height: 54, components: [pressable(0.96)] },
      [
        label("text:lab", "", "text", { x: -14, width: 176 }),
        sprite("arrow", "images/icon/arrow_down", { right: 10, width: 28, height: 28 }),
      ],
    ),
    sprite(
      "btn_check",
      `${KIT_FOLDER}check_off`,
      { right: 18, width: 54, height: 54, components: [pressable()] },
      [sprite("check", `${KIT_FOLDER}check_on`, { width: 54, height: 54 })],
    ),
  ]);

const orLabel = (name: string, top: number) =>
  label(name, "i18n_38", "quiet", { top, width: 120, height: 30 });

/** Covers the whole screen, so that a tap outside the list closes it. */
const choiceOverlay = node("choices", { ...DESIGN_SIZE, active: false, components: [part("Button")] }, [
  card(
    "list",
    {
      width: 2 * CHOICE_SIZE.width + 34,
      height: 400,
      components: [
        part("Layout", { type: "grid", columns: 2, spacing: 10, padding: 12, fits: true }),
        part("common_labBtn_container"),
      ],
    },
    [
      row("item", { ...CHOICE_SIZE, components: [pressable()] }, [
        label("label:lab", "", "strong", { width: CHOICE_SIZE.width - 24 }),
      ]),
    ],
  ),
]);

export default () =>
  popUp(
    "personal_contract_auto_setting_window",
    "i18n_34",
    { width: WIDTH, height: HEIGHT, ribbon: "blue" },
    [
      inner("board", { top: 60, width: WIDTH - 56, height: 548 }),
      settingRow("quality", "i18n_37", 78),
      settingRow("attr1", "i18n_40", 190),
      orLabel("or1:lab", 268),
      settingRow("attr2", "i18n_41", 300),
      orLabel("or2:lab", 378),
      settingRow("attr3", "i18n_42", 410),
      label("hint:lab", "i18n_36", "quiet", { top: 520, width: WIDTH - 100, height: 64 }),
      button("btn_ok", "green", "i18n_35", { bottom: 40, width: 270, height: 92, pays: true }),
      choiceOverlay,
    ],
  );
