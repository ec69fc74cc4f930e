import type * as battle from "#scripts/battle/definitions/battle_types";
import { createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
import { getModifiedFightProp } from "./modified_props";

const SAMPLE_INTERVAL_MS = 500;

/**
 * Records the unit's health at intervals, so that skills can read earlier values. Continues until
 * `closeHpRecord`. The first entry is always full health.
 */
export function recordHpData(unit: battle.FightUnit): number {
  const field = unit._fight_field;
  const time = field.getFiedTime();
  if (unit._hp_record_data) unit._hp_record_data.push({ time, hp: unit._props.Hp });
  else {
    unit.closeHpRecord();
    unit._hp_record_data = [{ time, hp: getModifiedFightProp(unit, "HpProp") }];
  }
  const due = time + SAMPLE_INTERVAL_MS;
  unit._hp_record_handler = createTimeOutHandler(field._event_manager, due, unit, recordHpData);
  return 0;
}
