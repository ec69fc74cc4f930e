import { component } from "#engine/component";
import { WingSkillLine } from "./wing_skill_line";

/**
 * The skill of a senior wing. Unlike `WingSkillInfoItem`, it has no lock, and its name always has the same
 * color.
 */
@component("wing_senior_skill_info_item")
export class WingSeniorSkillInfoItem extends WingSkillLine {
  static readonly resPath = "prefab/hall/wing/detail/wing_senior_skill_info_item";

  initData(wingGroupId: number, skillId: number) {
    this.showSkill(wingGroupId, skillId);
  }
}
