import type { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { GameDataWing } from "./gamedata_wing";

const LOCKED_COLOR = "#9d9d9d";

/** A skill of a wing, gray until the wing is unlocked. */
export abstract class WingSkillLine extends BaseComponent {
  @ncg("skill_name_info.skill_name:lab") nameLabel: Label;
  @ncg("skill_name_info.skill_level:lab") levelLabel: Label;
  @ncg("skill_des:ric") descriptionLabel: RichText;

  setActive(isShown: boolean) {
    this.node.active = isShown;
  }

  /** Shows a skill. Returns whether the wing is unlocked. */
  protected showSkill(wingGroupId: number, skillId: number) {
    const isUnlocked = GameDataWing.isHaveItem(wingGroupId);
    const text = ConfigLoad.SkillData.getDataById(skillId)?.SkillInfo;
    this.nameLabel.text = GameDataRole.getSkillNameById(skillId);
    this.levelLabel.text = isUnlocked ? `i18n_12330(${skillId % 100})` : "";
    this.descriptionLabel.text = !text
      ? ""
      : isUnlocked
        ? GF.formatSkillStr(text)
        : withOutline(text, LOCKED_COLOR);
    this.nameLabel.node.parent?.getComponent(Layout)?.updateLayout();
    return isUnlocked;
  }
}
