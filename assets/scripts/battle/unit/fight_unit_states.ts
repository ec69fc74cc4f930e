import { notifyView } from "#scripts/battle/client/client_callback";
import type { StateDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { StateTypeToImmuneType } from "#scripts/battle/definitions/fight_const";
import { EControlFlag, EEventType } from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SkillState } from "./skill_state";

type Unit = battle.FightUnit;

/** Text that floats up from an immune unit. */
const IMMUNE_TEXT_KEY = "i18n_10416";
const MAX_REFERENCES = 100;

/** Counts how many states hold each flag. A flag is set while there is at least one. */
export class FlagReferences {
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

/** Whether a flag is set. Flag sets are sent as 64 bits, which the record may hold as a bigint. */
export const hasBit = (bits: number | bigint, index: number) => (Number(bits || 0) & (1 << index)) !== 0;

export function withBit(bits: number | bigint, index: number, isSet: boolean) {
  const before = Number(bits || 0);
  return isSet ? before | (1 << index) : before & ~(1 << index);
}

export function canAddState(unit: Unit, row: StateDataConfig) {
  if (row.OverLapMax === 0 || (unit.isDead() && row.DeadFlag === 0)) return false;
  const refusal = ConfigLoad.StateData.isBuff(row)
    ? EControlFlag.EControlFlag_NotBuff
    : EControlFlag.EControlFlag_NotDeBuff;
  return !unit.checkControlFlag(refusal);
}

export function isImmune(unit: Unit, { _state_type }: StateDataConfig) {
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
export function stackState(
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

/** Creates a state of the unit. It isn't in effect yet. */
export function createState(
  unit: Unit,
  stateId: number,
  context: battle.SkillActionContext | null,
  params: battle.RunParams,
) {
  const state = new SkillState();
  state._owner = unit;
  state._skill_state_id = ++unit._state_id_gen;
  state._state_sid = stateId;
  const sourceId = context?._src_unit_id ?? 0;
  state._source_id = unit._fight_field.getFightUnit(sourceId) ? sourceId : 0;
  state._params = params;
  return state;
}

export function raiseStateAdded(unit: Unit, { _state_type }: StateDataConfig, state: battle.SkillState) {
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
export function removeStates(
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
