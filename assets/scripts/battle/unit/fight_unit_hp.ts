import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { EDeathState, EFieldState } from "#scripts/battle/definitions/fight_enum";
import {
  EContextType,
  EControlFlag,
  EDamageHandler,
  type EDamageType,
  EEventType,
  ESkillResult,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { FightStatisticsHelper } from "#scripts/battle/field/fight_statistics";
import {
  type BattleHandler,
  createEventHandler,
  createTimeOutHandler,
  GameEvent,
} from "#scripts/battle/skill_script/game_event_manager";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { ImmuneDamageHandler, ToHPDamageHandler } from "./damage_handler";
import { DamageInfo } from "./damage_info";
import { getModifiedFightProp, getModifiedRecoverAddonProp } from "./modified_props";
import { aiThinkHandler } from "./unit_controller";

type Unit = battle.FightUnit;

/** Mode of `refreshState` in which the unit keeps its health, cooldowns and counters. */
const KEEP_STATE = -1;

/** A unit's health: damage, healing, shields and death. Base class for the other parts of a unit. */
export class FightUnitHp {
  _unit_dead_state = EDeathState.EUnit_Alive;
  _killer_id = 0;
  /** Damage beyond the remaining health. Healing has to exceed it to save a dying unit. */
  _overflow_dmg = 0;
  _hp_recover_handler: BattleHandler | null = null;
  _hp_record_handler: BattleHandler | null = null;
  _hp_record_data: { time: number; hp: number }[] | null = null;
  /** The oldest shield, which is the first in the chain. */
  _damage_handler: battle.DamageHandler | null = null;

  isAlive() {
    return this._unit_dead_state === EDeathState.EUnit_Alive;
  }

  isWaitDead() {
    return this._unit_dead_state === EDeathState.EUnit_WaitDead;
  }

  isDying() {
    return this._unit_dead_state >= EDeathState.EUnit_Dying;
  }

  isDead() {
    return this._unit_dead_state === EDeathState.EUnit_Dead;
  }

  setHP(this: Unit, value: number) {
    const before = this._props.Hp;
    const hp = Math.max(0, Math.min(value, getModifiedFightProp(this, "HpProp")));
    if (hp > before) this._fight_field.recordRecordHp(this);
    if (hp === before) return;
    // Report the change before storing it, so that listeners can still read the old health.
    this._fight_field.recordHPChange(this, hp);
    notifyView("HpChange", this, hp, this._fight_field);
    this._props.Hp = hp;
  }

  addHP(this: Unit, amount: number, sourceId: number) {
    const source = this._fight_field.getFightUnit(sourceId);
    this._fight_field.recordAddHpValue(this, amount, source);
    notifyView("AddHPValue", this, amount, source);
    this.setHP(this._props.Hp + amount);
  }

  handleRecover(this: Unit, amount: number, context: battle.SkillActionContext): number {
    this.addHP(amount, context._src_unit_id);
    FightStatisticsHelper.recordRecoverHp(this._fight_field, this._unit_id, context, amount);
    return amount;
  }

  handleDamage(
    this: Unit,
    sourceId: number,
    amount: number,
    context: battle.SkillActionContext,
    _type?: EDamageType,
  ): number {
    const ignoresDamage =
      this.isDead() ||
      this.checkControlFlag(EControlFlag.EControlFlag_NotFightUnit) ||
      this.checkControlFlag(EControlFlag.EControlFlag_NotDamage);
    if (ignoresDamage) return 0;
    const hp = this._props.Hp;
    if (amount >= hp) this._overflow_dmg += amount - hp;
    this.setHP(hp - amount);
    if (amount > 0) this.handleHPChange(sourceId, amount, context);
    FightStatisticsHelper.recordDamage(this._fight_field, sourceId, this._unit_id, context, amount);
    return amount;
  }

  /** Handles the consequences of lost health. */
  handleHPChange(this: Unit, sourceId: number, amount: number, context: battle.SkillActionContext) {
    if (this._props.Hp > 0) {
      const event = new GameEvent(EEventType.EEventType_UnitHP, this._unit_id, amount < 0 ? 1 : 0);
      this._unit_controller?._event_marker?.raiseEvent(event)?.setFloat64(0, amount);
      return;
    }
    if (this.checkControlFlag(EControlFlag.EControlFlag_UnDead)) {
      this._overflow_dmg = 0;
      this.setHP(1);
      this._fight_field._event_manager.raiseEvent(
        new GameEvent(EEventType.EEventType_UnDead, this._unit_id, 0),
      );
      return;
    }
    if (this._unit_dead_state < EDeathState.EUnit_WaitDead) beginDying(this, sourceId, amount, context);
  }

  kill(this: Unit, target: Unit, context: battle.SkillActionContext) {
    if (!target || target.isDead() || !target._fight_field) return;
    const damage = target._props.Hp;
    target.setHP(0);
    target.handleHPChange(this._unit_id, damage, context);
    const field = target._fight_field;
    FightStatisticsHelper.recordDamage(field, this._unit_id, target._unit_id, context, damage);
    const hit = new DamageInfo(context._damage_context);
    hit._damage_sum = damage;
    hit._rdamage_sum = damage;
    hit._target_id = target._unit_id;
    hit._damage_result = ESkillResult.ESkillResult_TARGET_DMG;
    field.recordAttackDamage(context._attack_id, this._unit_id, context._context_id, hit);
  }

  /** Deals damage that ignores shields. */
  bleed(this: Unit, context: battle.SkillActionContext, amount: number) {
    if (this.isDead()) return;
    const record = context._damage_context;
    const lost = this.handleDamage(context._src_unit_id, amount, context);
    context._damage_sum += amount;
    record._damage_sum = amount;
    record._rdamage_sum = lost;
    record._damage_result = ESkillResult.ESkillResult_BLEED;
    const hit = new DamageInfo(record);
    hit._target_id = this._unit_id;
    this._fight_field.recordAttackDamage(context._attack_id, context._src_unit_id, context._context_id, hit);
    record.clearDamage();
  }

  /** Takes some of the unit's own health, as the cost of a skill. This alone never kills the unit. */
  autotomy(this: Unit, amount: number, minimum: number, context: battle.SkillActionContext) {
    if (this.isDead() || !(amount > 0)) return;
    const hp = this._props.Hp;
    const hpLeft = amount >= hp ? minimum : hp - amount;
    this.setHP(hpLeft);
    const hit = new DamageInfo();
    hit._damage_sum = hp - hpLeft;
    hit._rdamage_sum = hp - hpLeft;
    hit._target_id = this._unit_id;
    hit._damage_result = ESkillResult.ESkillResult_AUTOTOMY;
    this._fight_field.recordAttackDamage(context._attack_id, this._unit_id, context._context_id, hit);
  }

  startUnit(this: Unit, isAnnounced: boolean) {
    const field = this._fight_field;
    this._unit_start_time ||= field.getFiedTime();
    if (this.isPartner()) return;
    this._hp_recover_handler?.close();
    this._hp_recover_handler = null;
    const partners = this.isPlayer() ? (this._unit_controller?._partner_list ?? []) : [];
    for (const entering of isAnnounced ? [this, ...partners] : []) {
      if (!entering) continue;
      field.recordAddUnit(entering);
      notifyView("AddUnit", entering);
    }
    const controller = this._unit_controller;
    if (controller && field._field_state === EFieldState.EFieldState_Running) aiThinkHandler(controller);
    this._started = true;
    if (this._props.PlayerUid !== -1) scheduleRecovery(this);
  }

  /** Resets the unit for the next stage. */
  refreshState(this: Unit, mode = 1) {
    this._next_attack_time = 0;
    this._is_move = 0;
    this._last_move_time = 0;
    this._unit_dead_state = EDeathState.EUnit_Alive;
    if (mode !== KEEP_STATE) {
      notifyView("RefreshCD", this);
      this._skill_cooldowns.clear();
      this._props.Hp = getModifiedFightProp(this, "HpProp");
      for (const counts of [this._props.CountIndex, this._props.CountIndex2]) counts.clear();
      this._first_attack = 0;
    }
    this._attack_context_id = 0;
    this._damage_begin = false;
    this._unit_controller?.refreshState();
  }

  closeHpRecord() {
    this._hp_record_handler?.close();
    this._hp_record_handler = null;
    this._hp_record_data = null;
  }

  createDmgHandler(
    this: Unit,
    kind: EDamageHandler,
    contextType: EContextType,
    contextId: number,
    type: EDamageType,
    maximum: number,
    rate: number,
  ) {
    const isFirst = !hasShield(this);
    const isShield = kind === EDamageHandler.EDamageHandler_ToHP;
    const HandlerClass = isShield ? ToHPDamageHandler : ImmuneDamageHandler;
    const handler = new HandlerClass(this, contextType, contextId, type, maximum, rate);
    let last = this._damage_handler;
    while (last?._next) last = last._next;
    if (last) last._next = handler;
    else this._damage_handler = handler;
    if (!isShield) return;
    if (isFirst) reportShieldVisibility(this, true);
    reportShield(this, this._unit_id, type, maximum);
  }

  destroyDmgHandler(this: Unit, contextId: number) {
    for (let handler = this._damage_handler; handler; handler = handler._next) {
      if (handler._context_id !== contextId) continue;
      removeHandler(this, handler);
      handler.Destroy();
      reportShield(this, 0, handler._dmg_type, 0);
      return;
    }
  }

  /** Returns the damage that the shields let through. */
  doDamageHandler(this: Unit, context: battle.SkillActionContext, type: EDamageType, damage: number): number {
    let left = damage;
    // Always continue with the first shield: when one is used up, others of the same state may be removed
    // with it.
    for (let handler = this._damage_handler; handler && left > 0; handler = this._damage_handler) {
      const [status, damageLeft] = handler.HandleDamage(context, type, left);
      left = damageLeft;
      if (status !== 1) {
        removeHandler(this, handler);
        handler.HandleClose();
      }
      if (status !== 0) break;
    }
    if (left !== damage) reportShield(this, context.getContextID(this._unit_id), type, left - damage);
    return left;
  }
}

function scheduleRecovery(unit: Unit) {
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
function beginDying(unit: Unit, killerId: number, damage: number, context: battle.SkillActionContext) {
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

function hasShield(unit: Unit) {
  for (let handler = unit._damage_handler; handler; handler = handler._next)
    if (handler.DamageHandlerType === EDamageHandler.EDamageHandler_ToHP) return true;
  return false;
}

function removeHandler(unit: Unit, endedHandler: battle.DamageHandler) {
  if (unit._damage_handler === endedHandler) unit._damage_handler = endedHandler._next;
  for (let handler = unit._damage_handler; handler; handler = handler._next)
    if (handler._next === endedHandler) handler._next = endedHandler._next;
  const wasShield = endedHandler.DamageHandlerType === EDamageHandler.EDamageHandler_ToHP;
  if (wasShield && !hasShield(unit)) reportShieldVisibility(unit, false);
}

function reportShieldVisibility(unit: Unit, isShown: boolean) {
  unit._fight_field.recordShowDmgHandler(unit, isShown);
  notifyView("ShowDmgHandler", unit._unit_id, isShown, unit._fight_field);
}

/**
 * Reports how much damage of a type the unit's shields can still absorb, and by how much this has changed.
 */
function reportShield(unit: Unit, sourceId: number, type: EDamageType, change: number) {
  const { DmgHandle, DmgHandleMax } = unit._props;
  unit._fight_field.recordDmgHandlerChange(unit, sourceId, type, change);
  notifyView(
    "DmgHandlerChange",
    unit._unit_id,
    sourceId,
    DmgHandle.get(type) || 0,
    DmgHandleMax.get(type) || 0,
    change,
    unit._fight_field,
  );
}
