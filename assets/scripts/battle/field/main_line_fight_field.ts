import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { MainLineFieldController } from "./main_line_field_controller";
import { RelayFightField } from "./relay_fight_field";

/** The main line: the fights in the hall, with the whole line-up. */
export class MainLineFightField extends RelayFightField {
  _leaderId = 0;

  override createFieldController(): battle.FieldController {
    this._fight_controller = new MainLineFieldController(this);
    return this._fight_controller;
  }

  /** Sets the line-up by position, the leader first; 0 stands for an empty position. */
  initSubstituteUnitIds(lineup: readonly number[]) {
    const [leader, ...others] = lineup;
    this._leaderId = leader;
    this._substitute_unit_ids = others.filter((id) => id);
  }

  getCurrSubstitute(): number[] {
    return this._substitute_unit_ids;
  }

  protected override getLeaderSkills(fallen: battle.FightUnit) {
    return fallen.getSelfSkill(this._leaderId);
  }

  /** Passes cooldowns on to the next gloop, otherwise falling would be an advantage. */
  protected override prepareSubstitute(unit: battle.FightUnit, lead: battle.FightUnit | null) {
    super.prepareSubstitute(unit, lead);
    for (const skill of unit._unit_skill) {
      if (!skill || skill.isEmpty()) return;
      const ready = lead?._skill_cooldowns.get(skill._skill_sid);
      if (ready) unit._skill_cooldowns.set(skill._skill_sid, ready);
    }
  }

  protected override onSubstituteEntered(unit: battle.FightUnit) {
    notifyView("ChangeRole", unit, false);
  }
}
