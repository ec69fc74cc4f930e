import type * as battle from "#scripts/battle/definitions/battle_types";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** A learned skill in one of a unit's slots. */
export class UnitSkill {
  _skill_index = -1;
  /** Whether the actions of a passive skill have run. */
  _skill_init = false;
  _params: number[] = [];

  constructor(
    public _skill_sid = 0,
    /** 0 or less: the slot is free. */
    public _skill_level = 0,
    public _skill_group_id = Math.floor(_skill_sid / 1000),
  ) {}

  isEmpty() {
    return this._skill_level <= 0;
  }

  getSkillData() {
    return ConfigLoad.SkillData.getDataById(this._skill_sid);
  }

  /** Hook for skills that add their own numbers to a context. */
  initSkillVariables(_unit: battle.FightUnit, _context: battle.SkillActionContext) {}
}
