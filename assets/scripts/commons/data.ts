/**
 * Loads the data managers that several features share, the module that starts all managers, and the widgets
 * for items.
 */
import "./start/gamedata_manager";
import "./start/gamedata_activity";
import "./badges/red_dot_system";
import "./badges/red_dot_comp";
import "./hall/gamedata_pop_winds";
import "./ranks/gamedata_rank_list";
import "./talents/gamedata_mastery";
import "./shop/gamedata_privilege_cards";
import "./heroes/gamedata_role";
import "./heroes/gamedata_lineup";
import "./ranks/gamedata_decorate";
import "./events/gamedata_subscribe";
import "./rewards/lost_results";
import "./goods/possessions";
import "./shop/shop_data";
import "./dungeons/dungeon_list_data";
import "./goods/goods_widgets";
