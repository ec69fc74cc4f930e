import { component } from "#engine/component";
import { StarSkillRow } from "#scripts/commons/stars/star_skill_row";

/** A row with a senior mount's skill at a certain number of stars. */
@component("mount_senior_skill_preview_item")
export class MountSeniorSkillPreviewItem extends StarSkillRow {}
