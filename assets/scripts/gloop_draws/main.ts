/** All draws of gloops, and the card that gives tickets for them. */
import "./gamedata_draw_role_forever";
import "./gamedata_draw_role_legend";
import "./gamedata_role_draw";
import "./draw_role_main_window";
import "./draw_role_forever_view";
import "./draw_role_legend_view";
import "./draw_role_legend_select_cell";
import "./draw_role_legend_select_item";
import "./draw_role_legend_selecte_window";
import "./draw_role_legend_shop_cell";
import "./draw_role_legend_shop_window";
import "./draw_role_privilege_card_window";
import "./shop_draw_role_reward_item";
import "./shop_draw_role_window";
