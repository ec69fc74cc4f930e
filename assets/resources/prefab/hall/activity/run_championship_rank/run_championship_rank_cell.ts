/*
 * Builds the row that several championship lists share. The discs and the number take one spot,
 * and so do the prize's glow, reward, box and check mark. Callers add their own nodes through
 * `extra`, which go between the discs and the number, so the number stays readable in front. Node
 * names matter, since the mining ranking finds `score:lab` by its name to move it.
 */
import type { NodeData } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { rowBackgrounds } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";

export const ROW_SIZE = { width: 688, height: 98 };

/**
 * Equals -344, since x counts from the row's center. The discs, at +48, are centered at -296.
 */
export const LEFT_EDGE_X = -ROW_SIZE.width / 2;
/**
 * Centered at 290 (344 - 54), so the prize ends at 329, 15 before the right edge.
 */
const PRIZE_AREA = { x: -LEFT_EDGE_X - 54, width: 78, height: 78 };
/** Colors behind the rank, from the lowest to the best. */
const discColors = ["blue", "purple", "orange"];

/** A player in the list of a championship. */
export const rankCell = (name: string, extra: NodeData[] = []) =>
  node(name, ROW_SIZE, [
    ...rowBackgrounds(ROW_SIZE),
    node("click:but", { ...ROW_SIZE, components: [pressable(1)] }),
    ...discColors.map((color, i) =>
      sprite(`rank_num_bg${i + 1}`, `images/kit/round_${color}`, {
        x: LEFT_EDGE_X + 48,
        width: 62,
        height: 62,
      }),
    ),
    ...extra,
    label("number:lab", "", outlined(28), { x: LEFT_EDGE_X + 48, y: 2, width: 52, height: 40 }),
    node("head", { x: LEFT_EDGE_X + 134, width: 80, height: 80 }),
    label("name:lab", "", "strong", { left: 188, width: 200, height: 34 }),
    label("score:lab", "", textStyles.heading, { x: 130, width: 160, height: 40, align: "right" }),
    node("glow", PRIZE_AREA),
    node("reward", { ...PRIZE_AREA, components: [part("Layout", { shrinks: true, countsScale: true })] }),
    sprite("box:spr", "", PRIZE_AREA),
    sprite("claimed", "images/icon/check", { ...PRIZE_AREA, y: -12, width: 52, height: 52, active: false }),
    badge("redpoint", { x: PRIZE_AREA.x + 30, y: 32, width: 34, height: 34, active: false }),
  ]);

export default () => rankCell("run_championship_rank_cell");
