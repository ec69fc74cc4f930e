import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { WingSkillLine } from "./wing_skill_line";

const OWNED_COLOR = "#FFe49d";
const LOCKED_COLOR = "#9d9d9d";
const SENIOR_COLOR = "#F72025";

/** A skill in the details of a wing. */
@component("wing_skill_info_item")
export class WingSkillInfoItem extends WingSkillLine {
  static readonly resPath = "prefab/hall/wing/detail/wing_skill_info_item";

  @ncg("skill_name_info.lock") lock: Node;

  initData(wingGroupId: number, skillId: number) {
    const isUnlocked = this.showSkill(wingGroupId, skillId);
    this.lock.active = !isUnlocked;
    this.nameLabel.color = isUnlocked ? OWNED_COLOR : LOCKED_COLOR;
  }

  /** Shows the skill of the senior wing that is attached to this wing. */
  initSeniorData(wingGroupId: number, skillId: number) {
    this.showSkill(wingGroupId, skillId);
    this.lock.active = false;
    this.nameLabel.color = SENIOR_COLOR;
  }
}
