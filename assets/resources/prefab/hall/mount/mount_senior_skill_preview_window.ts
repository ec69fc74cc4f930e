import { starSkillWindow } from "./star_skills";

export default () => starSkillWindow("mount_senior_skill_preview_window", "mount_senior_skill_preview_item");
