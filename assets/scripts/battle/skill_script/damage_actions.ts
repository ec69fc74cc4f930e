import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import {
  EContextType,
  EControlFlag,
  EDamageHandler,
  EDamageType,
  ESkillResult,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { recordHpData } from "#scripts/battle/unit/hp_record";
import { getModifiedFightProp, getModifiedRecoverAddonProp } from "#scripts/battle/unit/modified_props";
import { calculatePartnerAllAttack } from "#scripts/battle/unit/partner_attack";
import type { NumberParam } from "./param_action";
import { readEnumMember, readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

/** Attacker's ID for damage that the field deals, not a unit. */
const FIELD_UNIT_ID = 9999;

const MIN_FINAL_FACTOR = 0.3;

class AddHpAction extends SkillAction {
  override _undo_flag = true;
  override _need_context_unit = true;
  private amount!: NumberParam;

  override initAction(parser: StringParser) {
    this.amount = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const amount = this.amount.getValue(unit, context, params);
    const target = this.getContextUnit(unit, context);
    if (!target || amount === 0) return 0;
    const healed = target.handleRecover(this.getHealing(target, amount), context);
    FightLog.d(this.logLabel, healed, target._unit_sid, target._corp_id);
    return 0;
  }

  protected get logLabel() {
    return "AddHP_value:";
  }

  protected getHealing(target: FightUnit, amount: number) {
    return amount * getModifiedRecoverAddonProp(target);
  }
}

class AddHpWithoutRecoverAction extends AddHpAction {
  protected override get logLabel() {
    return "AddHPWithoutRecover_value:";
  }

  protected override getHealing(_target: FightUnit, amount: number) {
    return amount;
  }
}

/** Deals a fixed amount of damage. It bypasses the damage formula, but not shields. */
class TargetDmgAction extends SkillAction {
  private damage!: NumberParam;

  override initAction(parser: StringParser) {
    this.damage = readNumber(parser);
    if (!parser.isEnd()) this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field) return 0;
    const record = context._damage_context;
    let damage = this.damage.getValue(unit, context, params);
    record._damage_result = ESkillResult.ESkillResult_TARGET_DMG;
    if (!target.checkControlFlag(EControlFlag.EControlFlag_NotDamage))
      damage = target.doDamageHandler(context, EDamageType.EDamageType_Any, damage);
    const lostHealth = target.handleDamage(context._src_unit_id, damage, context);
    this.stealLife(target, damage, context);
    context._damage_sum += damage;
    record._damage_sum = damage;
    record._rdamage_sum = lostHealth;
    return 0;
  }

  private stealLife(target: FightUnit, damage: number, context: SkillActionContext) {
    const attacker = target._fight_field.getFightUnit(context.getContextID(target._unit_id));
    if (!attacker?.isPlayer() || attacker.isDead() || attacker.isAssistor() || !target.isPlayer()) return;
    const share = getModifiedFightProp(attacker, "AbsorbHpProp") - target._props.AntiAbsorbHpProp;
    const stolen = damage * share * getModifiedRecoverAddonProp(attacker);
    if (!(stolen > 0)) return;
    context._damage_context._absorb_hp = stolen;
    attacker.handleRecover(stolen, context);
  }
}

/** Deals a share of the unit's maximum health as damage: `base ** power * factor`. */
class RawDmg extends SkillAction {
  private base!: NumberParam;
  private power!: NumberParam;
  private factor!: NumberParam;

  override initAction(parser: StringParser) {
    this.base = readNumber(parser);
    this.power = readNumber(parser);
    this.factor = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit?._fight_field) return 0;
    const growth = this.base.getValue(unit, context, params) ** this.power._value;
    const damage = getModifiedFightProp(unit, "HpProp") * growth * this.factor._value;
    const ignoresDamage =
      unit.checkControlFlag(EControlFlag.EControlFlag_NotFightUnit) ||
      unit.checkControlFlag(EControlFlag.EControlFlag_NotDamage);
    if (!(damage > 0) || ignoresDamage) return 0;
    const damageLeft = unit.doDamageHandler(context, EDamageType.EDamageType_Any, damage);
    return unit.handleDamage(FIELD_UNIT_ID, damageLeft, context, EDamageType.EDamageType_Field);
  }
}

