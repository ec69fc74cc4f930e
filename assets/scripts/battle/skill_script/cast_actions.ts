import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import { ECtrlState } from "#scripts/battle/definitions/fight_enum";
import { ECastType, EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { initSkillTarget, isActive, isSelfSkill } from "#scripts/battle/unit/skill_checks";
import { UnitSkill } from "#scripts/battle/unit/unit_skill";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { GameEvent, GameEventManager } from "./game_event_manager";
import { type NumberParam, parseValueList } from "./param_action";
import { readEnumMember, readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

const { CorpType } = AppConst;

/** Side that a field skill applies to, as seen from the unit whose script runs. */
enum FieldCorp {
  FieldCorp_Self = 0,
  FieldCorp_Other = 1,
}

/** Casts another skill from the running one. */
class DoSkillAction extends SkillAction {
  private id!: NumberParam;
  private level!: NumberParam;
  private values: NumberParam[] = [];

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.level = readNumber(parser);
    if (parser.isEnd()) return true;
    parser.accept(",");
    this.values = parseValueList(parser);
    if (!parser.isEnd()) this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const skill = ConfigLoad.SkillData.getDataById(this.id.getValue(unit, context, params));
    const caster = this.getContextUnit(unit, context);
    if (!skill || !isActive(skill) || !caster || !canCast(skill, caster)) return 0;

    const getLevel = () => this.level.getValue(unit, context, params);
    const unitSkill = caster.getUnitSkill(skill.ID) ?? new UnitSkill(skill.ID, getLevel(), skill.GroupID);
    const field = caster._fight_field;
    const attack = field.createUnitAttack(null);
    attack._parent_id = context._attack_id;
    const target = field.getFightUnit(getTargetId(skill, caster, context));
    // Without a target, the attack never starts. Create it anyway, because it uses up an ID, and the IDs of
    // later attacks depend on that.
    if (!target) return 0;
    const attackContext = attack._skill_context;
    attackContext.reset(field, caster._unit_id, EContextType.EContextType_Skill, skill.ID, target._unit_id);
    attack._trigger_context.clone(attackContext);
    const values = this.values.map((value) => value.getValue(caster, context, params));
    if (initSkillTarget(skill, caster, attackContext))
      attack.skipToAttack(unitSkill, caster._unit_id, attackContext._dest_unit_id, values, target._cur_pos);
    return 0;
  }
}

function canCast(skill: SkillDataConfig, caster: FightUnit) {
  const state = caster._unit_controller?._controller_state;
  if (state === undefined) return false;
  if (isSelfSkill(skill) && skill._cast_type === ECastType.ECastType_Active)
    return !(state === ECtrlState.ECtrlState_Idle && caster.isPlayer());
  return state === ECtrlState.ECtrlState_Attack;
}

function getTargetId(skill: SkillDataConfig, caster: FightUnit, context: SkillActionContext) {
  const field = caster._fight_field;
  const otherId = field.getFightUnit(context.getContextID(caster._unit_id))?._unit_id ?? 0;
  if (skill.Aggression > 0 && otherId === caster._unit_id)
    return caster._unit_controller?._ai_enemies.find((enemy) => enemy.isAlive())?._unit_id ?? 0;
  return skill.Aggression <= 0 && isSelfSkill(skill) ? caster._unit_id : otherId;
}

/** Registers a skill for an event, as a mark that reacts immediately or as a handler that casts it later. */
class RegEventHandler extends SkillAction {
  override _undo_flag = true;
  private id!: NumberParam;
  private level!: NumberParam;
  private values: NumberParam[] = [];
  private type = EEventType.EEventType_Timer as number;
  private key0!: NumberParam;
  private key1!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.level = readNumber(parser);
    parser.skip(1);
    const values = parseValueList(parser);
    // Give every element the value of the last one. The skills' effects depend on this, so don't correct it.
    this.values = values.map(() => values[values.length - 1]);
    this.type = readEnumMember(parser, EEventType, this.type);
    this.key0 = readNumber(parser);
    this.key1 = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit?._fight_field) return 0;
    const event = this.createEvent(unit, context, params);
    const values = this.values.map((value) => value.getValue(unit, context, params));
    const skillId = this.id.getValue(unit, context, params);
    const level = this.level.getValue(unit, context, params);
    if (!ConfigLoad.SkillData.getDataById(skillId)) {
      console.log("!".repeat(49));
      return 0;
    }
    const stateId = getStateId(context);
    if (isMarkerEvent(this.type))
      unit._unit_controller?._event_marker?.regSkillEvent(event, skillId, stateId, values);
    if (this.type < EEventType.EEventType_Attack) {
      const entry = unit._skill_handler.regSkillHandler(event, skillId, level, unit._unit_id);
      if (entry) {
        entry._params = values;
        entry._trigger_state = stateId;
      }
    }
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    if (!unit) return;
    const skillId = this.id.getValue(unit, context, params);
    const event = this.createEvent(unit, context, params);
    if (isMarkerEvent(this.type)) {
      const controller = unit._unit_controller;
      if (controller) controller._event_marker?.unregEvent(event, skillId);
      else if (unit.isPartner())
        unit._fight_field
          .getFightUnit(unit._owner_unit_id)
          ?._unit_controller?._event_marker?.unregEvent(event);
    }
    if (this.type < EEventType.EEventType_Attack)
      unit._skill_handler.unregSkillHandler(event, skillId, unit._unit_id, getStateId(context));
  }

  private createEvent(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const key0 = this.key0.getValue(unit, context, params);
    return new GameEvent(this.type, key0, this.key1.getValue(unit, context, params));
  }
}

