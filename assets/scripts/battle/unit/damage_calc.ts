import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import {
  EControlFlag,
  EDamageType,
  EEventType,
  ESkillResult,
  SkillEffectName,
} from "#scripts/battle/definitions/skill_enum";
import { FightStatisticsHelper } from "#scripts/battle/field/fight_statistics";
import { AppConst } from "#scripts/protocol/app_const";
import { doSkillEventRaise } from "./mark_skills";
import { getModifiedFightProp, getModifiedRecoverAddonProp, getSkillEffect } from "./modified_props";
import { calculatePartnerAllAttack } from "./partner_attack";
import { isActive } from "./skill_checks";

const { LuckyCritMul, ParryFactor, PlayerNormalAttckId } = AppConst;

const MIN_FINAL_FACTOR = 0.3;

const MISS_DAMAGE = 1;

const isNoticeable = (value: number) => value > 0.001 || value < -0.001;

/** A hit while its damage is calculated. */
class Hit {
  /** Product of the factors for crits, kinds of skills and kinds of targets. */
  factor = 1;
  bonus = 0;
  /**
   * Factor from the final damage properties of both units. Stays 0 for skills that don't roll for hits and
   * crits, so these do no damage.
   */
  finalFactor = 0;
  isMissed = false;

  constructor(
    readonly skill: SkillDataConfig,
    readonly attacker: battle.FightUnit,
    readonly target: battle.FightUnit,
    readonly context: battle.SkillActionContext,
    readonly raisesEvents: boolean,
  ) {}

  getAttackerProp(name: Parameters<typeof getModifiedFightProp>[1]) {
    return getModifiedFightProp(this.attacker, name, this.skill);
  }

  getTargetProp(name: Parameters<typeof getModifiedFightProp>[1]) {
    return getModifiedFightProp(this.target, name, this.skill);
  }

  /** Runs the skills of both units that react to these events. */
  raiseEvents(toAttacker: EEventType, toTarget: EEventType) {
    const { skill, attacker, target, context } = this;
    doSkillEventRaise(skill, attacker, target, toAttacker, context, true);
    doSkillEventRaise(skill, target, attacker, toTarget, context, true);
  }
}

/** Calculates and applies the damage of a hit. The order of the random draws is part of the rules. */
export const DamageCalc = {
  calcDamage(
    skill: SkillDataConfig,
    target: battle.FightUnit,
    context: battle.SkillActionContext,
    raisesEvents: boolean,
    params: battle.RunParams,
  ) {
    const field = target._fight_field;
    const attacker = field.getFightUnit(context.getContextID(target._unit_id) || context._src_unit_id);
    if (!attacker) return;
    const hit = new Hit(skill, attacker, target, context, raisesEvents);
    const record = context._damage_context;

    if (skill.Aggression > 0 && isActive(skill)) rollHit(hit);
    const { attack, factor } = getStrength(hit, params);
    // Treat a factor of NaN as 0, so that it doesn't spoil the sums of the fight.
    let sum = factor || 0;
    let lostHealth = 0;
    if (isNoticeable(factor)) {
      const damage = hit.isMissed ? MISS_DAMAGE : calculateDamage(hit, attack, factor, params);
      sum = applyShields(hit, target, attacker, damage);
      lostHealth = target.handleDamage(attacker._unit_id, sum, context);
      if (lostHealth > 0) field.setHeroDamage(attacker._unit_id, lostHealth);
      else field.setHeroHeal(attacker._unit_id, -lostHealth);
    }
    stealLife(hit, sum);
    record._damage_sum = sum;
    context._damage_sum += sum;
    record._rdamage_sum = lostHealth;

    let reflected = 0;
    if (!hit.isMissed) {
      for (const action of skill._target_actions) action.doSkillAction(target, context, params);
      const canReflect =
        !attacker.isPartner() &&
        !attacker.isAssistor() &&
        record._damage_result !== ESkillResult.ESkillResult_BLEED;
      if (canReflect) reflected = sum * (hit.getTargetProp("BackDmgProp") - attacker._props.AntiBackDmgProp);
    }
    const raisesDamageEvents = raisesEvents && isActive(skill) && skill.Aggression > 1;
    if (raisesDamageEvents) hit.raiseEvents(EEventType.EEventType_Damage, EEventType.EEventType_Damaged);
    if (reflected > 0) {
      const damageLeft = applyShields(hit, attacker, undefined, reflected);
      record._damage_back = attacker.handleDamage(target._unit_id, damageLeft, context);
      if (raisesDamageEvents) {
        doSkillEventRaise(skill, target, attacker, EEventType.EEventType_Back, context, true);
        doSkillEventRaise(skill, attacker, target, EEventType.EEventType_Backed, context, true);
      }
    }
  },

  /** Returns the skill's damage at the current stage of the attack, as a multiple of the attack value. */
  calSkillDamage(
    unit: battle.FightUnit,
    skill: SkillDataConfig,
    context: battle.SkillActionContext,
    params: battle.RunParams,
  ): number {
    const { per, abs } = getSkillEffect(unit, skill.GroupID, SkillEffectName.ParamDamage);
    const stages = skill._param_damage;
    if (stages.length === 0) return skill.Damage * (1 + per) + abs;
    const stage = Math.max(1, Math.min(context._damage_context._stage_id, stages.length));
    return stages[stage - 1].getValue(unit, context, params) * (1 + per) + abs;
  },

  calPreDamage(
    skill: SkillDataConfig,
    _unit: battle.ActingUnit,
    context: battle.SkillActionContext,
    params: battle.RunParams,
  ) {
    const source = context._field?.getFightUnit(context._src_unit_id);
    if (!source) return;
    const damage = DamageCalc.calSkillDamage(source, skill, context, params);
    context._skill_damage = isNoticeable(damage) ? damage : 0;
    if (context._skill_damage !== 0)
      context._src_attack_val = getModifiedFightProp(source, "AttackValue", skill);
  },

  calAtackDamage(_target: battle.FightUnit, attack: number, factor: number): number {
    return attack * factor;
  },

  doSkillEventRaise,
};

