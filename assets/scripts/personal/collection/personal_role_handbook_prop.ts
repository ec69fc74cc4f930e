import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

export interface BondLevel {
  level: number;
  bonus: string;
  /** Total level that the bond's gloops have to reach. */
  levelNeed: number;
  isReached: boolean;
}

/** A level of a bond, with its requirement and its bonus. */
@component("personal_role_handbook_prop")
export class PersonalRoleHandbookProp extends BaseComponent {
  @ncg("level:lab") level: Label;
  @ncg("need:lab") needLabel: Label;
  @ncg("bonus:lab") bonusLabel: Label;
  @ncg("reached") reachedMark: Node;

  updateView(_index: number, { level, bonus, levelNeed, isReached }: BondLevel) {
    this.level.text = `i18n_748(${level})`;
    this.needLabel.text = `i18n_31110003(${levelNeed})`;
    this.bonusLabel.text = bonus;
    this.reachedMark.active = isReached;
  }
}
