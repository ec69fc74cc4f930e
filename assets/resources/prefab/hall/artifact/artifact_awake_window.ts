/*
 * Builds the window in which an artifact is awakened. The face, name, experience bar and effects
 * are at the top, and the "growth" node below holds the material list, two costs and three
 * buttons. Most vertical sizes are derived from the ones above them, so a change to the effects'
 * height moves and resizes the lower part.
 */
import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { TILE_WIDTH } from "#kit/items";
import { inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";
import { artifactFace, EFFECTS_SIZE, effectsBoards } from "./parts";

const WIDTH = 676;
const HEIGHT = 1148;
const INNER_WIDTH = WIDTH - 56;
const CELL_GAP = 13;
/**
 * Room for five tiles and the four gaps between them. A different number of tiles in a row needs
 * both factors changed.
 */
const ROW_SIZE = { width: 5 * TILE_WIDTH + 4 * CELL_GAP, height: TILE_WIDTH };
const EFFECTS_TOP = 190;
/**
 * The top is 190 + 204 + 12 = 406, just below the effects.
 */
const GROWTH_AREA = { top: EFFECTS_TOP + EFFECTS_SIZE.height + 12, width: INNER_WIDTH };
/**
 * 1148 - 406 - 32 = 710, so 32 stays free under the buttons.
 */
const GROWTH_HEIGHT = HEIGHT - GROWTH_AREA.top - 32;
/**
 * The 190 taken off is for the costs and buttons: the list gets 710 - 190 = 520, its board ends at
 * 534, and the costs start at 710 - 102 - 54 = 554.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 16, height: GROWTH_HEIGHT - 190 };
/**
 * Three widths of 198 in 620 leave gaps of 13 between the left, middle and right button.
 */
const BUTTON_OPTIONS = { width: 198, height: 88, size: 28, bottom: 0 };

/**
 * A table row without tiles of its own. Its layout lines up from the left whatever is added, so an
 * incomplete last row isn't centered.
 */
const row = node("artifact_awake_cell", {
  ...ROW_SIZE,
  components: [part("Layout", { spacing: CELL_GAP, alignX: "left" })],
});

const costCounter = (name: string) =>
  nineSlice(name, "images/kit/pill", { width: 214, height: 46, components: [pressable()] }, [
    sprite("icon:spr", "", { left: -8, width: 54, height: 54 }),
    label("count:lab", "", textStyles.bright, { x: 20, width: 146, height: 38 }),
  ]);

/**
 * The board is 14 higher than the list, and the list starts at 7, so the margin is equal above and
 * below. The negative upper padding pulls the first row up by half a gap.
 */
const growth = node("growth", { ...GROWTH_AREA, height: GROWTH_HEIGHT }, [
  inner("board", { top: 0, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 14 }),
  table("common_table_view", row, {
    top: 7,
    ...LIST_SIZE,
    values: { spacing: CELL_GAP, PaddingUp: -CELL_GAP / 2 },
  }),
  label("none", "i18n_31160006", "text", {
    top: LIST_SIZE.height / 2 - 10,
    width: INNER_WIDTH - 80,
    active: false,
  }),
  node("costs", { bottom: 102, width: INNER_WIDTH, height: 54, components: [rowLayout(28)] }, [
    costCounter("cost1"),
    costCounter("cost2"),
  ]),
  button("btn_select", "blue", "i18n_12080", { ...BUTTON_OPTIONS, left: 0 }),
  button("btn_charge", "green", "i18n_31160005", { ...BUTTON_OPTIONS, x: 0, pays: true }),
  button("btn_awake", "orange", "i18n_31160004", { ...BUTTON_OPTIONS, right: 0 }),
]);

/**
 * "highest" starts hidden and lies at 486, inside the growth area. It would cover the list if both
 * were visible, so it is an alternative to "growth".
 */
export default () =>
  popUp(
    "artifact_awake_window",
    "i18n_31160004",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", panelName: "windowNode", closeName: "btn_close" },
    [
      artifactFace("face", { left: 32, top: 62 }),
      label("name:lab", "", "heading", { left: 164, top: 72, width: 440 }),
      bar("exp", { left: 160, top: 122, width: WIDTH - 192, height: 44, color: "purple", text: "" }),
      ...effectsBoards(INNER_WIDTH, EFFECTS_TOP),
      label("highest", "i18n_1011", "heading", {
        top: GROWTH_AREA.top + 80,
        width: INNER_WIDTH,
        active: false,
      }),
      growth,
    ],
  );