function isMarkerEvent(type: EEventType) {
  return GameEventManager._event_type[type] === 1;
}

/** Returns the ID of the state whose script runs; 0 for a skill's script. */
function getStateId({ _context_type: type, _context_id: id }: SkillActionContext) {
  return type === EContextType.EContextType_State ? id : 0;
}

class RaiseEventAction extends SkillAction {
  private type: number | undefined;
  private key0!: NumberParam;
  private key1!: NumberParam;

  override initAction(parser: StringParser) {
    const type = readEnumMember(parser, EEventType, -1);
    if (type < 0) return false;
    this.type = type;
    this.key0 = readNumber(parser);
    this.key1 = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target || this.type === undefined) return 0;
    const key0 = this.key0.getValue(unit, context, params);
    const event = new GameEvent(this.type, key0, this.key1.getValue(unit, context, params));
    target._fight_field._event_manager.raiseEvent(event);
    return 0;
  }
}

class RaisePartnersEventAction extends SkillAction {
  private type = EEventType.EEventType_Timer as number;
  private label!: NumberParam;
  private key1!: NumberParam;

  override initAction(parser: StringParser) {
    this.type = readEnumMember(parser, EEventType, this.type);
    this.label = readNumber(parser);
    this.key1 = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    for (const partner of context.getContextPartners(unit, this.label.getValue(unit, context, params))) {
      const key1 = this.key1.getValue(unit, context, params);
      partner._fight_field._event_manager.raiseEvent(new GameEvent(this.type, partner._unit_id, key1));
    }
    return 0;
  }
}

class AddParnterSkillAction extends SkillAction {
  override _undo_flag = true;
  private id!: NumberParam;
  private level!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.level = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target || target.isPartner()) return 0;
    const skillId = this.id.getValue(unit, context, params);
    target.addPartnerSkill(skillId, this.level.getValue(unit, context, params));
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    const target = this.getContextUnit(unit, context);
    if (target && !target.isPartner()) target.removePartnerSkill(this.id.getValue(unit, context, params));
  }
}

/** Adds a skill to the units of one side, including those that enter later. Pets and helpers don't get it. */
class AddFieldSkill extends SkillAction {
  override _undo_flag = true;
  override _need_context_unit = true;
  private id!: NumberParam;
  private side = FieldCorp.FieldCorp_Self as number;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.side = readEnumMember(parser, FieldCorp, this.side);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (unit) unit._fight_field.addFieldSkill(this.getCorp(unit), this.id.getValue(unit, context, params));
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    this.remove(unit, context, params);
  }

  protected remove(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (unit) unit._fight_field.removeFieldSkill(this.getCorp(unit), this.id.getValue(unit, context, params));
    return 0;
  }

  private getCorp({ _corp_id: corp }: FightUnit) {
    if (this.side === FieldCorp.FieldCorp_Self) return corp;
    return corp === CorpType.Self ? CorpType.Opposite : CorpType.Self;
  }
}

class RemoveFieldSkill extends AddFieldSkill {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    return this.remove(unit, context, params);
  }

  override undoSkillAction() {}
}

/** Removes a field skill when the skill with this script ends. */
class UndoRemoveFieldSkill extends AddFieldSkill {
  override innerDoSkillAction() {
    return 0;
  }
}

ActionRegistor.register({
  DoSkillAction,
  RegEventHandler,
  RaiseEvent: RaiseEventAction,
  RaisePartnersEvent: RaisePartnersEventAction,
  AddParnterSkill: AddParnterSkillAction,
  AddFieldSkill,
  RemoveFieldSkill,
  UndoRemoveFieldSkill,
});
