/** Mounts: the one that the player rides, those with skills, and the trial that gives food for them. */
import "./mount_senior_skill_preview_item";
import "./mount_senior_skill_preview_window";
import "./mount_shadow_debug_window";
import "./mount_detail_window";
import "./fight_mount_view";
import "./mount_page_item";
import "./personal_mount_window";
import "./personal_mount_junior_view";
import "./personal_mount_senior_view";
import "./personal_mount_senior_cell";
import "./personal_mount_senior_item";
import "./personal_mount_senior_pop_window";
import "./personal_mount_equip_view";
import "./personal_mount_equip_cell";
import "./personal_mount_equip_item";
