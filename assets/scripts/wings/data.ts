/** What wings there are, which the player has, and when the next one is free. */
import "./gamedata_wing";
import "./gamedata_draw_wing";
