/** Dungeons: the page of the hall, the window of each, and what comes after a fight. */
import "./dungeon_item";
import "./dungeon_view";
import "./dungeon_detail_window";
import "./dungeon_sweep_window";
import "./dungeon_result_window";
import "./dungeon_result_window2";
import "./fight_lamp_view";
