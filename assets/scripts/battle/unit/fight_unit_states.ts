import { notifyView } from "#scripts/battle/client/client_callback";
import type { StateDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import {
  StateTypeToAntiProp,
  StateTypeToDurationProp,
  StateTypeToImmuneType,
} from "#scripts/battle/definitions/fight_const";
import {
  EControlFlag,
  EEventType,
  type ESkillStateType,
  EStateImmuneType,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { createTimeOutHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FightUnitHp } from "./fight_unit_hp";
import { getModifiedFightProp } from "./modified_props";
import { handleRound, SkillState, scheduleRound, stateHandleClose } from "./skill_state";

type Unit = battle.FightUnit;

/** Text that floats up from an immune unit. */
const IMMUNE_TEXT_KEY = "i18n_10416";
const MAX_STATES = 33;
const MAX_REFERENCES = 100;
const RANDOM_STEPS = 100_000;
/** Minimum share of a state's duration that remains when properties shorten it. */
const MIN_DURATION_SHARE = 0.3;

/** Counts how many states hold each flag. A flag is set while there is at least one. */
class FlagReferences {
  private readonly counts = new Map<number, number>();

  /** Adds one state to a flag's count. Returns whether it is the first; undefined if there are too many. */
  add(flag: number): boolean | undefined {
    const count = this.counts.get(flag) ?? 0;
    if (count >= MAX_REFERENCES) return undefined;
    this.counts.set(flag, count + 1);
    return count === 0;
  }

  /** Removes one state from a flag's count. Returns whether it was the last. */
  release(flag: number): boolean {
    const count = this.counts.get(flag) ?? 0;
    if (count > 0) this.counts.set(flag, count - 1);
    return count === 1;
  }
}

/** A unit's states: buffs, debuffs, and controls such as stuns. */
export class FightUnitStates extends FightUnitHp {
  _unit_states: battle.SkillState[] = [];
  _state_id_gen = 0;
  _show_immune_words = true;
  _control_refs = new FlagReferences();
  _immune_refs = new FlagReferences();

  checkControlFlag(this: Unit, flag: EControlFlag): boolean {
    return hasBit(this._props.ControlFlag, flag);
  }

  checkImmuneFlag(this: Unit, immunity = EStateImmuneType.EStateImmuneType_None): boolean {
    return hasBit(this._props.ImmuneFlag, immunity);
  }

  refControlFlag(this: Unit, flag: EControlFlag): boolean {
    const isFirst = this._control_refs.add(flag);
    if (!isFirst) return isFirst !== undefined;
    this._props.ControlFlag = withBit(this._props.ControlFlag, flag, true);
    if (flag === EControlFlag.EControlFlag_NotMove) this._unit_controller?.stopMove(0);
    return true;
  }

  unrefControlFlag(this: Unit, flag: EControlFlag) {
    if (!this._control_refs.release(flag)) return;
    this._props.ControlFlag = withBit(this._props.ControlFlag, flag, false);
  }

  refImmuneFlag(this: Unit, immunity: EStateImmuneType): boolean {
    const isFirst = this._immune_refs.add(immunity);
    if (isFirst) this._props.ImmuneFlag = withBit(this._props.ImmuneFlag, immunity, true);
    return isFirst !== undefined;
  }

  unrefImmuneFlag(this: Unit, immunity: EStateImmuneType) {
    if (!this._immune_refs.release(immunity)) return;
    this._props.ImmuneFlag = withBit(this._props.ImmuneFlag, immunity, false);
  }

  /** Adds a state. `seconds`: 0 for the duration in the table, below 0 for an unlimited state. */
  addSkillState(
    this: Unit,
    stateId: number,
    context: battle.SkillActionContext | null,
    _unused: number,
    seconds: number,
    params: battle.RunParams = null,
    noRecord = 0,
  ): battle.SkillState | undefined {
    const row = ConfigLoad.StateData.getDataById(stateId);
    if (!row || !canAddState(this, row) || isImmune(this, row)) return undefined;
    // Always draw a random number for a state that gets this far, because a replay has to draw the same ones.
    if (!this.checkRandomByType(row._state_type)) {
      FightLog.d("add_buff random failed", this._unit_id, this._unit_sid, this._corp_id, stateId);
      this._fight_field.recordStateFailed(this, stateId);
      return undefined;
    }
    if (this._unit_states.length >= MAX_STATES) return undefined;
    const overlap = stackState(this, row, context, params);
    if (overlap === 0) return undefined;

    const durationMs = seconds * 1000;
    const duration = this.modifyTime(durationMs <= -1 ? -1 : durationMs || row.DurationTime, row._state_type);
    const field = this._fight_field;
    const state = new SkillState();
    state._owner = this;
    state._skill_state_id = ++this._state_id_gen;
    state._state_sid = stateId;
    state._source_id = context && field.getFightUnit(context._src_unit_id) ? context._src_unit_id : 0;
    state._state_end_time = duration;
    state._params = params;
    this._unit_states.push(state);
    if (context) state.initSkillState(context, context.getSrcSkillSID(field));
    state.doEffects();
    const now = field.getFiedTime();
    state._state_end_time = duration > 0 ? now + duration : -1;
    if (!noRecord) field.recordAttackState(this._unit_id, 1, state, duration, overlap);
    // After this, the state, its unit or even the whole fight may have ended.
    if (row._round_actions.length > 0) {
      if (row.RoundImmediately === 0) handleRound(state);
      else scheduleRound(state);
    }
    if (state._state_end_time > 0 && !state._expire_handler)
      state._expire_handler = createTimeOutHandler(
        field._event_manager,
        state._state_end_time,
        state,
        stateHandleClose,
      );
    FightLog.d("add_buff:", stateId, state._skill_state_id, this._unit_id, this._unit_sid, this._corp_id);
    raiseStateAdded(this, row, state);
    return state;
  }

  removeSkillState(this: Unit, id: number, _context: battle.SkillActionContext | null, noRecord = 0) {
    const state = this.getSkillState(id);
    const row = state?.getStateData();
    if (!state || !row) return;
    state._expire_handler?.close();
    state._expire_handler = null;
    state.undoEffect();
    FightLog.d("remove_buff:", row.ID, id, this._unit_id, this._unit_sid, this._corp_id);
    if (!noRecord) this._fight_field.recordAttackState(this._unit_id, 0, state);
    const index = this._unit_states.indexOf(state);
    if (index >= 0) this._unit_states.splice(index, 1);
    const removeEvent = new GameEvent(EEventType.EEventType_RemoveState2, this._unit_id, row.ID);
    this._fight_field._event_manager.raiseEvent(removeEvent);
  }

  removeSkillStateByGroup(
    this: Unit,
    group: number,
    context: battle.SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (_state, row) => row.GroupID === group, context, noRecord);
  }

  removeSkillStateByKey(
    this: Unit,
    key: battle.SkillActionContext,
    context: battle.SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (state) => state._undo_key === key, context, noRecord);
  }

  removeSkillStateBySid(
    this: Unit,
    stateId: number,
    maxCount: number,
    context: battle.SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (state) => state._state_sid === stateId, context, noRecord, maxCount);
  }

  removeSkillStateByType(
    this: Unit,
    types: number,
    maxCount: number,
    context: battle.SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (_state, row) => (row._state_type & types) !== 0, context, noRecord, maxCount);
  }

  removeSkillStateByDispelType(
    this: Unit,
    dispelType: number,
    maxCount: number,
    context: battle.SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (_state, row) => row.RemoveStateTypes === dispelType, context, noRecord, maxCount);
  }

  getSkillState(id: number) {
    return this._unit_states.find((state) => state._skill_state_id === id);
  }

  getSkillStateBySid(stateId: number) {
    return this._unit_states.find((state) => state._state_sid === stateId);
  }

  getSkillStateByType(types: number) {
    return this._unit_states.find((state) => ((state.getStateData()?._state_type ?? 0) & types) !== 0);
  }

  closeStates(this: Unit) {
    for (const state of this._unit_states.toReversed()) this.removeSkillState(state._skill_state_id, null);
  }

  /** Draws whether a state of this type gets past the unit's resistance. */
  checkRandomByType(this: Unit, type: ESkillStateType): boolean {
    const prop = StateTypeToAntiProp[type];
    const resistance = prop
      ? getModifiedFightProp(this, prop) + getModifiedFightProp(this, "AntiAllStateTypeProp")
      : 0;
    const roll = this._fight_field._rand.RandRange(1, RANDOM_STEPS) / RANDOM_STEPS;
    // Tolerate rounding errors, because the sum of two resistances can be slightly too high: 0.4 + 0.2 is
    // more than 0.6.
    return roll >= resistance - Number.EPSILON;
  }

  /** Returns the duration of a state on the unit, which its properties can shorten. */
  modifyTime(this: Unit, duration: number, type: ESkillStateType): number {
    const prop = StateTypeToDurationProp[type];
    if (duration <= 0 || !prop) return duration;
    const reduction =
      getModifiedFightProp(this, prop) + getModifiedFightProp(this, "AllStateTypeDurationProp");
    return duration * Math.max(1 - reduction, MIN_DURATION_SHARE);
  }
}

