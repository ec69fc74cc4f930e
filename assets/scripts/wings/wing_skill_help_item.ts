import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import type { SkillStep } from "./gamedata_wing";

/** Height of the name above the description and the margin below it. */
const EXTRA_HEIGHT = 74;

/** One level of a skill that a wing gains. */
@component("wing_skill_help_item")
export class WingSkillHelpItem extends BaseComponent {
  @ncg("lit") litBackground: Node;
  @ncg("dark") darkBackground: Node;
  @ncg("words") textNode: Node;
  @ncg("words.name:lab") nameLabel: Label;
  @ncg("words.level:lab") levelLabel: Label;
  @ncg("words.des:ric") descriptionLabel: RichText;

  override onLoad() {
    super.onLoad();
    this.descriptionLabel.node.on(NodeEvent.size, this.fit, this);
  }

  initData({ sId, sLevel, unlockLevel }: SkillStep, wingLevel: number) {
    const isReached = wingLevel >= unlockLevel;
    const text = ConfigLoad.SkillData.getDataById(sId)?.SkillInfo;
    this.litBackground.active = isReached;
    this.darkBackground.active = !isReached;
    this.nameLabel.text = `${GameDataRole.getSkillNameById(sId)} i18n_12330(${sLevel})`;
    this.levelLabel.text = isReached ? "" : `i18n_31470004(${unlockLevel})`;
    this.descriptionLabel.text = text ? GF.formatSkillStr(text) : "";
    this.fit();
  }

  private fit() {
    const height = this.descriptionLabel.node.height + EXTRA_HEIGHT;
    for (const node of [this.node, this.litBackground, this.darkBackground, this.textNode])
      node.height = height;
  }
}
