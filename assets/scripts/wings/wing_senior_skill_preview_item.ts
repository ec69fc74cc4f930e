import { component } from "#engine/component";
import { StarSkillRow } from "#scripts/commons/stars/star_skill_row";

/** The skill of a senior wing at one number of stars. */
@component("wing_senior_skill_preview_item")
export class WingSeniorSkillPreviewItem extends StarSkillRow {}
