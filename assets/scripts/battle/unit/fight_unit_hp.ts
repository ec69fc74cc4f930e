import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { EDeathState } from "#scripts/battle/definitions/fight_enum";
import { EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import {
  createEventHandler,
  createTimeOutHandler,
  GameEvent,
} from "#scripts/battle/skill_script/game_event_manager";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getModifiedFightProp, getModifiedRecoverAddonProp } from "./modified_props";

type Unit = battle.FightUnit;

export function scheduleRecovery(unit: Unit) {
  const field = unit._fight_field;
  const due = field.getFiedTime() + TIME_ONE_SEC;
  unit._hp_recover_handler = createTimeOutHandler(field._event_manager, due, unit, recover);
}

function recover(unit: Unit) {
  const { Hp } = unit._props;
  if (Hp < getModifiedFightProp(unit, "HpProp")) {
    const amount = getModifiedFightProp(unit, "RecoverProp");
    FightLog.d("recoverHp:", amount, unit._unit_sid, unit._corp_id);
    unit.setHP(Hp + amount * getModifiedRecoverAddonProp(unit));
  }
  scheduleRecovery(unit);
}

/** Makes the unit fall. Healing can still save it until the event of its death is delivered. */
export function beginDying(unit: Unit, killerId: number, damage: number, context: battle.SkillActionContext) {
  const field = unit._fight_field;
  unit._hp_recover_handler?.close();
  unit._hp_recover_handler = null;
  unit.setHP(0);
  unit._killer_id = killerId;
  unit._unit_dead_state = EDeathState.EUnit_Dying;
  const killer = field.getFightUnit(killerId);
  const credited = killer?.isPartner() ? field.getFightUnit(killer._owner_unit_id) : killer;
  if (credited) credited._kill_count++;

  const payload = field._event_manager.raiseEvent(new GameEvent(EEventType.EEventType_FieldDead, 0, 0));
  payload?.setInt32(0, unit._unit_id);
  payload?.setInt32(4, killerId);
  payload?.setFloat64(8, damage);
  const isSkill = context._context_type === EContextType.EContextType_Skill;
  payload?.setFloat64(16, isSkill ? context._context_id : 0);

  const death = new GameEvent(EEventType.EEventType_UnitDead, unit._unit_id);
  createEventHandler(field._event_manager, death, unit, (fallen, handler) => {
    handler.close();
    handleDead(fallen);
  });
  const data = field._event_manager.raiseEvent(death);
  data?.setInt32(0, killerId);
  data?.setFloat64(4, damage);
}

/** Completes the death of a unit, unless healing has saved it. */
function handleDead(unit: battle.ActingUnit): number {
  if (!unit || unit.isDead()) return 0;
  const field = unit._fight_field;
  if (unit._props.Hp > unit._overflow_dmg) {
    unit._overflow_dmg = 0;
    unit._unit_dead_state = EDeathState.EUnit_Alive;
    return 0;
  }
  if (unit._props.Hp > 0) unit.setHP(0);
  if (unit._killer_id > 0 && !unit.isCampUnit()) field.setHeroKill(unit._killer_id);
  const endingStates = unit._unit_states.filter(
    (state) => ConfigLoad.StateData.getDataById(state._state_sid)?.DeadNoClear === 0,
  );
  if (unit._is_move) unit._unit_controller?.stopMove(0, 0, false);
  unit._unit_dead_state = EDeathState.EUnit_Dead;
  for (const state of endingStates) unit.removeSkillState(state._skill_state_id, null);
  field.removeFightUnit(unit);
  field.recordUnitDead(unit);
  notifyView("UnitDead", unit);
  field.checkFightEnd(unit);
  return 0;
}
