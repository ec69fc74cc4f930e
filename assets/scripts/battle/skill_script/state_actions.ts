import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import { EContextType, ESkillStateType } from "#scripts/battle/definitions/skill_enum";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { type NumberParam, parseValueList } from "./param_action";
import { readEnumMember, readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

/** Maximum with which an action removes all matching states. No unit can have this many. */
const MAX_REMOVED_STATES = 1000;

const WITH_ASSISTORS = 1;

function getReceivers(unit: FightUnit, withAssistors: number): FightUnit[] {
  return withAssistors === WITH_ASSISTORS ? FightUtility.getBattlePlayerAndAssistors(unit) : [unit];
}

class AddState extends SkillAction {
  override _undo_flag = true;
  /** ID of the state, as written in the script. `getStateDurations` reads this and `_duration_time`. */
  _id_param!: NumberParam;
  _duration_time!: NumberParam;
  private withAssistors!: NumberParam;
  private values: NumberParam[] = [];

  override initAction(parser: StringParser) {
    this.withAssistors = readNumber(parser);
    this._id_param = readNumber(parser);
    this._duration_time = readNumber(parser);
    if (parser.isEnd()) return true;
    parser.skip(1);
    this.values = parseValueList(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target) return 0;
    const stateId = this._id_param.getValue(unit, context, params);
    const row = ConfigLoad.StateData.getDataById(stateId);
    if (!row || (target.isDead() && row.DeadFlag === 0)) return 0;
    const seconds = this._duration_time.getValue(unit, context, params);
    const withAssistors = this.withAssistors.getValue(unit, context, params);
    for (const receiver of getReceivers(target, withAssistors)) {
      const values = this.values.map((value) => value.getValue(unit, context, params));
      const state = receiver.addSkillState(
        stateId,
        context,
        1,
        seconds,
        values.length > 0 ? values : undefined,
      );
      if (state && context._context_type === EContextType.EContextType_State) state._undo_key = context;
    }
    return 0;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    const target = this.getContextUnit(unit, context);
    if (!target) return;
    const withAssistors = this.withAssistors.getValue(unit, context, params);
    for (const receiver of getReceivers(target, withAssistors)) {
      if (context._context_type === EContextType.EContextType_State)
        receiver.removeSkillStateByKey(context, context);
      else
        receiver.removeSkillStateBySid(
          this._id_param.getValue(unit, context, params),
          MAX_REMOVED_STATES,
          context,
        );
    }
  }
}

class RemoveState extends SkillAction {
  override _undo_flag = true;
  private withAssistors!: NumberParam;
  private id!: NumberParam;

  override initAction(parser: StringParser) {
    this.withAssistors = readNumber(parser);
    this.id = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target) return 0;
    const withAssistors = this.withAssistors.getValue(unit, context, params);
    const stateId = this.id.getValue(unit, context, params);
    for (const receiver of getReceivers(target, withAssistors))
      receiver.removeSkillStateBySid(stateId, MAX_REMOVED_STATES, context);
    return 0;
  }
}

/** Removes a state when the script is undone. Until then, it does nothing. */
class UndoRemoveState extends SkillAction {
  override _undo_flag = true;
  private id!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override undoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    const stateId = this.id.getValue(unit, context, params);
    this.getContextUnit(unit, context)?.removeSkillStateBySid(stateId, MAX_REMOVED_STATES, context);
  }
}

class RemoveStateByTypeAction extends SkillAction {
  private types = 0;

  override initAction(parser: StringParser) {
    this.types = readEnumMember(parser, ESkillStateType, 0);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    unit?.removeSkillStateByType(this.types, MAX_REMOVED_STATES, context);
    return 0;
  }
}

class RandomRemoveStateByDispelTypeAction extends SkillAction {
  private type!: NumberParam;
  private maxCount: NumberParam | undefined;

  override initAction(parser: StringParser) {
    this.type = readNumber(parser);
    if (parser.isEnd()) return true;
    this.maxCount = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target) return 0;
    const type = this.type.getValue(unit, context, params);
    const maxCount = this.maxCount?.getValue(unit, context, params) || MAX_REMOVED_STATES;
    const removable = target._unit_states.filter((state) => state.getStateData()?.RemoveStateTypes === type);
    if (removable.length === 0) return 0;
    if (maxCount >= removable.length) {
      target.removeSkillStateByDispelType(type, maxCount, context);
      return 1;
    }
    const drawnStateIds: number[] = [];
    for (let i = 0; i < maxCount; i++) {
      const index = target._fight_field._rand.RandRange(0, removable.length - 1);
      drawnStateIds.push(removable.splice(index, 1)[0]._skill_state_id);
    }
    for (const id of drawnStateIds) target.removeSkillState(id, context);
    return 1;
  }
}

class GetStateOverlapAction extends SkillAction {
  private id!: NumberParam;

  override initAction(parser: StringParser) {
    this.id = readNumber(parser);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit || unit.isDead()) return 0;
    const stateId = this.id.getValue(unit, context, params);
    return unit._unit_states.filter((state) => state._state_sid === stateId).length;
  }
}

ActionRegistor.register({
  AddState,
  RemoveState,
  UndoRemoveState,
  RemoveStateByType: RemoveStateByTypeAction,
  RandomRemoveStateByDispelType: RandomRemoveStateByDispelTypeAction,
  GetStateOverlap: GetStateOverlapAction,
});
