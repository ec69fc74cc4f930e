/** Data about wings: all of them, the player's own, and the time of the next free draw. */
import "./gamedata_wing";
import "./gamedata_draw_wing";
