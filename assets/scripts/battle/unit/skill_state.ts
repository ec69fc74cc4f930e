import type * as battle from "#scripts/battle/definitions/battle_types";
import { EContextType } from "#scripts/battle/definitions/skill_enum";
import { type BattleHandler, createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Lists the indexes of the set bits in a mask. */
function* listBits(mask: number) {
  for (let bit = 0; mask >> bit; bit++) if ((mask >> bit) & 1) yield bit;
}

/** A state of one unit: a buff, a debuff, or a control such as a stun. */
export class SkillState {
  declare _owner: battle.FightUnit;
  _skill_state_id = 0;
  _state_sid = 0;
  /** ID of the unit that added the state; 0 if there is none. */
  _source_id = 0;
  /**
   * Field time at which the state ends; -1 if unlimited. While the effects are being started, it holds the
   * duration instead.
   */
  _state_end_time = -1;
  _params: battle.RunParams = null;
  _expire_handler: BattleHandler | null = null;
  _effect_do_flag = false;
  /** Context of the state whose script added this state; null if no state did. */
  _undo_key: battle.SkillActionContext | null = null;
  _src_skill_sid = 0;
  readonly _skill_context = new SkillActionContext();
  _end_uint_id = 0;

  initSkillState(context: battle.SkillActionContext, sourceSkillId: number) {
    this._src_skill_sid = sourceSkillId;
    this.resetContext();
    this._skill_context._trigger_state = context._trigger_state;
    this._skill_context._attack_id = context._attack_id;
  }

  getStateData() {
    return ConfigLoad.StateData.getDataById(this._state_sid);
  }

  getSkillActionContext() {
    return this._skill_context;
  }

  doEffects() {
    const row = this.getStateData();
    if (!row || this._effect_do_flag) return;
    if (!this._skill_context._field) this.resetContext();
    this._effect_do_flag = true;
    for (const flag of listBits(row._control_flags)) this._owner.refControlFlag(flag);
    for (const immunity of listBits(row._immune_flags)) this._owner.refImmuneFlag(immunity);
    for (const action of row._effects) action.doSkillAction(this._owner, this._skill_context, this._params);
  }

  undoEffect() {
    const row = this.getStateData();
    if (!row || !this._effect_do_flag) return;
    this._effect_do_flag = false;
    for (const action of row._effects) action.undoSkillAction(this._owner, this._skill_context, this._params);
    for (const flag of listBits(row._control_flags)) this._owner.unrefControlFlag(flag);
    for (const immunity of listBits(row._immune_flags)) this._owner.unrefImmuneFlag(immunity);
  }

  private resetContext() {
    const { _fight_field: field, _unit_id } = this._owner;
    const { EContextType_State } = EContextType;
    this._skill_context.reset(field, this._source_id, EContextType_State, this._skill_state_id, _unit_id);
  }
}

const isOnUnit = (state: battle.SkillState) =>
  state._owner._unit_states.some((other) => other._skill_state_id === state._skill_state_id);

/** Starts a new state's rounds, or else waits for its end. */
export function startTimer(state: battle.SkillState) {
  const row = state.getStateData();
  if (row && row._round_actions.length > 0) {
    if (row.RoundImmediately === 0) handleRound(state);
    else scheduleRound(state);
  }
  const end = state._state_end_time;
  if (end <= 0 || state._expire_handler) return;
  const { _event_manager } = state._owner._fight_field;
  state._expire_handler = createTimeOutHandler(_event_manager, end, state, stateHandleClose);
}

/**
 * Runs the actions that the state repeats, then waits for the next round or for the state's end, whichever
 * comes first.
 */
function handleRound(state: battle.SkillState, timer?: BattleHandler) {
  const row = state.getStateData();
  if (!row || !isOnUnit(state)) return;
  for (const action of row._round_actions)
    action.doSkillAction(state._owner, state._skill_context, state._params);
  // Check again, because the round may have ended its own state.
  if (isOnUnit(state)) scheduleRound(state, timer?._due);
}

/**
 * Waits for the next round. Counts from the time at which the last one was due: ticks are slightly late, so a
 * long state would otherwise lose rounds. The number of rounds doesn't depend on whether the first one runs
 * immediately.
 */
function scheduleRound(state: battle.SkillState, lastDueTime = state._owner._fight_field.getFiedTime()) {
  const { RoundTime = 0, RoundImmediately } = state.getStateData() ?? {};
  const end = state._state_end_time;
  const next = lastDueTime + RoundTime;
  // Compare whole milliseconds, because field time has fractions.
  const overrun = end > 0 ? Math.round(next - end) : -1;
  const { _event_manager } = state._owner._fight_field;
  if (overrun < 0 || (overrun === 0 && RoundImmediately !== 0))
    state._expire_handler = createTimeOutHandler(_event_manager, next, state, handleRound);
  else if (Math.round(lastDueTime - end) < 0)
    state._expire_handler = createTimeOutHandler(_event_manager, end, state, stateHandleClose);
  else stateHandleClose(state);
}

/** Removes a state whose time is over. */
function stateHandleClose(state: battle.SkillState) {
  state._owner.removeSkillState(state._skill_state_id, null);
}
