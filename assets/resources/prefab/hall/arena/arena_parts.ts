import { label, type NodeOptions, node, sprite } from "#kit/build";
import { dressedGloop } from "#kit/figures";
import { row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";

const ICON_FOLDER = "images/icon/";

/** A player's leading gloop, for "ArenaFigure" to draw. Its feet are at the node's position. */
export const figure = (name: string, options: NodeOptions = {}) =>
  node(name, { width: 140, height: 130, anchorY: 0, ...options }, [dressedGloop("role")]);

const COLUMN_WIDTH = 216;
/** The steps, by rank. The first one is in the middle. */
const steps = [
  { index: 1, x: 0, height: 112 },
  { index: 2, x: -COLUMN_WIDTH, height: 92 },
  { index: 3, x: COLUMN_WIDTH, height: 78 },
];

const step = ({ index, x, height }: (typeof steps)[number]) =>
  node(`place${index}`, { x, bottom: 0, width: COLUMN_WIDTH, height: 320 }, [
    row("step", { y: -160 + height / 2 - 10, width: COLUMN_WIDTH - 8, height: height + 20 }),
    figure("figure", { y: -160 + height - 2, scale: index === 1 ? 1 : 0.9 }),
    sprite("none", `${ICON_FOLDER}question`, { y: -160 + height + 50, width: 84, height: 84, opacity: 150 }),
    sprite("medal", `${ICON_FOLDER}rank_${index}`, {
      x: -COLUMN_WIDTH / 2 + 26,
      y: -160 + height - 2,
      width: 56,
      height: 56,
    }),
    label("name:lab", "", textStyles.strong, {
      x: 16,
      y: -160 + height - 30,
      width: COLUMN_WIDTH - 66,
      height: 30,
    }),
    ...iconWithNumber("score:lab", "arena", outlined(20), {
      x: -46,
      y: -160 + height - 59,
      width: 120,
      size: 26,
    }),
  ]);

/** The best three players on their steps, 648 wide and 320 high. */
export const podium = (options: NodeOptions = {}) =>
  node("podium", { width: 3 * COLUMN_WIDTH, height: 320, ...options }, steps.map(step));