/** Decides lucky hit, miss and crit with a single draw. */
function rollHit(hit: Hit) {
  const { attacker, target, context, raisesEvents } = hit;
  const record = context._damage_context;
  const chance = rollChance(target);
  const isLucky = chance < hit.getAttackerProp("LuckyCritProp") - target._props.AntiLuckyCritProp;
  if (isLucky) {
    record._damage_result = ESkillResult.ESkillResult_LUCKY_CRIT;
    hit.factor *= LuckyCritMul * hit.getAttackerProp("LuckyCritDmgProp");
    if (raisesEvents) hit.raiseEvents(EEventType.EEventType_Lucky, EEventType.EEventType_Luckyed);
  } else if (chance < hit.getTargetProp("MissProp") - hit.getAttackerProp("HitRateProp")) {
    hit.isMissed = true;
    record._damage_result = ESkillResult.ESkillResult_MISSING;
    if (raisesEvents) hit.raiseEvents(EEventType.EEventType_Miss, EEventType.EEventType_Missed);
    return;
  }
  if (chance < hit.getAttackerProp("CritProp") - hit.getTargetProp("AntiCritProp")) {
    if (!isLucky) record._damage_result = ESkillResult.ESkillResult_CRITICAL;
    const { CritDmgProp, CritExtProp } = attacker._props;
    // `CritDmgProp` already includes `CritExtProp`. Replace this part with the value that skills have
    // changed.
    hit.factor *= (CritDmgProp / (CritExtProp || 1)) * hit.getAttackerProp("CritExtProp");
  } else if (raisesEvents) hit.raiseEvents(EEventType.EEventType_UnCrit, EEventType.EEventType_UnCrited);

  if (attacker.isPlayer()) applyPlayerFactors(hit);
  if (attacker.isPartner()) applyOwnerFactors(hit);
  applyTargetFactors(hit);
  addBonuses(hit);
}

function rollChance({ _fight_field: field }: battle.FightUnit) {
  return field._rand.RandRange(1, 100000) / 100000;
}

function applyPlayerFactors(hit: Hit) {
  const { attacker, target, skill, context } = hit;
  const props = attacker._props;
  let factor = 1;
  if (context._context_id === PlayerNormalAttckId)
    factor *=
      props.BaseAttack * props.AdvancedBaseAttackProp * (hit.getTargetProp("TakeNormalAttackDmgProp") || 1);
  else {
    factor *= hit.getAttackerProp("SkillAddon");
    factor *= attacker.isInSkillBagE(skill.GroupID)
      ? props.BagSkillDmgProp
      : 1 + props.GloopSkillDmgInProp - getModifiedFightProp(target, "GloopSkillDmgDeProp", skill);
    if (skill.PetSumDamage) factor *= (1 + calculatePartnerAllAttack(attacker._player)) * props.PartnerDmg;
  }
  // Ignore NaN and negative factors.
  if (factor >= 0) hit.factor *= factor;
}

function applyOwnerFactors(hit: Hit) {
  const owner = hit.attacker._fight_field.getFightUnit(hit.attacker._owner_unit_id);
  if (!owner) return;
  hit.factor *= Math.max(1, owner._props.PartnerDmg || 1) * owner._props.PartnerNormalDmgProp;
}