// Whether a flag is set. Flag sets are sent as 64 bits, which the record may hold as a bigint.
const hasBit = (bits: number | bigint, index: number) => (Number(bits || 0) & (1 << index)) !== 0;

function withBit(bits: number | bigint, index: number, isSet: boolean) {
  const before = Number(bits || 0);
  return isSet ? before | (1 << index) : before & ~(1 << index);
}

function canAddState(unit: Unit, row: StateDataConfig) {
  if (row.OverLapMax === 0 || (unit.isDead() && row.DeadFlag === 0)) return false;
  const refusal = ConfigLoad.StateData.isBuff(row)
    ? EControlFlag.EControlFlag_NotBuff
    : EControlFlag.EControlFlag_NotDeBuff;
  return !unit.checkControlFlag(refusal);
}

function isImmune(unit: Unit, { _state_type }: StateDataConfig) {
  if (!unit.checkImmuneFlag(StateTypeToImmuneType[_state_type])) return false;
  if (unit._show_immune_words) {
    unit._fight_field.recordShowWords(unit, IMMUNE_TEXT_KEY);
    notifyView("ShowWords", unit._unit_id, IMMUNE_TEXT_KEY, unit._fight_field);
  }
  return true;
}

/**
 * Returns how many stacks of the state the unit will have; 0 if it can't take another one. Removes a weaker
 * state that can't stack.
 */
