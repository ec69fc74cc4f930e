import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";

/**
 * Hooks for all actions of units and attacks. Most do nothing here, because a fight shown on this device
 * reports by callbacks. `ReportFightField` overrides them to write a replay.
 */
export abstract class FieldReport {
  recordAttackBegin(_attack: battle.UnitAttack, _caster: battle.FightUnit, _travel: number) {}
  recordAddUnit(_unit: battle.FightUnit) {}
  recordUnitDead(_unit: battle.FightUnit) {}
  /** Called before the unit's health changes. */
  recordHPChange(_unit: battle.FightUnit, _hp: number) {}
  recordAddHpValue(_unit: battle.FightUnit, _amount: number, _source?: battle.FightUnit) {}
  recordSkillCoolDown(_unit: battle.FightUnit, _skillId: number, _rest: number, _cast: number) {}
  recordClearSkillCooldown(_unit: battle.FightUnit, _skillId: number) {}
  recordChangeCD(_unit: battle.FightUnit, _skillId: number, _change: number) {}
  recordFightUnitMove(_unit: battle.FightUnit, _direction: number, _end: number) {}
  recordUnitStopMove(_unit: battle.FightUnit, _stop: number) {}
  recordPropChange(_unit: battle.FightUnit, _name: string, _value: number) {}
  recordShowDmgHandler(_unit: battle.FightUnit, _isShown: boolean) {}
  recordDmgHandlerChange(_unit: battle.FightUnit, _sourceId: number, _type: number, _change: number) {}
  recordShowWords(_unit: battle.FightUnit, _content: string) {}
  recordBeatBack(_unit: battle.FightUnit, _stateId: number, _distance: number, _time: number) {}
  recordRoleRun(_unit: battle.FightUnit, _speed: number) {}
  recordUpgrade(_unit: battle.FightUnit, _name: string, _value: number) {}
  recordRecordHp(_unit: battle.FightUnit) {}
  /** Called when the unit has resisted the state. */
  recordStateFailed(_unit: battle.FightUnit, _stateId: number) {}
  setHeroDamage(_unitId: number, _amount: number) {}
  setHeroHeal(_unitId: number, _amount: number) {}
  setHeroKill(_unitId: number) {}

  recordAttackFailed(
    unit: battle.FightUnit,
    _attackId: number,
    context: battle.SkillActionContext | null,
    code: number,
  ) {
    notifyView("AttackFailed", unit._unit_id, context?._context_id ?? 0, code);
  }
}
