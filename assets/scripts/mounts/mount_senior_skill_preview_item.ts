import { component } from "#engine/component";
import { StarSkillRow } from "#scripts/commons/stars/star_skill_row";

/** The skill of a senior mount at one number of stars. */
@component("mount_senior_skill_preview_item")
export class MountSeniorSkillPreviewItem extends StarSkillRow {}
