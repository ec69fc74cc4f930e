/*
 * Gloops out of the machine. The legend draw, the hero pools and the ticket card each join with the window that they
 * lead to.
 */
import "./gamedata_draw_role_forever";
import "./draw_role_main";
import "./draw_role_main_window";
import "./draw_role_forever_view";
import "./role_receive_window";
