import { component } from "#engine/component";
import { StarSkillRow } from "#scripts/commons/stars/star_skill_row";

/** A row with a senior wing's skill at a certain number of stars. */
@component("wing_senior_skill_preview_item")
export class WingSeniorSkillPreviewItem extends StarSkillRow {}
