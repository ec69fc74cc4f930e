import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { EAttackFailed, ECastType, EControlFlag, ETargetType } from "#scripts/battle/definitions/skill_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";

const FAILED = -1;

/** Whether the skill is cast actively, neither passive nor triggered. */
export function isActive({ _cast_type: cast }: SkillDataConfig) {
  return (
    cast === ECastType.ECastType_Normal ||
    cast === ECastType.ECastType_Append ||
    cast === ECastType.ECastType_Active
  );
}

export function hasTarget({ _target_type: target }: SkillDataConfig) {
  return target === ETargetType.ETargetType_Unit || target === ETargetType.ETargetType_Self;
}

export function isSelfSkill(skill: SkillDataConfig) {
  return skill._target_type === ETargetType.ETargetType_Self;
}

/** Returns 0 if the unit can cast the skill at all, otherwise -1 or an `EAttackFailed`. */
export function canAttack(skill: SkillDataConfig, caster: battle.FightUnit): number {
  if (skill._cast_type === ECastType.ECastType_Passive) return FAILED;
  if (skill._cast_type !== ECastType.ECastType_Normal) return 0;
  if (caster.isPlayer() && skill.ID !== AppConst.PlayerNormalAttckId)
    return caster.canSkillAttack(skill) ? 0 : EAttackFailed.EAttackFailed_NoSkill;
  return caster.canDefaultAttack() ? 0 : EAttackFailed.EAttackFailed_NoAttack;
}

/** Returns 0 if the unit can cast the skill on its target, otherwise -1 or an `EAttackFailed`. */
export function checkAttackerCondition(
  skill: SkillDataConfig,
  caster: battle.FightUnit,
  context: battle.SkillActionContext,
  _position: number,
  params: battle.RunParams,
): number {
  const refused = canAttack(skill, caster);
  if (refused !== 0) return refused;
  if (hasTarget(skill)) {
    const target = isSelfSkill(skill)
      ? caster
      : context._field?.getFightUnit(context.getContextID(caster._unit_id));
    if (target && target !== caster && target.checkControlFlag(EControlFlag.EControlFlag_NotFightUnit))
      return EAttackFailed.EAttackFailed_TargetFailed;
  }
  for (const condition of skill._attacker_conditions)
    if (!condition.checkSkillCondition(caster, context, params))
      return EAttackFailed.EAttackFailed_AttackerFailed;
  return 0;
}

/** Returns 0 if the skill can hit the target, otherwise -1. */
export function checkTargetCondition(
  skill: SkillDataConfig,
  target: battle.FightUnit,
  context: battle.SkillActionContext,
  params: battle.RunParams,
): number {
  if (target.checkControlFlag(EControlFlag.EControlFlag_NotFightUnit)) return FAILED;
  if (skill.Aggression > 0 && target._props.Hp <= 0) return FAILED;
  const row = ConfigLoad.UnitData.getDataById(target._unit_sid);
  if (!row || (skill._damage_mode & row._unit_type) === 0) return FAILED;
  for (const condition of skill._target_conditions)
    if (!condition.checkSkillCondition(target, context, params)) return FAILED;
  return 0;
}

/** Sets the target of a skill. Returns false if there is none. */
export function initSkillTarget(
  skill: SkillDataConfig,
  caster: battle.FightUnit,
  context: battle.SkillActionContext,
): boolean {
  const target = isSelfSkill(skill) ? caster : context._field?.getFightUnit(context._dest_unit_id);
  if (!target) return false;
  context._dest_unit_id = target._unit_id;
  context._dest_pos = target._cur_pos;
  return true;
}
