import type { NodeData } from "#engine/prefab";
import { label, node, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";

export const COLUMN_WIDTH = 226;
const HEIGHT = 330;
const PRIZE_WIDTH = 70;

export interface PodiumStep {
  /** The player's 1-based rank. */
  rank: number;
  x: number;
  height: number;
}

/** The steps, by rank. The first one is in the middle. */
export const podiumSteps: readonly PodiumStep[] = [
  { rank: 1, x: 0, height: 172 },
  { rank: 2, x: -COLUMN_WIDTH, height: 160 },
  { rank: 3, x: COLUMN_WIDTH, height: 154 },
];

/** Creates the nodes of a gloop. Its feet are at `y`. */
type CreateFigure = (feet: { y: number; scale: number }) => NodeData[];

/** One of the best three players: the gloop on a step, with the player's name and prize on its front. */
export const podiumStep = ({ rank, x, height }: PodiumStep, figure: CreateFigure) => {
  const top = height - HEIGHT / 2;
  const prize = { x: 62, y: top - 84, width: PRIZE_WIDTH, height: PRIZE_WIDTH };
  return node(`rank_item${rank - 1}`, { x, bottom: 0, width: COLUMN_WIDTH, height: HEIGHT }, [
    row("step", { y: (height - HEIGHT) / 2 - 10, width: COLUMN_WIDTH - 6, height: height + 20 }),
    ...figure({ y: top - 2, scale: rank === 1 ? 0.84 : 0.78 }),
    sprite("medal", `images/icon/rank_${rank}`, { x: 28 - COLUMN_WIDTH / 2, y: top, width: 56, height: 56 }),
    label("name:lab", "", textStyles.strong, { x: 18, y: top - 28, width: COLUMN_WIDTH - 74, height: 32 }),
    node("head", { x: -66, y: top - 84, width: 62, height: 62 }),
    label("score:lab", "", outlined(26), { y: top - 132, width: COLUMN_WIDTH - 20, height: 34 }),
    node("glow", prize),
    sprite("box:spr", "", { ...prize, components: [pressable()] }),
    sprite("claimed", "images/icon/check", {
      ...prize,
      y: prize.y - 12,
      width: 50,
      height: 50,
      active: false,
    }),
    badge("redpoint", { x: prize.x + 30, y: prize.y + 30, width: 34, height: 34, active: false }),
  ]);
};

/** One of the best three players of a championship: a gloop with its wings on a step. */
export const topPlayer = (step: PodiumStep) =>
  podiumStep(step, ({ y, scale }) => [
    skeleton("wing", "", { y: y + 54 * scale, scale }),
    skeleton("role", "", {
      y,
      scale,
      width: 130,
      height: 130,
      anchorY: 0,
      components: [pressable(1)],
    }),
  ]);
