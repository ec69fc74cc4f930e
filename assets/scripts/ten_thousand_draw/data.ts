/** Data of the event "ten thousand summons" that is needed without its screens. */
import "./ten_thousand_draw_manager";
