import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, inner, panel, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { partPage } from "../page_size";
import { CELL_STEP, figure } from "./bingo_figure_item";

const GRID_SIZE = 5;
const CHIP_IMAGE = "images/item/item_11022046";
const BOARD_SIZE = { width: 708, height: 580 };
/** Y position of the grid's center. It leaves space for the columns' rewards below the grid. */
const CENTER_Y = 44;
const REWARD_WIDTH = 82;
/** Distance of the lines' rewards from the grid's center. */
const OUTER_OFFSET = 3 * CELL_STEP + 2;

const cells = Array.from({ length: GRID_SIZE * GRID_SIZE }, (_, i) => ({
  x: ((i % GRID_SIZE) - 2) * CELL_STEP,
  y: (2 - Math.floor(i / GRID_SIZE)) * CELL_STEP,
}));

const gridArea = { y: CENTER_Y, width: GRID_SIZE * CELL_STEP, height: GRID_SIZE * CELL_STEP };

const cellBackground = ({ x, y }: (typeof cells)[number], i: number) =>
  node(
    `grid${i + 1}`,
    {
      x,
      y,
      width: CELL_STEP,
      height: CELL_STEP,
      components: [
        part("bingo_grid_item", { darkSpr: "images/kit/inner_violet", lightSpr: "images/kit/button_red" }),
      ],
    },
    [inner("bg", { tone: "violet", width: CELL_STEP - 6, height: CELL_STEP - 6 })],
  );

/**
 * Position of each line's reward, and angle of the line: rows end at the right, columns at the bottom, and
 * diagonals in the lower corners.
 */
const lineEnds = [
  ...[2, 1, 0, -1, -2].map((row) => ({ x: OUTER_OFFSET, y: row * CELL_STEP, angle: 0 })),
  ...[-2, -1, 0, 1, 2].map((column) => ({ x: column * CELL_STEP, y: -OUTER_OFFSET, angle: 90 })),
  { x: OUTER_OFFSET, y: -OUTER_OFFSET, angle: -45 },
  { x: -OUTER_OFFSET, y: -OUTER_OFFSET, angle: 45 },
];

/** A line through the numbers of a complete row, column or diagonal. */
const stroke = ({ x, y, angle }: (typeof lineEnds)[number], i: number) =>
  nineSlice(`line${i}`, "images/kit/fill_yellow", {
    x: angle === 90 ? x : 0,
    y: angle === 0 ? y : 0,
    angle,
    width: GRID_SIZE * CELL_STEP * (i < 10 ? 1 : Math.SQRT2) - 24,
    height: 16,
    opacity: 190,
    active: false,
  });

/** Marks a reward as claimed, and receives its taps. */
const claimState = (size: number): NodeData[] => [
  nineSlice("mask", "images/kit/dark", { width: size, height: size, opacity: 130, active: false }),
  sprite("received", "images/kit/check", { width: size * 0.62, height: size * 0.62, active: false }),
  node("btn", { width: size, height: size, components: [pressable()] }),
];

const lineReward = ({ x, y }: (typeof lineEnds)[number], i: number) =>
  node(`reward${i}`, { x, y, width: REWARD_WIDTH, height: REWARD_WIDTH }, [
    sprite("slot", "images/kit/slot", { width: REWARD_WIDTH, height: REWARD_WIDTH }),
    sprite("icon", "", { y: 6, width: 56, height: 56 }),
    label("count:lab", "", outlined(20), { y: -26, width: REWARD_WIDTH - 10, height: 26 }),
    ...claimState(REWARD_WIDTH),
  ]);

/** Glows that are shown one after the other when a line is complete. */
const bursts = [220, 360, 500].map((size, i) =>
  sprite(`glow${i + 1}`, "images/common/glow", {
    width: size,
    height: size,
    color: palette.brightYellow,
    active: false,
  }),
);

