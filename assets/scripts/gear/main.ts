/** The player's equipment: weapon and armor, skill books, and pets. */
import "./gamedata_equip";
import "./gamedata_skill";
import "./gamedata_partner";
import "./items_upgrade_window";
import "./partner_type_window";
import "./partner_view";
import "./personal_equip_window";
import "./personal_skill_view";
