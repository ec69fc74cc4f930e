import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { SHIELD_SKILL_ID, TICK_MS, WALKING } from "#scripts/battle/definitions/fight_const";
import { EFieldState } from "#scripts/battle/definitions/fight_enum";
import { EFightEvent, UnitAttackState } from "#scripts/battle/definitions/skill_enum";
import { createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { UnitAttack } from "#scripts/battle/unit/unit_attack";
import { AppConst } from "#scripts/protocol/app_const";
import { FieldController } from "./field_controller";
import { FieldLiveChanges } from "./field_live_changes";
import { NO_RESULT } from "./field_tables";
import { FightStatistics } from "./fight_statistics";

const { CorpType, EndReason } = AppConst;

const FIRST_WIN_CHECK_MS = 5000;
const WIN_CHECK_INTERVAL_MS = 1000;

/** Result while neither side has won. */
export const UNDECIDED = 0;

/** Maximum number of attacks kept. Only an endless fight reaches it. */
const MAX_ATTACKS = 10_000;

/**
 * A battle between two sides on a line, simulated in ticks. The same seed and ticks reproduce it hit by hit.
 */
export class FightField extends FieldLiveChanges {
  private readonly _fight_statistics = new FightStatistics(this);
  private wasClosed = false;

  /** Called after the controller has set up a stage. The field then waits for its start. */
  initFightFields() {
    this._begin_time = this.getFiedTime();
    this._field_state = EFieldState.EFieldState_Prepare;
    this._fight_result = -1000;
    this._event_mark.initEventMarker(this._event_manager);
  }

  nextFight() {
    // Do nothing if the field was closed: the player may have started another fight before the presentation
    // was ready.
    if (this.wasClosed) return;
    this._fight_result = NO_RESULT;
    this._field_state = EFieldState.EFieldState_None;
    this.startFightField();
  }

  startFightField() {
    this._field_state = EFieldState.EFieldState_Running;
    this._start_time = this.getFiedTime();
    this.stopTimers();
    this.closeUnitAttacks();
    this._min_skill_cds.clear();
    this._fight_statistics.clear();
    this.recordFightBegin();
    this.scheduleTick();
    for (const { _unit } of this._controllers.values())
      if (_unit && _unit._corp_id !== 0) this.startUnit(_unit);
    this.scheduleWinCheck(this._start_time + FIRST_WIN_CHECK_MS);
  }

  getFightStatistics(): FightStatistics {
    return this._fight_statistics;
  }

  /** Ends the fight if there is a winner. Called with each unit that dies or leaves, and every second. */
  checkFightEnd(unit?: battle.FightUnit): number {
    if (this._field_state !== EFieldState.EFieldState_Running) return 0;
    if (this._fight_result >= 0) {
      this._field_state = EFieldState.EFieldState_WaitClose;
      return 0;
    }
    const winner = unit ? this.findWinnerAfterFall(unit) : this.findWinnerByTime();
    if (winner !== UNDECIDED) this.endFight(winner);
    return 0;
  }

  closeField(_reason = 0) {
    const lead = this._fight_controller?._unit ?? null;
    const stage = this._fight_controller?._cur_fight_controller_id ?? 0;
    const { Opposite } = CorpType;
    notifyView("EnterNextFight", Opposite, lead, stage, stage, EndReason.Break);
    this.raiseFieldEvent(this._fight_result, EFightEvent.EFightEvent_FightClose);
    for (const { _unit } of this._controllers.values()) _unit?.closeStates();
    this.closeUnitAttacks();
    for (const controller of this._controllers.values()) {
      if (controller._unit) controller._unit._unit_controller = null;
      this.removeFightUnit(controller._unit);
      controller._unit = null;
      controller.destroy();
    }
    this._controllers.clear();
    this.stopTimers();
    this._field_state = EFieldState.EFieldState_Close;
    this.wasClosed = true;
  }

  /**
   * Removes all units, attacks and timers. Unlike `closeField`, doesn't report that the fight was aborted.
   */
  destroy() {
    this.closeUnitAttacks(false);
    for (const controller of [...this._controllers.values()]) this.destroyUnitController(controller);
    this.stopTimers();
    this.wasClosed = true;
  }

  createUnitAttack(context: battle.SkillActionContext | null): battle.UnitAttack {
    const attack = new UnitAttack();
    attack._attack_id = ++this._attack_id_gen;
    attack.initUnitAttack(this, context);
    this._attacks.set(attack._attack_id, attack);
    this.dropOldAttacks();
    return attack;
  }

  /** Drops old closed attacks, which would otherwise fill the memory in an endless fight. */
  private dropOldAttacks() {
    for (const [id, attack] of this._attacks) {
      if (this._attacks.size <= MAX_ATTACKS || attack._u_skill) return;
      this._attacks.delete(id);
    }
  }

  /** Closes all attacks. Without `clear`, they can still be looked up. */
  closeUnitAttacks(clear = true) {
    for (const attack of [...this._attacks.values()]) attack.closeUnitAttack();
    if (clear) this._attacks.clear();
  }

  /** Removes an attack that has never started. */
  destroyUnitAttack(attack: battle.UnitAttack) {
    if (attack._attack_state !== UnitAttackState.ATTACKSTATE_NONE) return;
    attack.closeUnitAttack();
    this._attacks.delete(attack._attack_id);
  }

  createFieldController(): battle.FieldController {
    this._fight_controller = new FieldController(this);
    return this._fight_controller;
  }

  raiseFieldEvent(_result: number, event: EFightEvent): number {
    if (event !== EFightEvent.EFightEvent_FightWin || !this._fight_controller) return 0;
    this.recordFightFieldStage();
    return 1;
  }

  /** Returns the winner after a unit has fallen or left. */
  protected findWinnerAfterFall(unit: battle.FightUnit): number {
    return this.isDefeated(unit._corp_id) ? (unit._corp_id % 2) + 1 : UNDECIDED;
  }

  /** Returns the winner by time: the opposite side, once the time limit has passed. */
  protected findWinnerByTime(): number {
    const limit = this._fight_time_duration;
    const isOver = this._start_time > 0 && limit > 0 && this.getFiedTime() - this._start_time >= limit;
    return isOver ? CorpType.Opposite : UNDECIDED;
  }

  protected isDefeated(corp: number) {
    return FightUtility.isFightCorp(corp) && this._unit_counts[corp - 1] <= 0;
  }

  /** Gives the player's fallen gloops 1 health after the fight. */
  protected reviveFallenGloops() {
    const ownUnits = new Set(this._corp_units[CorpType.Self - 1].values());
    if (this._fight_controller?._unit) ownUnits.add(this._fight_controller._unit);
    for (const unit of ownUnits)
      if (unit.isPlayer() && !unit.isAssistor() && unit._props.Hp <= 0) unit.setHP(1);
  }

  private endFight(winner: number) {
    const isWon = winner === CorpType.Self && notifyView("CheckMd5") === true;
    this._fight_result = isWon ? CorpType.Self : CorpType.Opposite;
    this.closeUnitAttacks();
    this._field_state = EFieldState.EFieldState_WaitClose;
    this.reviveFallenGloops();
    this.raiseFieldEvent(this._fight_result, EFightEvent.EFightEvent_FightWin);
    this._ent_next_state_time = this.getFiedTime();
  }

  private startUnit(unit: battle.FightUnit) {
    unit.startUnit(true);
    if (!unit.isBattleBlop()) return;
    // Keep what is left of the shield if the stage leaves the gloops as they are.
    if (unit._first_attack && this._fight_controller?.getFieldStateData()?.Refresh === -1) return;
    // Remove the old shield first. Otherwise shields would fill all skill slots, because the main line uses
    // the same units for many stages.
    const old = unit.findSkill(SHIELD_SKILL_ID);
    if (old) unit.removeSkill(old._skill_index);
    unit.learnDmgHandlerSkill();
    // Even before the first fight, because the view ignores the states of units that haven't entered yet.
    unit.renewLastingStates();
  }

  private scheduleTick() {
    const due = this.getFiedTime() + TICK_MS;
    this._update_handler = createTimeOutHandler(this._global_event_manager, due, this, (field) =>
      field.tick(),
    );
  }

  /** Advances the field. It doesn't catch up: after a long frame there is still only one tick. */
  private tick() {
    this._update_handler = null;
    if (this._field_state === EFieldState.EFieldState_Close) {
      this.closeField();
      return;
    }
    const now = this.getFiedTime();
    try {
      this._event_manager.raiseExpireEvent(now);
      this._event_manager.handleEvents();
      for (const controller of this._controllers.values()) {
        if (controller._unit?._is_move === WALKING) controller.move(now);
      }
    } finally {
      // Continue even if a listener fails. It may also have started the next fight, with its own tick.
      if (!this.wasClosed && !this._update_handler) this.scheduleTick();
    }
  }

  private scheduleWinCheck(due: number) {
    this._check_win_handler = createTimeOutHandler(this._event_manager, due, this, (field) =>
      field.checkWin(),
    );
  }

  private checkWin() {
    this._check_win_handler = null;
    try {
      this.checkFightEnd();
    } finally {
      if (!this.wasClosed && !this._check_win_handler)
        this.scheduleWinCheck(this.getFiedTime() + WIN_CHECK_INTERVAL_MS);
    }
  }

  private stopTimers() {
    this._update_handler?.close();
    this._check_win_handler?.close();
    this._update_handler = null;
    this._check_win_handler = null;
  }
}

/** Makes the next tick close the field. */
export function handleEnd(field: battle.FightField) {
  field._handle_close_handler?.close();
  field._handle_close_handler = null;
  if (field._field_state < EFieldState.EFieldState_Close) field._field_state = EFieldState.EFieldState_Close;
}
