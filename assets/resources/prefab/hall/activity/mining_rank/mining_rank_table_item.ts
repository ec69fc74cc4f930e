/*
 * Turns the shared championship row into one with two more sprites, a shifted score and its own
 * component, which receives the three arrow images.
 */
import type { NodeData } from "#engine/prefab";
import { part, sprite } from "#kit/build";
import { rankCell } from "../run_championship_rank/run_championship_rank_cell";

/**
 * `level` begins at x 192 (216 - 24). The moved score ends at 184; at its usual x of 130 it would
 * reach 210 and overlap.
 */
const cell = rankCell("mining_rank_table_item", [
  sprite("level", "", { x: 216, y: 8, width: 48, height: 48 }),
  sprite("change", "", { x: 238, y: -20, width: 30, height: 30 }),
]);

/** Moves the score, to leave space for the league that the rank leads to. */
const moveScore = (child: NodeData): NodeData => (child.name === "score:lab" ? { ...child, x: 104 } : child);

export default (): NodeData => ({
  ...cell,
  children: cell.children?.map(moveScore),
  components: [
    part("mining_rank_table_item", {
      downSpr: "images/icon/arrow_down",
      unchangeSpr: "images/icon/equal",
      upSpr: "images/icon/arrow_up",
    }),
  ],
});
