import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type { NumberParam } from "#scripts/battle/skill_script/param_action";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Arguments of an action that adds a state. */
interface StateAction {
  _id_param?: NumberParam;
  _duration_time?: NumberParam;
}

/**
 * Returns the duration of each state that a skill gives its caster: from the script, or else from the state's
 * row. Durations from scripts are in seconds, the others in milliseconds. Cooldowns depend on this, so don't
 * correct it.
 */
export function getStateDurations(skill: SkillDataConfig): number[] {
  const times: number[] = [];
  for (const action of skill._attack_actions as StateAction[]) {
    const written = action._duration_time?._value;
    const stateId = action._id_param?._value;
    if (written) times.push(written);
    else if (stateId) times.push(ConfigLoad.StateData.getDataById(stateId)?.DurationTime || 0);
  }
  return times;
}