/** A colored disc at the start of each row, with an arrow towards the row's reward. */
const rowStarts = (["red", "orange", "yellow", "green", "blue"] as const).map((color, i) =>
  sprite(
    `start${i + 1}`,
    `images/kit/round_${color}`,
    { x: -OUTER_OFFSET, y: (2 - i) * CELL_STEP, width: 58, height: 58 },
    [sprite("arrow", "images/icon/arrow_right", { y: 2, width: 34, height: 34 })],
  ),
);

const board = panel("board", { ...BOARD_SIZE, y: -44 }, [
  node("bingo_arrow", gridArea, rowStarts),
  node("grid_content", gridArea, cells.map(cellBackground)),
  node("lines", gridArea, lineEnds.map(stroke)),
  node(
    "figure_content",
    gridArea,
    cells.map(({ x, y }, i) => figure(`figure${i + 1}`, x, y)),
  ),
  node("ani_content", gridArea, bursts),
  node("circle_rewards", gridArea, lineEnds.map(lineReward)),
]);

const BOX_WIDTH = 88;
const STEP_TEXTS = ["i18n_395", "i18n_394", "i18n_393", "i18n_392", "i18n_391"];
const PROGRESS_BAR = { width: 500, step: 500 / STEP_TEXTS.length };
const getBoxX = (i: number) => (i + 1) * PROGRESS_BAR.step - PROGRESS_BAR.width / 2;

const box = (i: number) =>
  node(`box${i}`, { x: getBoxX(i), width: BOX_WIDTH, height: BOX_WIDTH }, [
    sprite("quality", "", { width: BOX_WIDTH, height: BOX_WIDTH }),
    sprite("icon", "", { y: 3, width: 60, height: 60 }),
    label("count:lab", "", outlined(20), { y: -28, width: BOX_WIDTH - 12, height: 26, align: "right" }),
    ...claimState(BOX_WIDTH),
    badge("redpoint", { x: 36, y: 36, width: 36, height: 36, active: false }),
  ]);

const barArea = { x: 36, y: 14, width: PROGRESS_BAR.width, height: BOX_WIDTH };

const progress = panel("progress_content", { y: 382, width: 708, height: 166 }, [
  inner("des", { left: 22, y: 0, width: 112, height: 122, tone: "rose" }, [
    label("title:lab", "i18n_390", "strong", { top: 10, width: 108, height: 34 }),
    label("sum:lab", "0", outlined(52, palette.brightYellow), { bottom: 12, width: 100, height: 62 }),
  ]),
  sprite("hot", "images/common/glow", {
    x: barArea.x + getBoxX(STEP_TEXTS.length - 1),
    y: barArea.y,
    width: BOX_WIDTH * 1.35,
    height: BOX_WIDTH * 1.35,
    color: palette.brightYellow,
  }),
  bar("progressBar", { ...barArea, height: 34, color: "purple", progress: 0 }),
  node(
    "rewards",
    barArea,
    STEP_TEXTS.map((_, i) => box(i)),
  ),
  node(
    "nums",
    { ...barArea, y: -50, height: 32 },
    STEP_TEXTS.map((text, i) =>
      label(`num${i}`, text, "quiet", { x: getBoxX(i), width: PROGRESS_BAR.step - 6, height: 30 }),
    ),
  ),
]);

const playButton = (name: string, text: string, count: number, x: number) =>
  button(name, "green", text, {
    x,
    y: -414,
    width: 344,
    height: 108,
    size: 32,
    cost: { icon: CHIP_IMAGE, text: `x${count}` },
  });

export default () =>
  partPage("bingo_main_view", [
    progress,
    plate("act_des", { y: 272, width: 700, height: 52 }, [
      label("act_des:lab", "i18n_398", "brightTiny", {
        width: 684,
        height: 48,
        lineHeight: 21,
      }),
    ]),
    board,
    playButton("one_btn", "i18n_396", 1, -178),
    playButton("ten_btn", "i18n_397", 10, 178),
  ]);
