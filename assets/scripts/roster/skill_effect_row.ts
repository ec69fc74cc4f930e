import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { SkillEffect } from "#scripts/commons/heroes/gamedata_role";
import { formatSkillText } from "#scripts/commons/heroes/skill_text";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";

/** The effect of a star on a skill. */
@component("skill_effect_row")
export class SkillEffectRow extends BaseComponent {
  @ncg("frame:spr") frame: Sprite;
  @ncg("icon:spr") icon: Sprite;
  @ncg("kind:lab") kindLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("des:scroll.view.text:ric") descriptionLabel: RichText;

  /** Shows an effect, or hides the row if there is no skill. */
  show(effect: SkillEffect | undefined) {
    const skill = effect && ConfigLoad.SkillData.getDataById(effect.showSkillId);
    this.node.active = skill !== undefined;
    if (!skill || !effect) return;
    // The last three digits of a skill's ID are its level.
    GF.setTexture(this.frame, GameDataConst.SkillLevelPath + (effect.showSkillId % 1000));
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + effect.baseSkillId);
    this.kindLabel.text = effect.isNewSkill ? "i18n_85" : "i18n_86";
    this.nameLabel.text = skill.SkillName;
    this.descriptionLabel.text = formatSkillText(skill.SkillInfo);
  }
}
