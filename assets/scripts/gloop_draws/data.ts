/* The data managers, which start with the game. */
import "./gamedata_role_draw";
import "./gamedata_draw_role_forever";
import "./gamedata_draw_role_legend";
import "./gamedata_draw_role_privilege_card";
import "./draw_role_main";
