/** The cards with the profiles of players. */
import "./social_personal_topInfo_view";
import "./social_personal_role_equip_view";
import "./social_personal_blop_pet_skill_view";
import "./social_personal_prop_view";
import "./social_friends_menu";
import "./social_personal_v2_window";
import "./social_personal_window";
