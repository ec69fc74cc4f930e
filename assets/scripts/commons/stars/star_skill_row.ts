import type { Node } from "#engine/node";
import { NodeEvent } from "#engine/node";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";

export interface StarSkillEntry {
  /** Number of stars that the player has reached; 0 while locked. */
  curStar: number;
  skillId: number;
  star: number;
  /** Whether this is a preview, which dims no row. */
  preview: boolean;
}

/** Total margin above and below the description. */
const MARGIN = 60;

/** The effect of a skill at one of its stars. The row grows with a long description. */
export abstract class StarSkillRow extends BaseComponent {
  @ncg("unlock_bg") unlockBg: Node;
  @ncg("des:ric") descriptionLabel: RichText;
  @ncg("mask") mask: Node;
  @ncg("stars") stars: Node;

  override onLoad() {
    super.onLoad();
    this.descriptionLabel.node.on(NodeEvent.size, this.fit, this);
  }

  updateView(_index: number, { curStar, skillId, star, preview }: StarSkillEntry) {
    const isLit = preview || curStar === star;
    this.unlockBg.active = isLit;
    this.mask.active = !isLit;
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < star;
    const text = ConfigLoad.SkillData.getDataById(skillId)?.SkillInfo;
    this.descriptionLabel.text = text ? GF.formatSkillStr(text) : "";
    this.fit();
  }

  private fit() {
    const height = this.descriptionLabel.node.height + MARGIN;
    for (const node of [this.node, this.unlockBg, this.mask]) node.height = height;
  }
}
