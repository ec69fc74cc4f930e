import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { formatLevelBonuses } from "#scripts/commons/goods/bonus_texts";
import { GF } from "#scripts/global/definitions/global_functions";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { BubbleWindow } from "./bubble_window";

interface Bonus {
  skillProp: string;
  /** The gloop's level that unlocks the bonus. */
  unlock: number;
}

const YELLOW = "#FFDE26";
const WHITE = "#FFFFFF";
const TEXT_MARGINS = { locked: 40, unlocked: 60 };

/** A bonus for all gloops that comes from a gloop's level, and the level that unlocks it. */
@component("personal_role_skill_detail")
export class PersonalRoleSkillDetail extends BubbleWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_skill_detail";

  @ncg("windowNode.layout.des:lab") descriptionLabel: Label;
  @ncg("windowNode.layout.lock:ric") lockLineLabel: RichText;
  @ncg("windowNode.layout.des2") scope: Node;

  override onShow({ data, level, pos }: { data: Bonus; level: number; pos: Point }) {
    const isLocked = level < data.unlock;
    this.moveBubbleTo(pos);
    this.descriptionLabel.text = formatLevelBonuses(data.skillProp);
    this.lockLineLabel.node.active = isLocked;
    if (isLocked) this.lockLineLabel.text = getLockText(data.unlock);
    GF.setNodeGray(this.descriptionLabel.node, false);
    this.descriptionLabel.color = isLocked ? YELLOW : WHITE;
    for (const text of [this.descriptionLabel.node, this.scope]) GF.setNodeGray(text, isLocked);
    this.fitHeight(isLocked ? TEXT_MARGINS.locked : TEXT_MARGINS.unlocked);
  }
}

const getLockText = (level: number) =>
  withOutline(`<color=${WHITE}>i18n_77</color><color=${YELLOW}>i18n_948(${level})</color>`);
