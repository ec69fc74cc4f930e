import type { ComponentClass } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import type { StarSkillRow } from "./star_skill_row";

interface Star {
  Skill: number;
  StarLevel: number;
}

interface ShownSkill {
  /** Skill whose name is the window's title. */
  skillId: number;
  /** Level next to the title. */
  level: number;
  curStar: number;
  preview: boolean;
}

/** Shows the skill of a mount or a wing at each of its stars. */
export abstract class StarSkillWindow extends BaseWindow {
  override mask = 204;
  override animType = AnimationType.Scale;
  /** Set by the prefab. */
  declare previewItemPfb: Prefab;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.skill.bg") frame: Node;
  @ncg("windowNode.skill.icon") icon: Node;
  @ncg("windowNode.skill_name:lab") nameLabel: Label;
  @ncg("windowNode.scrollview.view.content") content: Node;

  protected abstract readonly rowClass: ComponentClass<StarSkillRow>;

  protected showStars(stars: readonly Star[], { skillId, level, curStar, preview }: ShownSkill) {
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + stars[0].Skill);
    GF.setTexture(this.frame, GameDataConst.SkillLevelPath + level);
    this.nameLabel.text = `i18n_748(${level}) ${GameDataRole.getSkillNameById(skillId)}`;
    this.content.destroyAllChildren();
    for (const [index, { Skill, StarLevel }] of stars.entries()) {
      const row = GF.instantiate(this.previewItemPfb);
      this.content.addChild(row);
      const entry = { curStar, skillId: Skill, star: StarLevel, preview };
      GF.addScriptComponent(row, this.rowClass).updateView(index, entry);
    }
  }

  @ccg("windowNode.close:but")
  onClickCloseBtn() {
    this.close();
  }
}
