import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import type { FightPropName } from "#scripts/battle/definitions/fight_enum";
import { SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { type NumberParam, StringParam } from "./param_action";
import { readEnumMember, readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

const ALL_SKILLS = -1;

/**
 * Changes a value of the unit, such as its attack or its cooldowns, until the script is undone. The change
 * applies to one skill group or to all skills.
 */
class SkillEffect extends SkillAction {
  override _undo_flag = true;
  override _need_context_unit = true;
  private kind = 0;
  private group!: NumberParam;
  private per!: NumberParam;
  private abs!: NumberParam;

  override initAction(parser: StringParser) {
    this.kind = readEnumMember(parser, SkillEffectName, 0);
    this.group = readNumber(parser);
    this.per = readNumber(parser);
    this.abs = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    return this.change(unit, context, params, 1);
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    this.change(unit, context, params, -1);
  }

  private change(unit: ActingUnit, context: SkillActionContext, params: RunParams, direction: 1 | -1) {
    const target = this.getContextUnit(unit, context);
    if (!target) return 0;
    const group = this.group.getValue(unit, context, params);
    const per = this.per.getValue(unit, context, params);
    const abs = this.abs.getValue(unit, context, params);
    const values = target._props.SkillValueManager;
    const entry = values.get(group === ALL_SKILLS ? -this.kind - 1 : 10 * group + this.kind);
    // Skip an undo if nothing was added.
    if (entry || direction > 0) target.setSkillEffect(group, this.kind, direction * per, direction * abs);
    return 0;
  }
}

class SetFightPropPer extends SkillAction {
  override _undo_flag = true;
  private readonly prop = new StringParam();
  private factor!: NumberParam;

  override initAction(parser: StringParser) {
    this.prop.parseParam(parser);
    this.factor = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    this.change(unit, context, params, false);
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    this.change(unit, context, params, true);
  }

  private change(unit: ActingUnit, context: SkillActionContext, params: RunParams, isUndone: boolean) {
    const target = this.getContextUnit(unit, context);
    if (!target || target.isDead()) return;
    const factor = this.factor.getValue(unit, context, params) || 1;
    const scale = (value: number) => (isUndone ? value / factor : value * factor);
    const name = this.prop.getStringValue();
    const value = scale(target._props[name as FightPropName] || 0);
    target._fight_field.recordPropChange(target, name, value);
    target.changeFightProp(name, value);
    target.propFactors.set(name, scale(target.propFactors.get(name) ?? 1));
  }
}

class ChangeMaxHpAction extends SkillAction {
  override _undo_flag = true;
  override _need_context_unit = true;
  private per!: NumberParam;
  private abs!: NumberParam;

  override initAction(parser: StringParser) {
    this.per = readNumber(parser);
    this.abs = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    return this.change(unit, context, params, 1);
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    this.change(unit, context, params, -1);
  }

  private change(unit: ActingUnit, context: SkillActionContext, params: RunParams, direction: 1 | -1) {
    const target = this.getContextUnit(unit, context);
    if (!target) return 0;
    const per = this.per.getValue(unit, context, params);
    const abs = this.abs.getValue(unit, context, params);
    const { Hp } = target._props;
    const before = direction > 0 ? target._props.HpProp : getModifiedFightProp(target, "HpProp");
    target.setSkillEffect(ALL_SKILLS, SkillEffectName.HpProp, direction * per, direction * abs);
    const after = getModifiedFightProp(target, "HpProp");
    if (before > 0) target.setHP((Hp * after) / before);
    const label = direction > 0 ? "【ChangeMaxHp_do】per:" : "【ChangeMaxHp_undo】per:";
    FightLog.d(label, per, abs, before, after, Hp, target._props.Hp);
    return 0;
  }
}

/** Base class for actions that read a unit's property by its name. */
abstract class PropQuery extends SkillAction {
  protected readonly prop = new StringParam();

  override initAction(parser: StringParser) {
    this.prop.parseParam(parser);
    this.parseUnitContext(parser);
    return true;
  }

  protected get propName() {
    return this.prop.getStringValue() as FightPropName;
  }

  protected getLivingUnit(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getContextUnit(unit, context);
    return target && !target.isDead() ? target : undefined;
  }
}

/** Returns a property as it is in the player's record, without any changes by the fight. */
class GetFightPropAction extends PropQuery {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getLivingUnit(unit, context);
    if (!target?.isPlayer()) return 0;
    const props = target._player as Record<string, { Value?: number }> | null;
    return props?.[this.propName]?.Value || 0;
  }
}

class GetTheFightProp extends PropQuery {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    return this.getLivingUnit(unit, context)?._props[this.propName] || 0;
  }
}

class GetRealtimeFightPropAction extends PropQuery {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    const target = this.getLivingUnit(unit, context);
    return target ? getModifiedFightProp(target, this.propName) : 0;
  }
}

class GetFieldMemb extends SkillAction {
  private readonly member = new StringParam();
  private isUnit!: NumberParam;

  override initAction(parser: StringParser) {
    this.member.parseParam(parser);
    this.isUnit = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field) return 0;
    const owner = this.isUnit.getValue(unit, context, params) === 1 ? target : target._fight_field;
    const value = (owner as unknown as Record<string, unknown>)[this.member.getStringValue()];
    return typeof value === "number" ? value : 0;
  }
}

ActionRegistor.register({
  SkillEffect,
  SetFightPropPer,
  ChangeMaxHp: ChangeMaxHpAction,
  GetProp: GetFightPropAction,
  GetFightProp: GetTheFightProp,
  GetRealtimeFightProp: GetRealtimeFightPropAction,
  GetFieldMemb,
});
