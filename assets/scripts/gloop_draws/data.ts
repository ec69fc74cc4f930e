/* The data managers, which start with the game. */
import "./gamedata_role_draw";
import "./gamedata_draw_role_forever";
import "./gamedata_draw_role_legend";
