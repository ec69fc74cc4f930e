import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { formatSkillText } from "#scripts/commons/heroes/skill_text";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";

export interface SkillLevelEntry {
  level: number;
  skillId: number;
  /**
   * Number of stars that unlocks the level. With 0, the gloop's level unlocks it. With
   * `AppConst.InfiniteStar`, it can't be unlocked.
   */
  star: number;
  /** Gloop level that unlocks this skill level if `star` is 0. */
  gloopLevel: number;
  isOpen: boolean;
}

/** A level of a skill, with its requirement and its effect. */
@component("promote_skill_preview_item")
export class PromoteSkillPreviewItem extends BaseComponent {
  @ncg("locked") locked: Node;
  @ncg("unlocked") unlocked: Node;
  @ncg("mask") mask: Node;
  @ncg("level:lab") level: Label;
  @ncg("cond:lab") condition: Label;
  @ncg("des:ric") descriptionLabel: RichText;
  @ncg({ path: "star", comp: PersonalRoleStar, type: PersonalRoleStar }) star: PersonalRoleStar;

  updateView(_index: number, { level, skillId, star, gloopLevel, isOpen }: SkillLevelEntry) {
    const needsStar = star > 0 && star < AppConst.InfiniteStar;
    this.locked.active = this.mask.active = !isOpen;
    this.unlocked.active = isOpen;
    this.level.text = `i18n_941(${level})`;
    this.descriptionLabel.text = formatSkillText(ConfigLoad.SkillData.getDataById(skillId)?.SkillInfo ?? "");
    this.star.node.active = needsStar;
    if (needsStar) this.star.setStar(star);
    this.condition.node.active = !needsStar;
    this.condition.text = star === 0 ? `i18n_948(${gloopLevel})` : "i18n_942";
  }
}