function stackState(
  unit: Unit,
  row: StateDataConfig,
  context: battle.SkillActionContext | null,
  params: battle.RunParams,
) {
  const sameStates = unit._unit_states.filter((state) => state._state_sid === row.ID);
  if (row.OverLapMax >= 2) return sameStates.length >= row.OverLapMax ? 0 : sameStates.length + 1;
  // Keep only the stronger of the two states, because they don't stack.
  const strength = params?.[0];
  for (const { _params } of sameStates)
    if (strength === undefined || (_params?.length && _params[0] >= strength)) return 0;
  for (const state of sameStates) unit.removeSkillState(state._skill_state_id, context);
  return 1;
}

function raiseStateAdded(unit: Unit, { _state_type }: StateDataConfig, state: battle.SkillState) {
  const { _event_manager } = unit._fight_field;
  const { EEventType_AddState2, EEventType_AddState3 } = EEventType;
  _event_manager.raiseEvent(new GameEvent(EEventType_AddState2, unit._unit_id, _state_type));
  const payload = _event_manager.raiseEvent(new GameEvent(EEventType_AddState3, 0, _state_type));
  payload?.setInt32(0, unit._unit_id);
  payload?.setInt32(4, unit._corp_id);
  payload?.setInt32(8, _state_type);
  payload?.setInt32(12, state._source_id);
}

/** Removes the states that match. Collects them first, because removing one may remove others. */
function removeStates(
  unit: Unit,
  matches: (state: battle.SkillState, row: StateDataConfig) => boolean,
  context: battle.SkillActionContext | null,
  noRecord?: number,
  maxCount = Number.POSITIVE_INFINITY,
) {
  const matchingStates = unit._unit_states.filter((state) => {
    const row = state.getStateData();
    return row !== undefined && matches(state, row);
  });
  for (const state of matchingStates.slice(0, Math.max(0, maxCount)))
    unit.removeSkillState(state._skill_state_id, context, noRecord);
}
