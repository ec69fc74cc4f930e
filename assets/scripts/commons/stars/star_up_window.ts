import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseBonus } from "./mount_facts";
import type { StarRow } from "./star_facts";

/** Duration of one turn of the light, in seconds. */
const SECONDS_PER_TURN = 2;

/** Shown when a mount or a wing gains a star, with its skill and its bonus. */
export abstract class StarUpWindow extends BaseWindow {
  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.light") light: Node;
  @ncg("windowNode.titleNode.title:lab") nameLabel: Label;
  @ncg("windowNode.stars") stars: Node;
  @ncg("windowNode.skill") skill: Node;
  @ncg({ path: "windowNode.skill.icon", type: "Sprite" }) skillIcon: Sprite;
  @ncg({ path: "windowNode.skill.bg", type: "Sprite" }) skillFrame: Sprite;
  @ncg("windowNode.skill.title:lab") skillTitleLabel: Label;
  @ncg("windowNode.skill.des:ric") descriptionLabel: RichText;
  @ncg("windowNode.attr") attr: Node;
  @ncg("windowNode.attr.attrName:lab") attrNameLabel: Label;
  @ncg("windowNode.attr.attrValue:lab") attrValueLabel: Label;
  /** Vertical position of the bonus when it is below a skill. */
  private yBelowSkill = 0;

  override onLoad() {
    super.onLoad();
    this.yBelowSkill = this.attr.y;
  }

  override onShowFinish() {
    AudioHelper.playEffect(Const.Music.Complete);
    tweens.stopTarget(this.light);
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: 360 }))
      .start();
  }

  override onClose() {
    tweens.stopTarget(this.light);
  }

  protected showStar(rows: readonly StarRow[], star: number, skillTitle: string | undefined) {
    const row = rows[Math.max(star, 1) - 1];
    const { name, value } = parseBonus(row.OwnAttributes.at(-1) ?? "");
    this.attrNameLabel.text = name;
    this.attrValueLabel.text = `+${value}`;
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < star;
    this.skill.active = skillTitle !== undefined;
    this.attr.y = skillTitle === undefined ? this.skill.y : this.yBelowSkill;
    if (skillTitle === undefined) return;
    GF.setTexture(this.skillIcon, GameDataConst.SkillIconPath + rows[0].Skill);
    GF.setTexture(this.skillFrame, GameDataConst.SkillLevelPath + (row.Skill % 100));
    this.skillTitleLabel.text = skillTitle;
    this.descriptionLabel.text = ConfigLoad.SkillData.getDataById(row.Skill)?.SkillInfo ?? "";
  }

  @ccg("windowNode.close")
  onClickClose() {
    this.close();
  }
}
