import type * as battle from "#scripts/battle/definitions/battle_types";
import { EContextType, EUnitContext } from "#scripts/battle/definitions/skill_enum";
import { DamageInfo } from "#scripts/battle/unit/damage_info";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { ConfigLoad } from "#scripts/game_data/config_load";

const ALL_PARTNERS = -1;

/** Context of a running script: the acting unit, its target, and what caused the script to run. */
export class SkillActionContext {
  _src_unit_id = 0;
  _dest_unit_id = 0;
  _dest_pos = -1;
  _context_type = EContextType.EContextType_Skill;
  /** ID of the skill whose script runs, or of the state on its unit. */
  _context_id = 0;
  _attack_id = 0;
  _trigger_state = 0;
  _target_count = 0;
  _src_attack_val = 0;
  _skill_damage = 0;
  readonly _damage_context = new DamageInfo();
  _damage_sum = 0;
  _damage_addon_per = 0;
  _damage_addon_diff = 0;
  // Created on demand, because most casts have no variables.
  private variables: Map<number, number> | null = null;
  private levelVariables: Map<number, number> | null = null;
  private actionVariables: Map<string, unknown> | null = null;

  constructor(public _field: battle.FightField | null = null) {}

  reset(
    field: battle.FightField,
    sourceId: number,
    type: EContextType,
    contextId: number,
    targetId = 0,
    position = -1,
  ) {
    this._field = field;
    this._src_unit_id = sourceId;
    this._context_type = type;
    this._context_id = contextId;
    this._dest_unit_id = targetId;
    this._dest_pos = position;
    const source = field.getFightUnit(sourceId);
    this._src_attack_val = source ? getModifiedFightProp(source, "AttackValue") : 0;
    this._trigger_state = 0;
    this.clearResults();
  }

  close() {
    this._src_unit_id = 0;
    this._dest_unit_id = 0;
    this._dest_pos = -1;
    this._context_type = EContextType.EContextType_Skill;
    this._context_id = 0;
    this._attack_id = 0;
    this._trigger_state = 0;
    this._src_attack_val = 0;
    this.clearResults();
  }

  /** Copies another context. Both share their variables until one of them is reset or closed. */
  clone(other: SkillActionContext) {
    this._field = other._field;
    this._src_unit_id = other._src_unit_id;
    this._dest_unit_id = other._dest_unit_id;
    this._dest_pos = other._dest_pos;
    this._context_type = other._context_type;
    this._context_id = other._context_id;
    this._attack_id = other._attack_id;
    this._trigger_state = other._trigger_state;
    this._target_count = other._target_count;
    this._src_attack_val = other._src_attack_val;
    this._skill_damage = other._skill_damage;
    this._damage_context.clone(other._damage_context);
    this._damage_addon_per = 0;
    this._damage_addon_diff = 0;
    // Make both contexts use the same maps.
    other.variables ??= new Map();
    other.levelVariables ??= new Map();
    this.variables = other.variables;
    this.levelVariables = other.levelVariables;
  }

  /** Returns the ID of the opposite unit, as seen from a unit; 0 if there is none. */
  getContextID(unitId: number): number {
    if (unitId === this._src_unit_id) return this._dest_unit_id;
    return unitId === this._dest_unit_id ? this._src_unit_id : 0;
  }

  getContextUnit(unit: battle.ActingUnit, who: EUnitContext): battle.ActingUnit {
    if (!unit) return unit;
    switch (who) {
      case EUnitContext.EUnitContext_Other:
        return this._field?.getFightUnit(this.getContextID(unit._unit_id));
      case EUnitContext.EUnitContext_Owner:
        return findOwner(unit);
      case EUnitContext.EUnitContext_SelfPlayer:
        if (unit.isPartner()) return findOwner(unit);
        return isLead(unit) ? unit : (this.findLead(unit._corp_id) ?? unit);
      case EUnitContext.EUnitContext_OtherPlayer:
        return this.findLead(3 - unit._corp_id) ?? unit;
      default:
        return unit;
    }
  }

  /** Returns the unit's pets of this type (`Label` in their table), or all of them if it is -1. */
  getContextPartners(unit: battle.FightUnit, label: number): battle.FightUnit[] {
    const found: battle.FightUnit[] = [];
    for (const partner of unit._unit_controller?._partner_list ?? []) {
      const row = partner && ConfigLoad.PartnerData.getOne(partner._partner_id);
      if (partner && row && (label === ALL_PARTNERS || row.Label.includes(label))) found.push(partner);
    }
    return found;
  }

  getTriggerContext(): SkillActionContext | undefined {
    const field = this._field;
    if (!field) return undefined;
    if (this._trigger_state) return findOrigin(getStateContext(field, this));
    if (!this._attack_id) return undefined;
    const attack = field.getUnitAttack(this._attack_id)?._skill_context;
    return attack && attack !== this ? findOrigin(attack) : undefined;
  }

  getSrcSkillSID(field: battle.FightField): number {
    const origin: SkillActionContext = this.getTriggerContext() ?? this;
    if (origin !== this) return origin.getSrcSkillSID(field);
    if (this._context_type === EContextType.EContextType_Skill) return this._context_id;
    return field.getFightUnit(this._dest_unit_id)?.getSkillState(this._context_id)?._src_skill_sid ?? 0;
  }

  getVariable(id: number) {
    return this.variables?.get(id) ?? 0;
  }

  setVariable(id: number, value: number) {
    this.variables ??= new Map();
    this.variables.set(id, value);
  }

  getLevelVariable(number: number) {
    return this.levelVariables?.get(number) ?? 0;
  }

  setLevelVariable(number: number, value: number) {
    this.levelVariables ??= new Map();
    this.levelVariables.set(number, value);
  }

  getActionVariable(name: string) {
    return this.actionVariables?.get(name);
  }

  setActionVariable(name: string, value: unknown) {
    this.actionVariables ??= new Map();
    this.actionVariables.set(name, value);
  }

  clearActionVariable(name: string) {
    this.actionVariables?.delete(name);
  }

  private clearResults() {
    this._skill_damage = 0;
    this._damage_context.clear();
    this._target_count = 0;
    this._damage_addon_per = 0;
    this._damage_addon_diff = 0;
    // Drop the maps instead of clearing them, because contexts cloned from this one still use them.
    this.variables = null;
    this.levelVariables = null;
  }

  private findLead(corp: number) {
    for (const unit of this._field?._corp_units[corp - 1]?.values() ?? []) if (isLead(unit)) return unit;
    return undefined;
  }
}

function isLead(unit: battle.FightUnit) {
  return unit.isPlayer() && !unit.isAssistor();
}

function findOwner(unit: battle.FightUnit) {
  return unit.isPartner() ? unit._fight_field.getFightUnit(unit._owner_unit_id) : undefined;
}

function getStateContext(field: battle.FightField, context: SkillActionContext) {
  return field.getFightUnit(context._src_unit_id)?.getSkillState(context._trigger_state)?._skill_context;
}

/**
 * Returns the original context. If a state was added by another state, follows this chain back to its
 * beginning.
 */
function findOrigin(context: SkillActionContext | undefined) {
  const seen = new Set<SkillActionContext>();
  let origin = context;
  while (origin?._trigger_state && origin._field && !seen.has(origin)) {
    seen.add(origin);
    const before = getStateContext(origin._field, origin);
    if (!before) break;
    origin = before;
  }
  return origin;
}
