import type * as battle from "./battle_types";
import { FieldTables } from "./field_tables";

/** The record by which a fight is checked. */
export abstract class FieldRecord extends FieldTables {
  readonly _min_skill_cds = new Map<number, number>();

  recordFightBegin() {}

  recordAttackDamage(
    _attackId: number,
    _attackerId: number,
    _contextId: number,
    _damage: battle.DamageInfo,
  ) {}

  recordAttackDamages(
    _attackId: number,
    _attackerId: number,
    _contextId: number,
    _damages: battle.DamageInfo[],
  ) {}

  recordAttackState(
    _unitId: number,
    _added: number,
    _state: battle.SkillState,
    _duration = 0,
    _overlap = 1,
  ) {}

  recordMinSkillCD(_skillId: number, _cooldown: number) {}

  recordFightFieldStage() {}
}
