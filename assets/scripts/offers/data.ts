/* Data managers of all offers. They start with the game. */
import "./vip/data";
import "./welfare/data";
import "./funds/gamedata_fund";
import "./battle_pass/battlepass_data";
import "./accumulated_recharge/data";
import "./ad_free/data";
import "./blessings/blessing_data";
import "./token_event/data";
import "./week_battle_pass/data";
import "./limited_gifts/gamedata_time_limit";
import "./recharge/gamedata_first_recharge";
import "./recharge/dideza_multi_gift";
