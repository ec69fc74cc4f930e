import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { ECastType, EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { checkAttackerCondition, checkTargetCondition, isSelfSkill } from "./skill_checks";
import type { SkillEventMark } from "./skill_event_marker";

/**
 * Length of the list of numbers that the actions receive. Those with the indexes 2 to 4 come from the event,
 * the others from the mark.
 */
const VALUE_COUNT = 7;

/**
 * Runs the skills that react to an event of a unit, immediately and inside the hit that caused it. Their
 * random draws therefore happen here as well.
 */
export function doSkillEventRaise(
  skill: SkillDataConfig,
  unit: battle.FightUnit,
  other: battle.ActingUnit,
  type: EEventType,
  context: battle.SkillActionContext,
  passesDefaultFilter: boolean,
) {
  const marks = unit._unit_controller?._event_marker?._mark_events[type];
  if (!marks) return;
  for (const mark of marks) {
    if (mark._event._event_key0 !== unit._unit_id) continue;
    if (!matchesFilter(mark._event._event_key1, skill, unit, other, type, passesDefaultFilter)) continue;
    const marked = ConfigLoad.SkillData.getDataById(mark._skill_sid);
    if (marked) runMarkedSkill(marked, mark, unit, other, context);
  }
}

/** Whether the event passes the filter, which is the second key of a mark. */
function matchesFilter(
  filter: number,
  skill: SkillDataConfig,
  unit: battle.FightUnit,
  other: battle.ActingUnit,
  type: EEventType,
  passesDefaultFilter: boolean,
) {
  const cast = skill._cast_type;
  if (filter === 0) return passesDefaultFilter;
  if (filter === 1) return !passesDefaultFilter && cast === ECastType.ECastType_Normal;
  if (filter === 2) return cast !== ECastType.ECastType_Start;
  if (filter !== 3) return true;
  const owner = type === EEventType.EEventType_Damaged ? other : unit;
  return owner?.isSelfSkill(skill.ID) ?? false;
}

function runMarkedSkill(
  skill: SkillDataConfig,
  mark: SkillEventMark,
  unit: battle.FightUnit,
  other: battle.ActingUnit,
  cause: battle.SkillActionContext,
) {
  const field = unit._fight_field;
  const context = new SkillActionContext(field);
  context.clone(cause);
  context._field = field;
  context._src_unit_id = unit._unit_id;
  context._dest_unit_id = isSelfSkill(skill) ? unit._unit_id : (other?._unit_id ?? 0);
  context._context_type = EContextType.EContextType_Skill;
  context._context_id = skill.ID;
  context._damage_context.clear();
  context._damage_context._target_id = context._dest_unit_id;
  context._dest_pos = other?._cur_pos ?? 0;
  if (unit._unit_id === cause._src_unit_id && context._dest_pos !== 0) context._dest_pos = cause._dest_pos;

  const values = [...mark._params];
  while (values.length < VALUE_COUNT) values.push(0);
  values[2] = cause._context_type === EContextType.EContextType_Skill ? cause._context_id : 0;
  values[3] = cause._damage_context._damage_back;
  values[4] = cause._damage_context._absorb_hp;

  if (checkAttackerCondition(skill, unit, cause, unit._cur_pos, mark._params) === 0) {
    for (const action of skill._attack_actions) action.doSkillAction(unit, context, values);
    const target = field.getFightUnit(context._dest_unit_id);
    if (target && checkTargetCondition(skill, target, context, mark._params) === 0) {
      for (const action of skill._target_actions) action.doSkillAction(target, context, values);
      if (skill._target_actions.length > 0) {
        field.recordAttackDamage(cause._attack_id, unit._unit_id, mark._state_id, context._damage_context);
        context._damage_context._stage_id++;
      }
    }
  }
  context.close();
}
