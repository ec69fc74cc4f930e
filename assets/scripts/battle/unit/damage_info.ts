import type * as battle from "#scripts/battle/definitions/battle_types";
import { ESkillResult } from "#scripts/battle/definitions/skill_enum";

/** The record of one hit. */
export class DamageInfo {
  _stage_id = 1;
  _damage_result = ESkillResult.ESkillResult_NORMAL;
  _src_gloop_id = 0;
  _src_corp_id = 0;
  _target_id = 0;
  /** Damage that got past the shields. */
  _damage_sum = 0;
  /** Damage that the target took, even beyond its remaining health; 0 if it ignores damage. */
  _rdamage_sum = 0;
  _damage_back = 0;
  _absorb_hp = 0;

  constructor(other?: battle.DamageInfo) {
    if (other) this.clone(other);
  }

  clone(other: battle.DamageInfo) {
    this._stage_id = other._stage_id;
    this._damage_result = other._damage_result;
    this._src_gloop_id = other._src_gloop_id;
    this._src_corp_id = other._src_corp_id;
    this._target_id = other._target_id;
    this._damage_sum = other._damage_sum;
    this._rdamage_sum = other._rdamage_sum;
    this._damage_back = other._damage_back;
    this._absorb_hp = other._absorb_hp;
  }

  clear() {
    this.clearDamage();
    this._stage_id = 1;
    this._src_gloop_id = 0;
    this._src_corp_id = 0;
    this._target_id = 0;
  }

  /** Resets the record, except for the stage, the target and the source of the damage. */
  clearDamage() {
    this._damage_result = ESkillResult.ESkillResult_NORMAL;
    this._damage_sum = 0;
    this._rdamage_sum = 0;
    this._damage_back = 0;
    this._absorb_hp = 0;
  }
}

/** Whether a hit had any effect that has to be recorded. */
export function hasDamage(record: battle.DamageInfo) {
  return record._damage_sum !== 0 || record._damage_back !== 0 || record._absorb_hp !== 0;
}
