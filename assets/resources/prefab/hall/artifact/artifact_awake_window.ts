import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import { artifactFace, bothEffects, EFFECTS } from "./parts";

const WIDTH = 676;
const HEIGHT = 1148;
const INNER_WIDTH = WIDTH - 56;
const GAP = 13;
const ROW = { width: 5 * TILE_SIZE + 4 * GAP, height: TILE_SIZE };
const EFFECTS_TOP = 190;
const GROWTH = { top: EFFECTS_TOP + EFFECTS.height + 12, width: INNER_WIDTH };
const GROWTH_HEIGHT = HEIGHT - GROWTH.top - 32;
const LIST = { width: ROW.width + 16, height: GROWTH_HEIGHT - 190 };
const BUTTON = { width: 198, height: 88, size: 28, bottom: 0 };

const row = node("artifact_awake_cell", {
  ...ROW,
  components: [part("Layout", { spacing: GAP, alignX: "left" })],
});

const cost = (name: string) =>
  nineSlice(name, "images/kit/pill", { width: 214, height: 46, components: [pressable()] }, [
    sprite("icon:spr", "", { left: -8, width: 54, height: 54 }),
    label("count:lab", "", textStyles.bright, { x: 20, width: 146, height: 38 }),
  ]);

const growth = node("growth", { ...GROWTH, height: GROWTH_HEIGHT }, [
  inner("board", { top: 0, width: LIST.width + 12, height: LIST.height + 14 }),
  table("common_table_view", row, { top: 7, ...LIST, values: { spacing: GAP, PaddingUp: -GAP / 2 } }),
  label("none", "i18n_31160006", "text", {
    top: LIST.height / 2 - 10,
    width: INNER_WIDTH - 80,
    active: false,
  }),
  node("costs", { bottom: 102, width: INNER_WIDTH, height: 54, components: [rowLayout(28)] }, [
    cost("cost1"),
    cost("cost2"),
  ]),
  button("btn_select", "blue", "i18n_12080", { ...BUTTON, left: 0 }),
  button("btn_charge", "green", "i18n_31160005", { ...BUTTON, x: 0, pays: true }),
  button("btn_awake", "orange", "i18n_31160004", { ...BUTTON, right: 0 }),
]);

export default () =>
  popUp(
    "artifact_awake_window",
    "i18n_31160004",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", panelName: "windowNode", closeName: "btn_close" },
    [
      artifactFace("face", { left: 32, top: 62 }),
      label("name:lab", "", "heading", { left: 164, top: 72, width: 440 }),
      bar("exp", { left: 160, top: 122, width: WIDTH - 192, height: 44, color: "purple", text: "" }),
      ...bothEffects(INNER_WIDTH, EFFECTS_TOP),
      label("highest", "i18n_1011", "heading", { top: GROWTH.top + 80, width: INNER_WIDTH, active: false }),
      growth,
    ],
  );
