/*
 * Builds the championship row with a fourth rank disc, inactive at first and slightly larger.
 */
import { sprite } from "#kit/build";
import { LEFT_EDGE_X, rankCell } from "../run_championship_rank/run_championship_rank_cell";

export default () =>
  rankCell("progress_champion_rank_cell", [
    sprite("rank_num_bg4", "", { x: LEFT_EDGE_X + 48, width: 68, height: 68, active: false }),
  ]);
