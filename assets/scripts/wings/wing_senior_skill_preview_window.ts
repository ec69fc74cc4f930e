import { component } from "#engine/component";
import { StarSkillWindow } from "#scripts/commons/stars/star_skill_window";
import { GameDataWing } from "./gamedata_wing";
import { WingSeniorSkillPreviewItem } from "./wing_senior_skill_preview_item";

interface WingSkill {
  /** Item ID of the senior wing. */
  groupId: number;
  /** Whether this is only a preview. If so, no row is dimmed. */
  preview?: boolean;
}

/** The skill of a senior wing at each number of stars. */
@component("wing_senior_skill_preview_window")
export class WingSeniorSkillPreviewWindow extends StarSkillWindow {
  static readonly resPath = "prefab/hall/wing/senior/wing_senior_skill_preview_window";

  protected readonly rowClass = WingSeniorSkillPreviewItem;

  override onShow({ groupId, preview = false }: WingSkill) {
    const stars = GameDataWing.getSeniorDataByGroupId(groupId);
    if (stars.length === 0) return;
    const curStar = GameDataWing.getSeniorWingLevel(groupId);
    const level = curStar || 1;
    this.showStars(stars, { skillId: stars[level - 1].Skill, level, curStar, preview });
  }
}
