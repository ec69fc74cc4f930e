/** Data of the summon weeks that is needed without their screens. */
import "./draw_week_data";