function applyTargetFactors(hit: Hit) {
  const { attacker, target } = hit;
  const player = attacker.isPartner()
    ? attacker._fight_field.getFightUnit(attacker._owner_unit_id)
    : attacker.isPlayer()
      ? attacker
      : undefined;
  if (!player) return;
  if (target.isBoss() || target.isCampUnit()) hit.factor *= Math.max(1, player._props.BossDmgProp || 1);
  else if (target.isSmall()) hit.factor *= Math.max(1, player._props.NormalDmgProp || 1);
}

/**
 * Sums the bonuses on the damage. `IncreasedDmgProp` and `DecreasedDmgProp` are the target's, because they
 * change the damage that a unit takes.
 */
function addBonuses(hit: Hit) {
  const { attacker, target } = hit;
  const attackerProps = attacker._props;
  const targetProps = target._props;
  const elementBonus =
    attackerProps.FireDmgProp +
    attackerProps.IceDmgProp +
    attackerProps.PoisonDmgProp +
    attackerProps.BloodDmgProp +
    attackerProps.LightDmgProp +
    attackerProps.ShadowDmgProp;
  const isDuel = attacker.isPlayer() && target.isPlayer();
  hit.bonus =
    elementBonus +
    hit.getTargetProp("IncreasedDmgProp") -
    hit.getTargetProp("DecreasedDmgProp") +
    (isDuel
      ? attackerProps.IncreasedDmgPVPProp - targetProps.DecreasedDmgPVPProp
      : attackerProps.IncreasedDmgPVEProp - targetProps.DecreasedDmgPVEProp);
  hit.finalFactor = Math.max(
    MIN_FINAL_FACTOR,
    1 + attackerProps.FinalIncreasedDmgProp - targetProps.FinalDecreasedDmgProp,
  );
}

/** Returns the effective attack value, and the factor including the skill's own damage. */
function getStrength({ skill, attacker, context, factor }: Hit, params: battle.RunParams) {
  const isPrepared = attacker._unit_id === context._src_unit_id && context._context_id === skill.ID;
  if (isPrepared) return { attack: context._src_attack_val, factor: factor * context._skill_damage };
  return {
    attack: getModifiedFightProp(attacker, "AttackValue", skill),
    factor: factor * DamageCalc.calSkillDamage(attacker, skill, context, params),
  };
}

function calculateDamage(hit: Hit, attack: number, factor: number, params: battle.RunParams) {
  const { skill, target, attacker, context } = hit;
  // Don't let reductions of more than 100% heal the target.
  let damage =
    DamageCalc.calAtackDamage(target, attack, factor) * Math.max(0, 1 + hit.bonus) * hit.finalFactor;
  if (skill._addon_actions.length > 0) {
    let product = 1;
    for (const action of skill._addon_actions) product *= action.doSkillAction(target, context, params);
    if (product > 0) damage *= product;
  }
  damage = damage * (1 + context._damage_addon_per) + context._damage_addon_diff;
  if (rollChance(target) < hit.getTargetProp("ParryProp") - attacker._props.AccuracyProp) {
    damage *= ParryFactor;
    context._damage_context._damage_result = ESkillResult.ESkillResult_BLOCK;
  }
  return damage;
}

/** Returns the damage that the unit's shields let through. */
function applyShields(
  hit: Hit,
  unit: battle.FightUnit,
  attacker: battle.FightUnit | undefined,
  damage: number,
) {
  if (unit.checkControlFlag(EControlFlag.EControlFlag_NotDamage)) return damage;
  const damageLeft = unit.doDamageHandler(hit.context, EDamageType.EDamageType_Any, damage);
  if (attacker && damageLeft < damage) {
    const field = unit._fight_field;
    FightStatisticsHelper.recordDamage(
      field,
      attacker._unit_id,
      unit._unit_id,
      hit.context,
      damage - damageLeft,
    );
  }
  return damageLeft;
}

function stealLife(hit: Hit, damage: number) {
  const { skill, attacker, target, context, isMissed } = hit;
  if (skill.Aggression <= 0 || isMissed || damage <= 0.001) return;
  if (!attacker.isPlayer() || attacker.isDead() || !target.isPlayer() || attacker.isAssistor()) return;
  const share = hit.getAttackerProp("AbsorbHpProp") - target._props.AntiAbsorbHpProp;
  const stolenHealth = damage * share * getModifiedRecoverAddonProp(attacker, skill);
  if (!(stolenHealth > 0)) return;
  context._damage_context._absorb_hp = stolenHealth;
  hit.raiseEvents(EEventType.EEventType_AbsorbHp, EEventType.EEventType_AbsorbHped);
  attacker.handleRecover(stolenHealth, context);
}
