/** The dungeons: the page in the hall, the window of each dungeon, and the results. */
import "./dungeon_item";
import "./dungeon_view";
import "./dungeon_detail_window";
import "./dungeon_sweep_window";
import "./dungeon_result_window";
import "./dungeon_result_window2";
import "./fight_lamp_view";