class BleedAction extends SkillAction {
  private damage!: NumberParam;
  /** Unit, gloop and side that the bleeding is credited to. */
  private readonly source: NumberParam[] = [];

  override initAction(parser: StringParser) {
    this.damage = readNumber(parser);
    if (!parser.isEnd()) this.parseUnitContext(parser);
    while (this.source.length < 3 && !parser.isEnd()) this.source.push(readNumber(parser));
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field) return 0;
    const damage = this.damage.getValue(unit, context, params);
    const [sourceId = 0, gloopId = 0, corp = 0] = this.source.map((value) =>
      value.getValue(unit, context, params),
    );
    if (sourceId > 0) {
      context._src_unit_id = sourceId;
      context._damage_context._src_gloop_id = gloopId;
      context._damage_context._src_corp_id = corp;
    }
    target.bleed(context, damage);
    return 0;
  }
}

class AutotomyAction extends SkillAction {
  private amount!: NumberParam;
  private minHp: NumberParam | undefined;

  override initAction(parser: StringParser) {
    this.amount = readNumber(parser);
    if (!parser.isEnd()) this.minHp = readNumber(parser);
    if (!parser.isEnd()) this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field) return 0;
    const amount = this.amount.getValue(unit, context, params);
    target.autotomy(amount, this.minHp?.getValue(unit, context, params) ?? 0, context);
    return 0;
  }
}

/** An action whose only argument is a unit. */
abstract class UnitAction extends SkillAction {
  override initAction(parser: StringParser) {
    this.parseUnitContext(parser);
    return true;
  }
}

class KillAction extends UnitAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field || target.isDead()) return 0;
    const killer = target._fight_field.getFightUnit(context.getContextID(target._unit_id));
    killer?.kill(target, context);
    return 0;
  }
}

/**
 * Returns the damage that the acting unit would take from a critical hit by the other unit. This includes the
 * attack of the other unit's pets.
 */
class GetDmgWithPartnersAction extends SkillAction {
  override initAction() {
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const dealer = unit?._fight_field?.getFightUnit(context.getContextID(unit._unit_id));
    if (!unit || !dealer) return 0;
    let value = calculatePartnerAllAttack(dealer._player) + 1;
    for (const prop of ["AttackValue", "PartnerDmg", "SkillAddon", "CritDmgProp"] as const)
      value *= getModifiedFightProp(dealer, prop);
    if (unit.isBoss() || unit.isCampUnit()) value *= getModifiedFightProp(dealer, "BossDmgProp");
    else if (unit.isSmall()) value *= getModifiedFightProp(dealer, "NormalDmgProp");
    const isDuel = dealer.isPlayer() && unit.isPlayer();
    // `IncreasedDmgProp` and `DecreasedDmgProp` are the target's, because they change the damage that it
    // takes.
    const increase =
      getModifiedFightProp(unit, "IncreasedDmgProp") -
      getModifiedFightProp(unit, "DecreasedDmgProp") +
      (isDuel
        ? dealer._props.IncreasedDmgPVPProp - unit._props.DecreasedDmgPVPProp
        : dealer._props.IncreasedDmgPVEProp - unit._props.DecreasedDmgPVEProp);
    const final = 1 + dealer._props.FinalIncreasedDmgProp - unit._props.FinalDecreasedDmgProp;
    return value * (1 + increase) * Math.max(MIN_FINAL_FACTOR, final);
  }
}

class GetPartnersAttackAction extends UnitAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field || !target.isPlayer()) return 0;
    return calculatePartnerAllAttack(target._player) * getModifiedFightProp(target, "AttackValue");
  }
}

/** Creates a shield that lasts as long as the state whose script runs. */
class RegDmgHandlerAction extends SkillAction {
  override _undo_flag = true;
  private maximum!: NumberParam;
  private kind = EDamageHandler.EDamageHandler_ToHP as number;
  private type = EDamageType.EDamageType_Any as number;
  private rate: NumberParam | undefined;

