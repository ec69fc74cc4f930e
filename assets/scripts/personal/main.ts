/*
 * The personal screen with its first tab, windows with details about a gloop, the collection book, and the
 * bonds between gloops.
 */
import "./personal_role_view";
import "./personal_view";
import "./personal_role_pop_window";
import "./personal_role_promote_detail";
import "./personal_role_skill_detail";
import "./personal_role_skill_unlock";
import "./promote_skill_preview_window";
import "./collection/handbook_equip";
import "./collection/handbook_guard";
import "./collection/handbook_partner";
import "./collection/handbook_skill";
import "./collection/handbook_wing";
import "./collection/personal_role_handbook_overview";
import "./collection/personal_role_handbook_window";
