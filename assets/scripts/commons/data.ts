/** The data managers that several features share. */
import "./talents/gamedata_mastery";
import "./goods/gamedata_privilege_cards";
import "./heroes/gamedata_role";
import "./heroes/gamedata_lineup";
import "./ranks/gamedata_decorate";
import "./events/gamedata_subscribe";
import "./rewards/lost_results";
import "./goods/possessions";
import "./goods/shop_data";
import "./dungeons/dungeon_list_data";
