/*
 * Adds five numbered slots to the shared selection page, one for each place in the running order.
 */
import { node } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { lineupSlot } from "../../lineup/select_heroes_top_cell";
import { gloopChoice } from "./gloop_choice";

/**
 * Applied to the slot inside each place, not to the place itself, so the row layout works with
 * unscaled widths.
 */
const SCALE = 0.64;
/**
 * Five columns take 695 of the row's 720.
 */
const COLUMN_WIDTH = 139;

/** A gloop, with its position in the running order. */
const runner = (index: number) => ({
  ...lineupSlot("cell", "images/hall/role/role_pos_bg0", `${index}`, 30),
  scaleX: SCALE,
  scaleY: SCALE,
});

export default () =>
  gloopChoice("run_championship_rank_role_window", "i18n_811", { ribbon: "orange", scenery: "grass" }, [
    node(
      "runners",
      { top: 250, pinned: true, width: 720, height: 130, components: [rowLayout(0)] },
      Array.from({ length: 5 }, (_, i) =>
        node(`place${i + 1}`, { width: COLUMN_WIDTH, height: 130 }, [runner(i + 1)]),
      ),
    ),
  ]);
