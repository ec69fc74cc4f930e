import { starSkillWindow } from "../../mount/star_skills";

export default () => starSkillWindow("wing_senior_skill_preview_window", "wing_senior_skill_preview_item");
