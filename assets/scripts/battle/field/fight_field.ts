import { CommonBase } from "#scripts/battle/client/client_base";
import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { SHIELD_SKILL_ID, TICK_MS, WALKING } from "#scripts/battle/definitions/fight_const";
import { EDeathState, EFieldState, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import {
  EEventType,
  EFightEvent,
  ESkillResult,
  UnitAttackState,
} from "#scripts/battle/definitions/skill_enum";
import {
  type BattleHandler,
  createTimeOutHandler,
  type EventHandler,
  GameEventManager,
} from "#scripts/battle/skill_script/game_event_manager";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { getUnitClass } from "#scripts/battle/unit/fight_unit_class";
import type { PartnerSetup } from "#scripts/battle/unit/fight_unit_partners";
import { removeSkillById } from "#scripts/battle/unit/fight_unit_skills";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { createSkill } from "#scripts/battle/unit/hero";
import { SkillEventMarker } from "#scripts/battle/unit/skill_event_marker";
import { UnitAttack } from "#scripts/battle/unit/unit_attack";
import { UnitController } from "#scripts/battle/unit/unit_controller";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { CheckRecord, getBossDamage } from "./check_record";
import { FieldController } from "./field_controller";
import { FightStatistics } from "./fight_statistics";
import { GameRandom } from "./game_random";
import { changeMount, changePet, changeSeniorWing, changeWing } from "./live_changes";

const { MainFieldType, DungeonTypeLamp, GuildBossType, WorldBossType, CorpType, EndReason } = AppConst;
const { isFightCorp } = FightUtility;

const FIRST_WIN_CHECK_MS = 5000;
const WIN_CHECK_INTERVAL_MS = 1000;

/**
 * Value of `_fight_result` while there is no result yet. A field that waits for its next fight has -1000
 * instead.
 */
const NO_RESULT = -100;

/** Result while neither side has won. */
export const UNDECIDED = 0;

/** Maximum number of attacks kept. Only an endless fight reaches it. */
const MAX_ATTACKS = 10_000;

const PARTNER_SLOT_COUNT = 5;

/** Fights in which only the damage counts. They are always reported as won. */
const DAMAGE_FIGHTS: readonly number[] = [DungeonTypeLamp, GuildBossType, WorldBossType];

const LAMP_BOSS_ID = 21025001;

/** Fields that the app adds to a player, and that aren't part of the stored record. */
interface FightResults {
  /** Coins from fallen enemies since the last call. */
  robTheCoin?: () => number;
  fightLevel?: number;
  hpReward?: number;
  totalDamage?: number;
}

/**
 * A battle between two sides on a line, simulated in ticks. The same seed and ticks reproduce it hit by hit.
 *
 * Its maps must stay in ascending order of their IDs, because this order determines which unit draws which
 * random number.
 */
export class FightField {
  /** Kind of fight, or the dungeon's ID. */
  _fight_id = 0;
  _fight_level = 0;
  /** Sets up the stages. */
  _fight_controller: battle.FieldController | null = null;
  _field_state = EFieldState.EFieldState_None;
  /** The side that has won, 1 or 2. Below 0: no result yet. */
  _fight_result = NO_RESULT;
  /** Whether the field was closed or destroyed. It can't start another fight then. */
  private wasClosed = false;

  /** Time at which the current stage was set up. */
  _begin_time = 0;
  /** Time at which the current fight began; 0 before the first one. */
  _start_time = 0;
  /** Time limit in milliseconds; 0 or less if there is none. */
  _fight_time_duration = -1;
  /** Time at which the last fight ended. */
  _ent_next_state_time = 0;
  _update_handler: BattleHandler | null = null;
  _check_win_handler: BattleHandler | null = null;
  _handle_close_handler: BattleHandler | null = null;

  readonly _rand: GameRandom;
  /** Timers and events of this field only. */
  readonly _event_manager = new GameEventManager();
  readonly _event_mark: battle.SkillEventMarker = new SkillEventMarker();

  /** All units, including pets. */
  _units = new Map<number, battle.FightUnit>();
  /** Units by side, without pets and actors. */
  _corp_units: [Map<number, battle.FightUnit>, Map<number, battle.FightUnit>] = [new Map(), new Map()];
  /** Number of units by side that count for victory and defeat. */
  _unit_counts: [number, number] = [0, 0];
  /** Skills that all fighters of a side have, by side. */
  _corp_skills: [number[], number[]] = [[], []];
  readonly _controllers = new Map<number, battle.UnitController>();
  readonly _attacks = new Map<number, battle.UnitAttack>();
  _unit_id_gen = 0;
  _controller_id_gen = 0;
  _attack_id_gen = 0;
  _damage_begin = false;
  /** Factors by property, for gloops in fights between players. */
  _prop_coefficients: Readonly<Record<string, number | undefined>> = {};

  /** Record of the current fight for the server's check. */
  protected _fight_info = new CheckRecord();
  /** Shortest cooldown that side 1 had, by skill ID. */
  readonly _min_skill_cds = new Map<number, number>();
  private readonly _fight_statistics = new FightStatistics(this);

  constructor(
    seed: number,
    readonly _global_event_manager: GameEventManager,
  ) {
    this._rand = new GameRandom(seed);
    this._event_manager.initGameEventManager(
      this,
      (handler) => this.mirrorHandler(handler, "regEvent"),
      (handler) => this.mirrorHandler(handler, "unregEvent"),
    );
  }

  /**
   * Adds or removes the handler in the field's event marker as well, if it is for entering units or changed
   * pets.
   */
  private mirrorHandler({ _event }: EventHandler, change: "regEvent" | "unregEvent") {
    const { EEventType_EnterFight, EEventType_ParnterChange } = EEventType;
    if (_event._event_type === EEventType_EnterFight || _event._event_type === EEventType_ParnterChange) {
      this._event_mark[change](_event);
    }
    return true;
  }

  createFieldController(): battle.FieldController {
    this._fight_controller = new FieldController(this);
    return this._fight_controller;
  }

  getFightType(): number | undefined {
    return this._fight_controller?.getFieldStateData()?.Type;
  }

  getFightStatistics(): FightStatistics {
    return this._fight_statistics;
  }

  // Start of a fight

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

  private startUnit(unit: battle.FightUnit) {
    unit.startUnit(true);
    if (!unit.isBattleBlop()) return;
    // Keep what is left of the shield if the stage leaves the gloops as they are.
    if (unit._first_attack && this._fight_controller?.getFieldStateData()?.Refresh === -1) return;
    // Remove the old shield first. Otherwise shields would fill all skill slots, because the main line uses
    // the same units for many stages.
    removeSkillById(unit, SHIELD_SKILL_ID);
    unit.learnDmgHandlerSkill();
    // Even before the first fight, because the view ignores the states of units that haven't entered yet.
    unit.renewLastingStates();
  }

  // Clock

  getFiedTime(): number {
    return this._global_event_manager._time_now;
  }

  /** Returns the time since the fight began: in milliseconds if `unit` is 2, otherwise in whole seconds. */
  getFieldRunTime(unit = 1): number {
    if (this._start_time === 0) return 0;
    const milliseconds = this.getFiedTime() - this._start_time;
    return Math.floor(unit === 2 ? milliseconds : milliseconds / 1000);
  }

  /** Whole seconds since the fight began. */
  get fieldRunTimeSecs(): number {
    return this.getFieldRunTime();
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

  // End of a fight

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

  /** Returns the winner after a unit has fallen or left. */
  protected findWinnerAfterFall(unit: battle.FightUnit): number {
    return this.isDefeated(unit._corp_id) ? (unit._corp_id % 2) + 1 : UNDECIDED;
  }

  protected isDefeated(corp: number) {
    return isFightCorp(corp) && this._unit_counts[corp - 1] <= 0;
  }

  /** Returns the winner by time: the opposite side, once the time limit has passed. */
  protected findWinnerByTime(): number {
    const limit = this._fight_time_duration;
    const isOver = this._start_time > 0 && limit > 0 && this.getFiedTime() - this._start_time >= limit;
    return isOver ? CorpType.Opposite : UNDECIDED;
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

  /** Gives the player's fallen gloops 1 health after the fight. */
  protected reviveFallenGloops() {
    const ownUnits = new Set(this._corp_units[CorpType.Self - 1].values());
    if (this._fight_controller?._unit) ownUnits.add(this._fight_controller._unit);
    for (const unit of ownUnits)
      if (unit.isPlayer() && !unit.isAssistor() && unit._props.Hp <= 0) unit.setHP(1);
  }

  raiseFieldEvent(_result: number, event: EFightEvent): number {
    if (event !== EFightEvent.EFightEvent_FightWin || !this._fight_controller) return 0;
    this.recordFightFieldStage();
    return 1;
  }

  closeField(_reason = 0) {
    const lead = this._fight_controller?._unit ?? null;
    const stage = this._fight_controller?._cur_fight_controller_id ?? 0;
    notifyView("EnterNextFight", CorpType.Opposite, lead, stage, stage, EndReason.Break);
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

  // Units

  createUnitController(): battle.UnitController {
    const controller = new UnitController(this);
    controller.initUnitController();
    controller._controller_id = ++this._controller_id_gen;
    this._controllers.set(controller._controller_id, controller);
    return controller;
  }

  createFightUnit(
    controller: battle.UnitController,
    unitSid: number,
    corp: number,
    player: battle.GamePlayer | null,
    role = EUnitResponsibility.EUnit_Normal,
  ): battle.FightUnit | undefined {
    if (this.isClosing()) return undefined;
    const UnitClass = getUnitClass(this._fight_id, unitSid, !!player);
    const unit: battle.FightUnit = new UnitClass(this);
    unit.initFightUnit(controller, unitSid, ++this._unit_id_gen, corp, player, role);
    this._units.set(unit._unit_id, unit);
    if (!isFightCorp(corp)) return undefined;
    setIdProps(unit, corp, unitSid, -1);
    this.addToSide(unit);
    return unit;
  }

  createFightUnitPartner(
    setup: PartnerSetup,
    owner: battle.FightUnit,
    unitSid: number,
    corp: number,
    index: number,
  ): battle.FightUnit | undefined {
    if (this.isClosing()) return undefined;
    const partner: battle.FightUnit = new FightUnit(this);
    partner.initPartnerUnit(setup, corp, owner, ++this._unit_id_gen);
    this._units.set(partner._unit_id, partner);
    setIdProps(partner, corp, unitSid, owner._unit_id);
    partner._owner_unit_id = owner._unit_id;
    partner._partner_idx = index;
    return partner;
  }

  addFightUnit(unit: battle.FightUnit): battle.FightUnit | undefined {
    if (this.isClosing()) return undefined;
    this._units.set(unit._unit_id, unit);
    this._units = sortById(this._units);
    if (!isFightCorp(unit._corp_id)) return unit;
    this.addToSide(unit);
    const side = unit._corp_id - 1;
    this._corp_units[side] = sortById(this._corp_units[side]);
    return unit;
  }

  /** Whether the field is closed, or will be at the next tick. */
  private isClosing() {
    return this._field_state >= EFieldState.EFieldState_Close;
  }

  private addToSide(unit: battle.FightUnit) {
    if (unit.isActor()) return;
    const side = unit._corp_id - 1;
    this._corp_units[side].set(unit._unit_id, unit);
    if (unit.isAssistor()) return;
    this._unit_counts[side]++;
    if (!unit.isPartner()) for (const skillId of this._corp_skills[side]) learnFieldSkill(unit, skillId);
  }

  removeFightUnit(unit: battle.FightUnit | null, reason = 0, closeStates = true) {
    if (!unit) return;
    unit._hp_recover_handler?.close();
    unit._hp_recover_handler = null;
    if (closeStates) unit.closeStates();
    if (unit.isPartner()) {
      this.removeParnterUnit(unit);
      return;
    }
    const controller = unit._unit_controller;
    if (controller) {
      // Check for the fight's end while the unit is still counted. Otherwise, removing the last unit would
      // end the fight.
      this.checkFightEnd(unit);
      if (isFightCorp(unit._corp_id) && isCounted(unit)) this._unit_counts[unit._corp_id - 1]--;
      this.destroyUnitController(controller, reason, closeStates);
      return;
    }
    unit._skill_handler.close();
    this._units.delete(unit._unit_id);
    if (isFightCorp(unit._corp_id)) this._corp_units[unit._corp_id - 1].delete(unit._unit_id);
  }

  removeParnterUnit(partner: battle.FightUnit) {
    const owner = partner.isPartner() ? this.getFightUnit(partner._owner_unit_id) : undefined;
    if (!owner) return;
    const partners = owner._unit_controller?._partner_list ?? [];
    const slot = partners.indexOf(partner);
    if (slot >= 0) partners[slot] = null;
    this._units.delete(partner._unit_id);
  }

  destroyUnitController(controller: battle.UnitController, reason = 0, closeStates = true) {
    const unit = controller._unit;
    if (unit?.isPlayer() && !unit.isPartner()) {
      unit._event_marker_bak = closeStates ? null : (controller._event_marker?._mark_events ?? null);
      for (const partner of controller._partner_list) this.removeFightUnit(partner, 0, closeStates);
    }
    this._controllers.delete(controller._controller_id);
    if (unit) {
      unit._unit_controller = null;
      this.removeFightUnit(unit, reason, closeStates);
      controller._unit = null;
    }
    controller._event_marker = null;
    controller.destroy();
  }

  getFightUnit(unitId: number): battle.FightUnit | undefined {
    return this._units.get(unitId);
  }

  isAssistUnit(corp: number, unitSid: number): boolean {
    for (const unit of this._corp_units[corp - 1]?.values() ?? []) {
      if (unit._unit_sid === unitSid && unit.isAssistor()) return true;
    }
    return false;
  }

  // Skills that all fighters of a side share

  addFieldSkill(corp: number, skillId: number) {
    const skills = this._corp_skills[corp - 1];
    if (!skills || skills.includes(skillId)) return;
    skills.push(skillId);
    for (const unit of this.getSkilledUnits(corp)) learnFieldSkill(unit, skillId);
  }

  removeFieldSkill(corp: number, skillId: number) {
    const skills = this._corp_skills[corp - 1];
    if (!skills) return;
    const index = skills.indexOf(skillId);
    if (index >= 0) skills.splice(index, 1);
    for (const unit of this.getSkilledUnits(corp)) removeSkillById(unit, skillId);
  }

  /** Clears the skills that new units of each side learn. Existing units keep theirs. */
  clearFieldSkill() {
    this._corp_skills = [[], []];
  }

  private getSkilledUnits(corp: number) {
    return [...this._corp_units[corp - 1].values()].filter((unit) => !unit.isPartner() && !unit.isAssistor());
  }

  // Targets

  isEnemy(unit: battle.FightUnit, other: battle.FightUnit): boolean {
    return unit._corp_id !== other._corp_id;
  }

  isFriend(unit: battle.FightUnit, other: battle.FightUnit): boolean {
    return !this.isEnemy(unit, other);
  }

  checkMapDistance(unit: battle.FightUnit, other: battle.FightUnit, range: number): boolean {
    return Math.abs(unit._cur_pos - other._cur_pos) <= range;
  }

  /** Adds the units that `unit` sees to the lists, and sorts them by distance. */
  selectTargets(unit: battle.FightUnit, enemies: battle.FightUnit[], friends: battle.FightUnit[]) {
    const row = unit.getUnitData();
    if (!row) return;
    const position = unit._cur_pos;
    for (const other of this._units.values()) {
      if (other === unit || other._corp_id <= 0 || !other._started) continue;
      if (Math.abs(other._cur_pos - position) > row.AiRaduis || !isTarget(other)) continue;
      (this.isEnemy(unit, other) ? enemies : friends).push(other);
    }
    sortByDistance(enemies, position);
    sortByDistance(friends, position);
  }

  /** Finds units of one side around a position, including dead ones. A limit below 0 means no limit. */
  fetchLineRangeTargets(
    aggression: number,
    position: number,
    range: number,
    limit: number,
    attacker: battle.FightUnit,
    found: Map<number, battle.FightUnit>,
  ) {
    const ownSide = attacker._corp_id - 1;
    const side = this._corp_units[aggression > 0 ? 1 - ownSide : ownSide];
    if (!side) return;
    let targetsLeft = limit;
    for (const [id, unit] of side) {
      if (targetsLeft === 0) return;
      if (!isTarget(unit) || Math.abs(unit._cur_pos - position) > range) continue;
      found.set(id, unit);
      targetsLeft--;
    }
  }

  /** Returns the preferred unit if it is alive, otherwise the nearest living one in sight. */
  fectchTarget(
    unit: battle.ActingUnit,
    preferredId: number,
    aggression: number,
  ): battle.FightUnit | undefined {
    if (!unit) return undefined;
    const preferred = this.getFightUnit(preferredId);
    if (preferred?.isAlive()) return preferred;
    const controller = unit._unit_controller;
    const seen = aggression > 0 ? controller?._ai_enemies : controller?._ai_friends;
    return seen?.find((other) => other !== unit && other._unit_dead_state === EDeathState.EUnit_Alive);
  }

  // Attacks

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

  getUnitAttack(attackId: number): battle.UnitAttack | undefined {
    return this._attacks.get(attackId);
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

  // The player's changes to pets, wings and mounts during a fight

  handleAddParnterUnit(playerUid: number, slot: number, partnerId: number) {
    const owner = this.findOwner(playerUid, slot);
    if (owner) changePet(owner, slot, partnerId);
  }

  handleRemoveParnterUnit(playerUid: number, slot: number, _partnerId: number) {
    const partner = this.findOwner(playerUid, slot)?.removeParnterUnit(slot - 1);
    if (partner) notifyView("RemoveUnit", partner);
  }

  private findOwner(playerUid: number, slot: number) {
    if (!(slot >= 1 && slot <= PARTNER_SLOT_COUNT)) return undefined;
    for (const unit of this._units.values()) if (unit._player?.PlayerUid === playerUid) return unit;
    return undefined;
  }

  handleChangeWing(_playerUid: number, gloopId: number, oldGroup: number, newGroup: number) {
    const unit = this.getOwnGloops().find((gloop) => gloop._unit_sid === gloopId);
    if (unit) changeWing(unit, oldGroup, newGroup);
  }

  handleSeniorChangeWing(_playerUid: number, wingGroup: number, oldId: number, newId: number) {
    const unit = this.getOwnGloops().find(
      (gloop) => gloop._player?.WingsManager.WingToGloop.get(wingGroup) === gloop._unit_sid,
    );
    if (unit) changeSeniorWing(unit, wingGroup, oldId, newId);
  }

  handleChangeMount(_playerUid: number, oldId: number, newId: number) {
    for (const unit of this.getOwnGloops()) changeMount(unit, oldId, newId);
  }

  private getOwnGloops() {
    const ownUnits = this._corp_units[CorpType.Self - 1];
    return [...ownUnits.values()].filter((unit) => unit.isPlayer() && !unit.isAssistor());
  }

  // Reports to the presentation and for the server's check

  recordFightBegin() {
    this._fight_info = new CheckRecord();
    this._fight_info.addBegin(this);
    const stageId = this._fight_controller?._cur_fight_controller_id ?? 0;
    notifyView("fightBegin", this._fight_id, stageId, this._fight_time_duration);
  }

  recordAttackDamage(attackId: number, attackerId: number, contextId: number, damage: battle.DamageInfo) {
    const skillId = this.getSkillId(attackId);
    this.reportHit(attackId, attackerId, contextId, damage, skillId, damage._stage_id);
  }

  recordAttackDamages(attackId: number, attackerId: number, contextId: number, damages: battle.DamageInfo[]) {
    const skillId = this.getSkillId(attackId);
    if (skillId === 0) return;
    for (const [i, damage] of damages.entries())
      this.reportHit(attackId, attackerId, contextId, damage, skillId, i + 1);
  }

  private getSkillId(attackId: number) {
    return (attackId > 0 && this._attacks.get(attackId)?._u_skill?._skill_sid) || 0;
  }

  /** Shows a hit, and records it for the server's check if it belongs to an attack. */
  protected reportHit(
    attackId: number,
    attackerId: number,
    contextId: number,
    damage: battle.DamageInfo,
    skillId: number,
    stage: number,
  ) {
    const attacker = this._units.get(attackerId);
    if (attackId > 0 && !this._fight_info.isFull) {
      const info = this.getAttackDamageInfo(attackId, attackerId, contextId, damage, skillId, attacker);
      this._fight_info.addHit(info);
    }
    const { _target_id: targetId, _damage_back: back } = damage;
    const skin = FightUtility.getAssignedSkillSkinIdx(skillId, attacker);
    const show = (from: number, to: number, amount: number, kind: ESkillResult) =>
      notifyView("AttackDamage", attackId, skillId, from, contextId, to, stage, amount, kind, skin);
    show(attackerId, targetId, damage._rdamage_sum, damage._damage_result);
    if (back > 0) show(targetId, attackerId, back, ESkillResult.ESkillResult_BACK);
  }

  /** Returns one hit in the server's format. */
  getAttackDamageInfo(
    attackId: number,
    attackerId: number,
    contextId: number,
    damage: battle.DamageInfo,
    skillId: number,
    attacker: battle.ActingUnit,
  ) {
    const info = new GameEntity.AttackDamageInfo();
    info.AttackId = attackId;
    info.StartTime = Math.floor(this.getFiedTime());
    info.AttackerId = attackerId;
    info.SkillSid = skillId;
    info.ContextId = contextId;
    info.TargetId = damage._target_id;
    info.DamageSum = damage._damage_sum;
    info.DamageResult = damage._damage_result;
    if (attacker?.isPlayer() || attacker?.isPartner()) {
      info.StageId = damage._stage_id;
      info.AttackState = this._attacks.get(attackId)?._attack_state ?? 0;
      info.PantertId = attacker.isPartner() ? attacker._partner_id : -1;
    }
    const isBleed = damage._damage_result === ESkillResult.ESkillResult_BLEED;
    info.CorpId = attacker?._corp_id ?? (isBleed ? damage._src_corp_id : CorpType.Self);
    info.DamageBack = damage._damage_back;
    return info;
  }

  recordAttackFailed(
    unit: battle.FightUnit,
    _attackId: number,
    context: battle.SkillActionContext | null,
    code: number,
  ) {
    notifyView("AttackFailed", unit._unit_id, context?._context_id ?? 0, code);
  }

  recordAttackState(unitId: number, added: number, state: battle.SkillState, leftTime = 0, overlap = 1) {
    const { _skill_state_id: id, _state_sid: sid, _src_skill_sid: skillId } = state;
    if (added) {
      notifyView("AddState", unitId, id, sid, leftTime, state._source_id, skillId, overlap);
      return;
    }
    this.shortenCooldown(unitId, state);
    notifyView("DelState", unitId, id, sid, skillId);
  }

  /** Makes a cooldown end earlier if it begins with the end of a state, and the state ends early. */
  protected shortenCooldown(unitId: number, state: battle.SkillState) {
    const unit = this._units.get(unitId);
    const skillId = state._src_skill_sid;
    const ready = unit?._skill_cooldowns.get(skillId) ?? 0;
    const now = this.getFiedTime();
    if (!unit || ready <= 0 || state._state_end_time <= now) return;
    const remainingMs = ready - state._state_end_time;
    if (remainingMs <= 0) return;
    unit._skill_cooldowns.set(skillId, now + remainingMs);
    this.recordSkillCoolDown(unit, skillId, remainingMs, 0);
    notifyView("SkillCooldown", unitId, skillId, remainingMs, 0, this);
  }

  recordMinSkillCD(skillId: number, cooldown: number) {
    const shortest = this._min_skill_cds.get(skillId);
    if (shortest === undefined || cooldown < shortest) this._min_skill_cds.set(skillId, cooldown);
  }

  recordFightFieldStage() {
    this._fight_info.addEnd(this);
    const lead = this._fight_controller?._unit;
    const type = this.getFightType();
    if (CommonBase.send2Server && lead && type !== undefined) this.sendCheck(lead, type);
    this._fight_info = new CheckRecord();
    this._min_skill_cds.clear();
  }

  protected sendCheck(lead: battle.FightUnit, type: number) {
    const player = lead._player as (battle.GamePlayer & FightResults) | null;
    const damage = getBossDamage(this, type);
    if (player && type === DungeonTypeLamp) {
      player.fightLevel = this._fight_level;
      player.hpReward = damage;
    }
    if (player && type === GuildBossType) player.totalDamage = damage;
    CommonBase.send2Server?.(lead._props.PlayerUid, ClientProtocols.FightDataCheck.protoId, [
      this.reportedResult,
      this._fight_controller?._cur_fight_controller_id,
      lead._kill_count,
      (type === MainFieldType && player?.robTheCoin?.()) || 0,
      damage,
      this._fight_info.pack(),
    ]);
  }

  get reportedResult(): number {
    return DAMAGE_FIGHTS.includes(this.getFightType() ?? 0) ? CorpType.Self : this._fight_result;
  }

  // The boss of the Lamp Trial

  /**
   * Returns the health of one of the boss's bars; undefined after the last bar. Levels begin at 1.
   */
  getLampHp(level: number): number | undefined {
    const row = ConfigLoad.ZonesAttPowerConfigData.getOne(level);
    const power = this._fight_controller?.getFieldStateData()?.HPPower ?? 1;
    return row && (ConfigLoad.NpcAttributeData.getDataById(LAMP_BOSS_ID)?.Hp ?? 0) * power * row.LampHPPower;
  }

  /** Returns the boss's total health, in all its bars. */
  getLampAllHp(): number {
    let sum = 0;
    for (let level = 1; ; level++) {
      const bar = this.getLampHp(level);
      if (bar === undefined) return sum;
      sum += bar;
    }
  }

  // Hooks for replays, most of which `ReportFightField` overrides. The callers notify the presentation.

  recordAttackBegin(_attack: battle.UnitAttack, _caster: battle.FightUnit, _travel: number) {}
  recordAddUnit(_unit: battle.FightUnit) {}
  recordUnitDead(_unit: battle.FightUnit) {}
  /** Called before the unit's health changes. */
  recordHPChange(_unit: battle.FightUnit, _hp: number) {}
  recordAddHpValue(_unit: battle.FightUnit, _amount: number, _source?: battle.FightUnit) {}
  recordSkillCoolDown(_unit: battle.FightUnit, _skillId: number, _rest: number, _cast: number) {}
  recordClearSkillCooldown(_unit: battle.FightUnit, _skillId: number) {}
  recordChangeCD(_unit: battle.FightUnit, _skillId: number, _change: number) {}
  recordFightUnitMove(_unit: battle.FightUnit, _direction: number, _end: number) {}
  recordUnitStopMove(_unit: battle.FightUnit, _stop: number) {}
  recordPropChange(_unit: battle.FightUnit, _name: string, _value: number) {}
  recordShowDmgHandler(_unit: battle.FightUnit, _isShown: boolean) {}
  recordDmgHandlerChange(_unit: battle.FightUnit, _sourceId: number, _type: number, _change: number) {}
  recordShowWords(_unit: battle.FightUnit, _content: string) {}
  recordBeatBack(_unit: battle.FightUnit, _stateId: number, _distance: number, _time: number) {}
  recordRoleRun(_unit: battle.FightUnit, _speed: number) {}
  recordUpgrade(_unit: battle.FightUnit, _name: string, _value: number) {}
  recordRecordHp(_unit: battle.FightUnit) {}
  /** Called when the unit has resisted the state. */
  recordStateFailed(_unit: battle.FightUnit, _stateId: number) {}
  setHeroDamage(_unitId: number, _amount: number) {}
  setHeroHeal(_unitId: number, _amount: number) {}
  setHeroKill(_unitId: number) {}
}

/** Makes the next tick close the field. */
export function handleEnd(field: FightField) {
  field._handle_close_handler?.close();
  field._handle_close_handler = null;
  if (field._field_state < EFieldState.EFieldState_Close) field._field_state = EFieldState.EFieldState_Close;
}

function setIdProps(unit: battle.FightUnit, corp: number, unitSid: number, ownerId: number) {
  const props = unit._props;
  props.CorpId = corp;
  props.UnitSid = unitSid;
  props.UnitId = unit._unit_id;
  props.OwnerId = ownerId;
}

const sortById = <Value>(table: Map<number, Value>) => new Map([...table].sort(([a], [b]) => a - b));

/** Whether the unit counts for victory and defeat. A side with only helpers left has lost. */
const isCounted = (unit: battle.FightUnit) => !unit.isAssistor() && !unit.isActor();

const isTarget = (unit: battle.FightUnit) => !unit.isPartner() && isCounted(unit);

/**
 * Sorts units by distance. Uses insertion sort, because all units sort their lists at each tick, and these
 * are short and almost sorted.
 */
function sortByDistance(units: battle.FightUnit[], position: number) {
  for (let next = 1; next < units.length; next++) {
    const unit = units[next];
    const distance = Math.abs(unit._cur_pos - position);
    let index = next;
    for (; index > 0 && Math.abs(units[index - 1]._cur_pos - position) > distance; index--)
      units[index] = units[index - 1];
    units[index] = unit;
  }
}

function learnFieldSkill(unit: battle.FightUnit, skillId: number) {
  if (!unit.findSkill(skillId)) unit.learnSkill(-1, createSkill(skillId, 1), 0);
}
