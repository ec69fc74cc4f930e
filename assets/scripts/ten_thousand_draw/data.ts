/** What the event of ten thousand summons knows without a screen. */
import "./ten_thousand_draw_manager";
