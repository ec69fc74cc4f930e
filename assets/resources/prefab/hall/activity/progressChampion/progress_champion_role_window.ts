/*
 * Builds the gloop selection page with a fixed hint and valley scenery.
 */
import { gloopChoice } from "../run_championship_rank/gloop_choice";

export default () =>
  gloopChoice("progress_champion_role_window", "i18n_12785", {
    ribbon: "green",
    scenery: "valley",
    hint: "i18n_31580004",
  });
