import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import {
  ECastType,
  EContextType,
  ETargetType,
  SkillEffectName,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { getPlayerProp } from "#scripts/entity/player_props";
import { getSkillEffect } from "./modified_props";
import { UnitSkill } from "./unit_skill";

type Unit = battle.FightUnit;

/** Replaces an invalid cooldown factor. It is so high that the skill won't be ready again in any fight. */
const BLOCKING_COOLDOWN_FACTOR = 9_999_999;

export const canRunPassives = (unit: Unit) => Boolean(unit._fight_field && unit._unit_controller);

export function getSkillList(unit: Unit, { Aggression, _target_type }: SkillDataConfig) {
  if (Aggression >= 0) return unit._attack_skills;
  return _target_type === ETargetType.ETargetType_Self ? unit._self_skills : unit._defence_skills;
}

function createContext(unit: Unit, skill: battle.UnitSkill) {
  const context = new SkillActionContext();
  const { EContextType_Skill } = EContextType;
  context.reset(unit._fight_field, unit._unit_id, EContextType_Skill, skill._skill_sid, unit._unit_id);
  skill.initSkillVariables(unit, context);
  return context;
}

/** Runs a passive skill. Returns false if one of its conditions isn't met. */
export function runPassive(unit: Unit, skill: battle.UnitSkill, row: SkillDataConfig) {
  const context = createContext(unit, skill);
  const isDue = row._attacker_conditions.every((condition) =>
    condition.checkSkillCondition(unit, context, skill._params),
  );
  if (isDue) {
    for (const action of row._attack_actions) action.doSkillAction(unit, context, skill._params);
    // Mark the skill, so that the next check doesn't run it again.
    skill._skill_init = true;
  }
  context.close();
  return isDue;
}

/** Undoes a skill's actions. A passive skill that never ran has nothing to undo. */
export function undoActions(unit: Unit, skill: battle.UnitSkill, row: SkillDataConfig) {
  if (row._cast_type === ECastType.ECastType_Passive && !skill._skill_init) return;
  const context = createContext(unit, skill);
  for (const action of row._attack_actions) action.undoSkillAction(unit, context, skill._params);
  context.close();
  skill._skill_init = false;
}

export function learnSkillById(unit: Unit, skillId: number, level: number, runsOnce = false) {
  const skill = new UnitSkill(skillId, level);
  if (skill.getSkillData()) unit.learnSkill(-1, skill, 0, runsOnce);
}

/**
 * Learns a skill that the unit doesn't have yet. The same delta may equip a wing and add its senior wing, and
 * each of these teaches the senior wing's skill.
 */
export function learnOnce(unit: Unit, skillId: number) {
  const hasSameId = ({ _skill_sid }: battle.UnitSkill) => _skill_sid === skillId;
  // Also search `_state_skills`, because a passive skill whose conditions aren't met yet has no slot.
  if (!unit.findSkill(skillId) && !unit._state_skills.some(hasSameId))
    learnSkillById(unit, skillId, skillId % 100);
}

/** Returns whether the unit had the skill. */
export function removeSkillById(unit: Unit, skillId: number) {
  const skill = unit.findSkill(skillId);
  if (skill) unit.removeSkill(skill._skill_index);
  return !!skill;
}

/** Returns the skill's cooldown in milliseconds, including `extra` for the attack itself. */
export function getCooldown(unit: Unit, row: SkillDataConfig, extra: number) {
  const scaled = getScaledCooldown(unit, row);
  const { per, abs } = getSkillEffect(unit, row.GroupID, SkillEffectName.CoolDown);
  FightLog.d("skill_cooldown:", 1 + per, abs);
  const cooldownMs = Math.max((scaled + abs) * (1 + per) + extra, row.PrepareTime);
  if (cooldownMs < row.MinCD) {
    notifyView("Cheat", "skill_cd", cooldownMs);
    return row.MinCD;
  }
  return cooldownMs;
}

/**
 * Returns the table's cooldown in milliseconds, scaled for the unit: attack speed shortens that of normal
 * attacks, and `SkillCD` that of skills from equipped books.
 */
function getScaledCooldown(unit: Unit, row: SkillDataConfig) {
  const props = unit._props;
  let cooldownMs = row.CoolDown;
  const isAttack = unit.isNormalAttack(row.ID) || unit.isPartnerAttack(row.ID) || unit.isActor();
  if (isAttack) {
    const speed = (props.AttackSpeed || 1) * (unit.isPlayer() ? 1 : 1 + (props.PartnerAtkSpeed || 0));
    cooldownMs /= speed;
  }
  if (props.SkillCD < 0) {
    notifyView("Cheat", "skill_cd", props.SkillCD);
    const player = unit._player;
    const stored = player ? (getPlayerProp(player, "SkillCDProp")?.Value ?? 0) : 0;
    if (player) props.SkillCD = stored > 0 ? stored : BLOCKING_COOLDOWN_FACTOR;
  }
  return props.SkillCD && unit.isInSkillBagE(row.GroupID) ? cooldownMs * props.SkillCD : cooldownMs;
}