  override initAction(parser: StringParser) {
    this.maximum = readNumber(parser);
    this.kind = readEnumMember(parser, EDamageHandler, this.kind);
    this.type = readEnumMember(parser, EDamageType, this.type);
    if (!parser.isEnd()) this.rate = readNumber(parser, 1);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const owner = this.findOwner(unit, context);
    if (!owner) return 0;
    const maximum = this.maximum.getValue(unit, context, params);
    const rate = this.rate?.getValue(unit, context, params) ?? 1;
    const { _context_type: contextType, _context_id: contextId } = context;
    owner.createDmgHandler(this.kind, contextType, contextId, this.type, maximum, rate);
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    this.findOwner(unit, context)?.destroyDmgHandler(context._context_id);
  }

  private findOwner(unit: ActingUnit, { _context_type: type, _context_id: id }: SkillActionContext) {
    const isState = type === EContextType.EContextType_State && id > 0;
    return isState && unit?.getSkillState(id) ? unit : undefined;
  }
}

class RecordHpDataAction extends UnitAction {
  override _undo_flag = true;

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getContextUnit(unit, context);
    return target?._fight_field ? recordHpData(target) : -1;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    this.getContextUnit(unit, context)?.closeHpRecord();
  }
}

class GetHpFormerlyAction extends SkillAction {
  private seconds!: NumberParam;

  override initAction(parser: StringParser) {
    this.seconds = readNumber(parser);
    if (!parser.isEnd()) this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field) return 0;
    const seconds = this.seconds.getValue(unit, context, params);
    const samples = target._hp_record_data;
    if (!samples?.length) return 0;
    const moment = target._fight_field.getFiedTime() - 1000 * seconds;
    const { hp } = samples.findLast(({ time }) => time <= moment) ?? samples[0];
    FightLog.d("GetHpFormerly_hp:", hp, seconds, target._unit_sid);
    return hp;
  }
}

class GetSkillDamageSumAction extends SkillAction {
  override initAction() {
    return true;
  }

  override innerDoSkillAction(_unit: ActingUnit, context: SkillActionContext) {
    return context._field ? context._damage_sum : 0;
  }
}

/** Sets the additional damage of the next hits in the attack that triggered this script. */
class SetDmgAddonTransientlyAction extends SkillAction {
  private per!: NumberParam;
  private abs!: NumberParam;

  override initAction(parser: StringParser) {
    this.per = readNumber(parser);
    this.abs = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit?._fight_field) return -1;
    const per = this.per.getValue(unit, context, params);
    const abs = this.abs.getValue(unit, context, params);
    const origin = context.getTriggerContext();
    if (origin) {
      origin._damage_addon_per = per;
      origin._damage_addon_diff = abs;
    }
    return 0;
  }
}

class GetAttackStageAction extends SkillAction {
  override initAction() {
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    return (unit?._fight_field && context._damage_context._stage_id) || 1;
  }
}

class BeatBackAction extends SkillAction {
  private distance!: NumberParam;
  private kind!: NumberParam;

  override initAction(parser: StringParser) {
    this.distance = readNumber(parser);
    this.kind = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit?._fight_field || unit.isDead()) return 0;
    const distance = this.distance.getValue(unit, context, params);
    const kind = this.kind.getValue(unit, context, params);
    const time = unit.getSkillState(context._context_id)?._state_end_time ?? 0;
    unit.handleBeatBack(context._context_id, distance, time, kind);
    return Number.NaN;
  }
}

ActionRegistor.register({
  AddHP: AddHpAction,
  AddHPWithoutRecover: AddHpWithoutRecoverAction,
  TargetDmg: TargetDmgAction,
  RawDmg,
  Bleed: BleedAction,
  Autotomy: AutotomyAction,
  Kill: KillAction,
  GetDmgWithPartners: GetDmgWithPartnersAction,
  GetPartnersAttack: GetPartnersAttackAction,
  RegDmgHandler: RegDmgHandlerAction,
  RecordHpData: RecordHpDataAction,
  GetHpFormerly: GetHpFormerlyAction,
  GetSkillDmgSum: GetSkillDamageSumAction,
  SetDmgAddonTransiently: SetDmgAddonTransientlyAction,
  GetAttackStage: GetAttackStageAction,
  BeatBack: BeatBackAction,
});
