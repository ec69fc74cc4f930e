import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { badgedButton, button, rowLayout } from "#kit/buttons";
import { TILE_WIDTH } from "#kit/items";
import { palette } from "#kit/palette";
import { type InnerTone, inner } from "#kit/panels";
import { flat, outlined, textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 676;
const HEIGHT = 1140;
const INNER_WIDTH = WIDTH - 56;
const GAP = 13;
const ROW_SIZE = { width: 5 * TILE_WIDTH + 4 * GAP, height: TILE_WIDTH };
const LIST_SIZE = { width: ROW_SIZE.width + 16, height: 4 * (TILE_WIDTH + GAP) - 2 };
const FIELD_SIZE = { width: INNER_WIDTH / 2 - 6, height: 96 };
const VALUE_STYLE = flat(24, palette.text, 700);
const BUTTON_OPTIONS = { width: FIELD_SIZE.width, height: 88, size: 32 };

const valueField =
  (name: string, tone: InnerTone, title: string, options: { left?: number; right?: number }) =>
  (children: NodeData[]) =>
    inner(name, { tone, ...options, bottom: 0, ...FIELD_SIZE }, [
      label("title:lab", title, "quiet", { y: 22, width: FIELD_SIZE.width - 32, height: 30 }),
      ...children,
    ]);

const detail = node(
  "detail",
  { top: 58, width: INNER_WIDTH, height: 252, components: [part("equip_detail")] },
  [
    sprite("quality:spr", "images/item/quality_1", { left: 0, top: 0, width: 138, height: 138 }),
    sprite("icon:spr", "", { left: 22, top: 18, width: 94, height: 94 }),
    label("name:lab", "", "heading", { left: 160, top: 0, width: 440 }),
    label("grade:lab", "", outlined(24), { left: 160, top: 46, width: 200 }),
    label("level:lab", "", "strong", { right: 4, top: 46, width: 200, align: "right" }),
    bar("copies", { left: 156, top: 90, width: INNER_WIDTH - 156, height: 44, color: "green", text: "" }),
    valueField("own", "sand", "i18n_80", { left: 0 })([
      label("value:lab", "", VALUE_STYLE, { y: -18, width: FIELD_SIZE.width - 32 }),
    ]),
    valueField("worn", "leaf", "i18n_110", { right: 0 })([
      node("line", { y: -18, width: FIELD_SIZE.width - 24, height: 36, components: [rowLayout(6)] }, [
        label("value:lab", "", VALUE_STYLE),
        sprite("up", "images/icon/gain", { width: 28, height: 28 }),
        sprite("down", "images/icon/loss", { width: 28, height: 28 }),
        label("change:lab", "", outlined(22)),
      ]),
    ]),
  ],
);

const row = node("personal_equip_cell", {
  ...ROW_SIZE,
  components: [part("Layout", { spacing: GAP, alignX: "left" })],
});

export default () =>
  popUp(
    "personal_equip_window",
    "i18n_726",
    { width: WIDTH, height: HEIGHT, ribbon: "blue", panelName: "windowNode", closeName: "btn_close" },
    [
      detail,
      button("btn_equip", "blue", "i18n_63", { ...BUTTON_OPTIONS, left: 28, top: 322 }),
      button("btn_enhance", "green", "i18n_21", { ...BUTTON_OPTIONS, right: 28, top: 322 }),
      inner("board", { top: 424, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 14 }),
      table("common_table_view", row, {
        top: 431,
        ...LIST_SIZE,
        values: { spacing: GAP, PaddingUp: -GAP / 2 },
      }),
      node("bonus", { bottom: 132, width: INNER_WIDTH, height: 36, components: [rowLayout(10)] }, [
        label("title:lab", "i18n_99", "text"),
        label("prop:lab", "", textStyles.gain),
      ]),
      badgedButton("btn_enhance_all", "green", "i18n_98", { ...BUTTON_OPTIONS, left: 28, bottom: 34 }),
      button("btn_onekey", "yellow", "i18n_8000274", { ...BUTTON_OPTIONS, right: 28, bottom: 34 }),
      button("btn_pub", "orange", "i18n_938", { ...BUTTON_OPTIONS, right: 28, bottom: 34, pays: false }),
    ],
  );
