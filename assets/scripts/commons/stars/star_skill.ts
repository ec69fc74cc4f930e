import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import type { StarRow } from "./star_facts";

/** The skill of a mount or a wing with stars. Its image is the same for all stars. */
@component("star_skill")
export class StarSkill extends BaseComponent {
  @ncg({ path: "bg", type: "Sprite" }) frame: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("name.name:lab") nameLabel: Label;
  @ncg("des:ric") descriptionLabel: RichText;

  /** Shows the skill at a number of stars. With 0, shows the skill of the first star. */
  show(rows: readonly StarRow[], star: number) {
    const level = Math.max(star, 1);
    const row = rows[level - 1];
    if (!row) return;
    const skill = ConfigLoad.SkillData.getDataById(row.Skill);
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + rows[0].Skill);
    GF.setTexture(this.frame, GameDataConst.SkillLevelPath + level);
    this.nameLabel.text = skill?.SkillName ?? "";
    this.descriptionLabel.text = skill?.SkillInfo ?? "";
  }
}
