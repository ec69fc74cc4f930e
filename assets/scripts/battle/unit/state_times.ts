import type { SkillDataConfig } from "#scripts/battle/facts/battle_rows";
import type { NumberParam } from "#scripts/battle/skill_script/param_action";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** What an action that gives a state shows of its arguments. */
interface StateAction {
  _id_param?: NumberParam;
  _duration_time?: NumberParam;
}

/**
 * For each state that a skill gives its caster: the duration as it is written, or that of the state's own row.
 * Written durations are seconds and stand here among milliseconds; the services count them in the same way.
 */
export function stateTimesOf(skill: SkillDataConfig): number[] {
  const times: number[] = [];
  for (const action of skill._attack_actions as StateAction[]) {
    const written = action._duration_time?._value;
    const stateId = action._id_param?._value;
    if (written) times.push(written);
    else if (stateId) times.push(ConfigLoad.StateData.getDataById(stateId)?.DurationTime || 0);
  }
  return times;
}
