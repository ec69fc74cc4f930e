import type { FieldReport } from "#scripts/battle/field/field_report";
import type { GameRandom } from "#scripts/battle/field/game_random";
import type {
  BattleHandler,
  EventHandler,
  GameEvent,
  GameEventManager,
} from "#scripts/battle/skill_script/game_event_manager";
import type { FieldStateConfig, SkillDataConfig, StateDataConfig, UnitDataConfig } from "./battle_rows";
import type { ECtrlState, EDeathState, EFieldState, EUnitResponsibility, FightPropName } from "./fight_enum";
import type {
  EContextType,
  EControlFlag,
  EDamageHandler,
  EDamageType,
  EEventType,
  EFightEvent,
  ESkillResult,
  EStateImmuneType,
  EUnitContext,
  SkillEffectName,
  UnitAttackState,
} from "./skill_enum";

/*
 * What the parts of a battle offer each other. Field, units, controllers, attacks, states and contexts all
 * need one another: they know each other by these types, and only who makes an object imports its class.
 * A class says so: `import type * as battle from "./battle_types"`, `class FightUnit implements battle.FightUnit`.
 */

/** The numbers given to a script by the attack or the event that runs it. */
export type RunParams = readonly number[] | null;

/** Whom a script runs for. */
export type ActingUnit = FightUnit | null | undefined;

// Records of the player's data, as far as a fight reads them.

export interface RecordMap<Value> {
  get(key: number | string): Value | undefined;
  add(key: number | string, value: Value): void;
  remove(key: number | string): void;
  clear(): void;
  /** In ascending order, as texts. */
  keys(): string[];
  values(): Value[];
}

/** How skills change one value: × (1 + Per) + Abs. */
export interface SkillValue {
  SkillGroupId: number;
  ValueName: number;
  Per: number;
  Abs: number;
}

/** Every number that a unit fights with. */
export interface FightProps extends Record<FightPropName, number> {
  PlayerUid: number;
  UnitSid: number;
  UnitId: number;
  OwnerId: number;
  CorpId: number;
  Hp: number;
  AttackSpeed: number;
  MoveSpeed: number;
  SkillCD: number;
  PartnerAtkSpeed: number;
  ControlFlag: number;
  ImmuneFlag: number;
  SkillValueManager: RecordMap<SkillValue>;
  CountIndex: RecordMap<number>;
  CountIndex2: RecordMap<number>;
  NumberStorage: RecordMap<number>;
  DmgHandle: RecordMap<number>;
  DmgHandleMax: RecordMap<number>;
}

/** The player's record. */
export interface GamePlayer {
  PlayerUid: number;
}

// Skills, states and shields of a unit

export interface UnitSkill {
  _skill_sid: number;
  /** 0 or less: the slot is free. */
  _skill_level: number;
  _skill_group_id: number;
  _skill_index: number;
  /** A passive skill whose actions have run. */
  _skill_init: boolean;
  _params: number[];
  isEmpty(): boolean;
  getSkillData(): SkillDataConfig | undefined;
  initSkillVariables(unit: FightUnit, context: SkillActionContext): void;
}

export interface SkillState {
  _owner: FightUnit;
  _skill_state_id: number;
  _state_sid: number;
  /** The unit that brought it, 0 for none. */
  _source_id: number;
  /** Field time, -1 for a state without end. While its effects start, the duration stands here. */
  _state_end_time: number;
  _params: RunParams;
  _expire_handler: BattleHandler | null;
  _effect_do_flag: boolean;
  /** The state context whose script added it. */
  _undo_key: SkillActionContext | null;
  _src_skill_sid: number;
  _skill_context: SkillActionContext;
  initSkillState(context: SkillActionContext, sourceSkillId: number): void;
  doEffects(): void;
  undoEffect(): void;
  getStateData(): StateDataConfig | undefined;
  getSkillActionContext(): SkillActionContext;
}

/** What became of damage that a shield was offered, and how much of it is left. */
export type ShieldResult = readonly [status: -1 | 0 | 1, damage: number];

export interface DamageHandler {
  DamageHandlerType: EDamageHandler;
  _unit: FightUnit;
  _context_type: EContextType;
  _context_id: number;
  _dmg_type: EDamageType;
  _next: DamageHandler | null;
  HandleDamage(context: SkillActionContext, type: EDamageType, damage: number): ShieldResult;
  HandleClose(): void;
  Destroy(): void;
}

// Contexts

/** The record of one hit. */
export interface DamageInfo {
  _stage_id: number;
  _damage_result: ESkillResult;
  _src_gloop_id: number;
  _src_corp_id: number;
  _target_id: number;
  /** What got past the shields. */
  _damage_sum: number;
  /** What the target lost. */
  _rdamage_sum: number;
  _damage_back: number;
  _absorb_hp: number;
  clone(other: DamageInfo): void;
  clear(): void;
  clearDamage(): void;
}

/** What a script runs in: who acts, at whom it aims, and why. */
export interface SkillActionContext {
  _field: FightField | null;
  _src_unit_id: number;
  _dest_unit_id: number;
  _dest_pos: number;
  _context_type: EContextType;
  /** A skill's id, or the id of the state on its unit. */
  _context_id: number;
  _attack_id: number;
  _trigger_state: number;
  _target_count: number;
  _src_attack_val: number;
  _skill_damage: number;
  _damage_context: DamageInfo;
  _damage_sum: number;
  _damage_addon_per: number;
  _damage_addon_diff: number;
  reset(
    field: FightField,
    sourceId: number,
    type: EContextType,
    contextId: number,
    targetId?: number,
    position?: number,
  ): void;
  close(): void;
  /** Shares the other's variables until one of the two is reset or closed. */
  clone(other: SkillActionContext): void;
  /** The other side, seen from a unit; 0 for none. */
  getContextID(unitId: number): number;
  getContextUnit(unit: ActingUnit, who: EUnitContext): ActingUnit;
  /** -1: all partners. */
  getContextPartners(unit: FightUnit, label: number): FightUnit[];
  getTriggerContext(): SkillActionContext | undefined;
  getSrcSkillSID(field: FightField): number;
  getVariable(id: number): number;
  setVariable(id: number, value: number): void;
  getLevelVariable(number: number): number;
  setLevelVariable(number: number, value: number): void;
  getActionVariable(name: string): unknown;
  setActionVariable(name: string, value: unknown): void;
  clearActionVariable(name: string): void;
}

/** A skill that waits for an event of the field. */
export interface SkillHandlerEntry {
  _unit_id: number;
  _trigger_state: number;
  _skill_sid: number;
  _skill_level: number;
  _handler: EventHandler;
  _params: number[];
  _next: SkillHandlerEntry | null;
}

export interface SkillHandlerContainer {
  initSkillHandlerContainer(field: FightField): void;
  regSkillHandler(
    event: GameEvent,
    skillId: number,
    level: number,
    unitId: number,
  ): SkillHandlerEntry | undefined;
  unregSkillHandler(event: GameEvent, skillId: number, unitId: number, triggerState?: number): void;
  /** The unit has left: nothing that happens concerns it any more. */
  close(): void;
}

// Units, one topic after the other

interface UnitData {
  _unit_id: number;
  /** Its id in the unit table. */
  _unit_sid: number;
  _corp_id: number;
  _respossibility: EUnitResponsibility;
  /** -1 unless it is a partner. */
  _owner_unit_id: number;
  _partner_id: number;
  _partner_idx: number;
  /** What its attack is of its owner's, by its level. */
  _partner_share: number;
  _player: GamePlayer | null;
  _fight_field: FightField;
  _unit_controller: UnitController | null;
  _props: FightProps;
  /** By prop: what scripts multiply it by at the moment. */
  readonly _prop_factors: Map<string, number>;
  _next_attack_time: number;
  _attack_context_id: number;
  _damage_begin: boolean;
  _first_attack: number;
  _kill_count: number;
  _started: boolean;
  _unit_start_time: number;
  /** Marks that wait for the unit's next controller. */
  _event_marker_bak: MarkEvents | null;
  _wingGroupId: number;
  _mountId: number;
  _wingSeniorId: number;
  _fashionId: number;
  /** Whole seconds since its first start. */
  readonly fieldRunTimeSecs: number;
  initFightUnit(
    controller: UnitController,
    unitSid: number,
    unitId: number,
    corp: number,
    player: GamePlayer | null,
    role?: EUnitResponsibility,
  ): void;
  calcFightPropValueByLocal(name: string, player: GamePlayer, gloopId: number): number;
  initFightProp(numbers: Readonly<Record<string, number>>): void;
  changeFightProp(name: string, value: number): void;
  /** Group -1: all skills. The old amounts are taken off before the new ones are added. */
  setSkillEffect(
    group: number,
    effect: SkillEffectName,
    per: number,
    abs: number,
    oldPer?: number,
    oldAbs?: number,
  ): void;
  getModifiedMissProp(skill: SkillDataConfig): number;
  isPartner(): boolean;
  isPlayer(): boolean;
  isAssistor(): boolean;
  isActor(): boolean;
  isBattleBlop(): boolean;
  isBoss(): boolean;
  isSmall(): boolean;
  isFightUnit(): boolean;
  isCampUnit(): boolean;
  isAttacking(): boolean;
  getUnitData(): UnitDataConfig | undefined;
  getPlayerBattleBlopId(player: GamePlayer): number;
  copyCountIndex(other: FightUnit): void;
  raiseEnterFight(): void;
  getDamagedHp(): number;
  runMove(position: number): void;
  getNextPos(): number;
  ChangeHpProp(): void;
}

interface UnitHp {
  _unit_dead_state: EDeathState;
  _killer_id: number;
  _overflow_dmg: number;
  _hp_recover_handler: BattleHandler | null;
  _hp_record_handler: BattleHandler | null;
  _hp_record_data: { time: number; hp: number }[] | null;
  /** The oldest shield. */
  _damage_handler: DamageHandler | null;
  isAlive(): boolean;
  isWaitDead(): boolean;
  isDying(): boolean;
  isDead(): boolean;
  setHP(value: number): void;
  addHP(amount: number, sourceId: number): void;
  handleRecover(amount: number, context: SkillActionContext): number;
  handleDamage(sourceId: number, amount: number, context: SkillActionContext, type?: EDamageType): number;
  handleHPChange(sourceId: number, amount: number, context: SkillActionContext): void;
  kill(target: FightUnit, context: SkillActionContext): void;
  bleed(context: SkillActionContext, amount: number): void;
  autotomy(amount: number, minimum: number, context: SkillActionContext): void;
  startUnit(announce: boolean): void;
  refreshState(mode?: number): void;
  closeHpRecord(): void;
  createDmgHandler(
    kind: EDamageHandler,
    contextType: EContextType,
    contextId: number,
    type: EDamageType,
    maximum: number,
    rate: number,
  ): void;
  destroyDmgHandler(contextId: number): void;
  /** Returns what the shields let through. */
  doDamageHandler(context: SkillActionContext, type: EDamageType, damage: number): number;
}

interface UnitStates {
  _unit_states: SkillState[];
  _show_immune_words: boolean;
  checkControlFlag(flag: EControlFlag): boolean;
  checkImmuneFlag(immunity?: EStateImmuneType): boolean;
  refControlFlag(flag: EControlFlag): boolean;
  unrefControlFlag(flag: EControlFlag): void;
  refImmuneFlag(immunity: EStateImmuneType): boolean;
  unrefImmuneFlag(immunity: EStateImmuneType): void;
  /** Seconds: 0 for the duration of the table, below 0 for ever. */
  addSkillState(
    stateId: number,
    context: SkillActionContext | null,
    unused: number,
    seconds: number,
    params?: RunParams,
    noRecord?: number,
  ): SkillState | undefined;
  removeSkillState(id: number, context: SkillActionContext | null, noRecord?: number): void;
  removeSkillStateByGroup(group: number, context: SkillActionContext | null, noRecord?: number): void;
  removeSkillStateByKey(key: SkillActionContext, context: SkillActionContext | null, noRecord?: number): void;
  removeSkillStateBySid(
    stateId: number,
    most: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ): void;
  removeSkillStateByType(
    types: number,
    most: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ): void;
  removeSkillStateByDispelType(
    dispelType: number,
    most: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ): void;
  getSkillState(id: number): SkillState | undefined;
  getSkillStateBySid(stateId: number): SkillState | undefined;
  getSkillStateByType(types: number): SkillState | undefined;
  closeStates(): void;
}

interface UnitSkills {
  _unit_skill: (UnitSkill | null)[];
  _attack_skills: UnitSkill[];
  _self_skills: UnitSkill[];
  _defence_skills: UnitSkill[];
  _state_skills: UnitSkill[];
  /** Skill id to the field time at which it is ready again. */
  _skill_cooldowns: Map<number, number>;
  _self_skill_id: number;
  _skill_handler: SkillHandlerContainer;
  /** Slot -1: the first free one. */
  learnSkill(slot: number, skill: UnitSkill, beginCooldown: number, keepOut?: boolean): number;
  removeSkill(slot: number): void;
  initPassiveSkill(): number;
  renewLastingStates(): void;
  learnSelfSkill(): boolean;
  learnWingSkill(gloopId?: number): boolean;
  learnSeniorWingSkill(gloopId?: number): boolean;
  learnMountSkill(): boolean;
  learnMountSkillBySeniorId(seniorMountId: number): boolean;
  learnInitSkill(): boolean;
  learnDmgHandlerSkill(): boolean;
  getSelfSkillId(gloopId?: number): number;
  getSelfSkill(gloopId?: number): number[];
  getBlopSelfSkill(gloopId: number): number[];
  findSkill(skillId: number): UnitSkill | undefined;
  getUnitSkill(skillId: number): UnitSkill | undefined;
  findSkillByGroupId(group: number): UnitSkill | undefined;
  isNormalAttack(skillId: number): boolean;
  isPartnerAttack(skillId: number): boolean;
  isSelfSkill(skillId: number): boolean;
  isInitSkill(skillId: number): boolean;
  isInSkillBagE(group: number): boolean;
  canSkillAttack(skill: SkillDataConfig): boolean;
  canDefaultAttack(): boolean;
  skillAttack(skill: UnitSkill, context: SkillActionContext, parentAttackId?: number): number;
  isSkillCooldown(skillId: number): boolean;
  setSkillCooldown(skillId: number, extra: number): number;
  changeSkillCooldown(skillId: number, seconds: number): void;
  clearSkillCooldown(skillId: number): void;
  setBeginCoolDown(skill: SkillDataConfig, milliseconds: number): void;
}

/** What a new partner is made from. */
export interface PartnerSetup {
  data: { ID: number; UnitID: number };
  idx: number;
  props: Readonly<Record<string, number>>;
  moveSpeed: number;
}

interface UnitPartners {
  /** Skills that every partner learns. */
  _parnter_skill_list: number[];
  addPartnerUnit(): void;
  addOnePartnerUnit(index: number, partnerId: number): FightUnit | undefined;
  removeParnterUnit(index: number): FightUnit | undefined;
  raisePartners(): void;
  initPartnerUnit(setup: PartnerSetup, corp: number, owner: FightUnit, unitId: number): void;
  addPartnerSkill(skillId: number, level: number): void;
  removePartnerSkill(skillId: number): void;
  setBornPos(corp: number, position: number): number;
  getParnterPos(index: number): number;
}

interface UnitWalk {
  _cur_pos: number;
  /** 1 for side 1, -1 for side 2. */
  _move_dir: number;
  _end_pos: number;
  /** 100 while it walks. */
  _is_move: number;
  _last_move_time: number;
  _pos_to_end: boolean;
  beginMove(direction: number, toEnd: number): number;
  updateMove(now: number): number;
  tryMove(position: number): number;
  getAttackDistance(): number;
  getMinDistance(): number;
  getModifiedFireRange(skill: SkillDataConfig): number;
  handleBeatBack(contextId: number, distance: number, time: number, mode?: number): void;
}

/** A fighter: a gloop, a partner, a monster or a building. */
export interface FightUnit extends UnitData, UnitHp, UnitStates, UnitSkills, UnitPartners, UnitWalk {}

// Controllers

/** A skill that runs at once when something happens to its unit. */
export interface SkillEventMark {
  _event: GameEvent;
  _skill_sid: number;
  _state_id: number;
  _params: readonly number[];
}

export type MarkEvents = Partial<Record<EEventType, SkillEventMark[]>>;

export interface SkillEventMarker {
  _mark_events: MarkEvents;
  initEventMarker(manager: GameEventManager): void;
  regEvent(event: GameEvent): void;
  regSkillEvent(event: GameEvent, skillId: number, stateId: number, params: readonly number[]): void;
  unregEvent(event: GameEvent, skillId?: number): void;
  /** Goes on to the field's event manager; returns the place for the event's numbers. */
  raiseEvent(event: GameEvent): DataView | null;
  cloneEvents(marks: MarkEvents): void;
}

/** Decides for a unit. Partners share their owner's. */
export interface UnitController {
  _controller_id: number;
  _unit: FightUnit | null;
  /** By slot, from 0 to 4. */
  _partner_list: (FightUnit | null)[];
  _event_marker: SkillEventMarker | null;
  /** Nearest first. */
  _ai_enemies: FightUnit[];
  _ai_friends: FightUnit[];
  _controller_state: ECtrlState;
  initUnitController(): void;
  move(now: number): void;
  stopMove(stop: number, second?: number, flag?: boolean): void;
  refreshState(): void;
  updateFightProp(first: boolean): void;
  manualUseSkill(skill: UnitSkill): void;
  destroy(): void;
}

/** Puts one stage after the other on a field. */
export interface FieldController {
  _fight_field: FightField;
  _cur_fight_controller_id: number;
  /** The lead unit of side 1. */
  _unit: FightUnit | null;
  _isLoop: number;
  initFieldController(stageId: number, lead: FightUnit, field?: FightField, lost?: boolean): void;
  getFieldStateData(): FieldStateConfig | undefined;
  handleNotifyEndField(result: number, stageId: number, nextStageId: number): void;
  resetFieldState(stageId: number, nextStageId: number): void;
}

// Attacks

export interface UnitAttack {
  _fight_field: FightField;
  _attack_id: number;
  _parent_id: number;
  _u_skill: UnitSkill | null;
  _src_unit_id: number;
  _dest_unit_id: number;
  _target_pos: number;
  _attack_count: number;
  _attack_interval: number;
  _area_param: number;
  _end_time: number;
  _dmg_targets: number[];
  _attack_state: UnitAttackState;
  _skill_context: SkillActionContext;
  _trigger_context: SkillActionContext;
  _action_params: RunParams;
  _timer_handler: BattleHandler | null;
  initUnitAttack(field: FightField, context: SkillActionContext | null): void;
  prepareAttack(skill: UnitSkill, params: RunParams): number;
  skipToAttack(
    skill: UnitSkill,
    sourceId: number,
    targetId: number,
    params: RunParams,
    position?: number,
  ): number;
  doAttack(caster: FightUnit, hits: DamageInfo[]): boolean;
  closeUnitAttack(): void;
}

// The field, one topic after the other

/** Side 1 and side 2. */
type BothCorps<Value> = [Value, Value];

interface FieldClock {
  /** The kind of fight, or the dungeon's id. */
  _fight_id: number;
  _fight_level: number;
  _field_state: EFieldState;
  /** Below -1 while there is none. */
  _fight_result: number;
  _rand: GameRandom;
  /** Time and events of this field alone. */
  _event_manager: GameEventManager;
  _global_event_manager: GameEventManager;
  _event_mark: SkillEventMarker;
  _controllers: Map<number, UnitController>;
  _attacks: Map<number, UnitAttack>;
  _fight_controller: FieldController | null;
  _begin_time: number;
  _start_time: number;
  _fight_time_duration: number;
  _ent_next_state_time: number;
  _handle_close_handler: BattleHandler | null;
  _damage_begin: boolean;
  /** Factors for the props of gloops in fights between players. */
  _prop_coefficients: Readonly<Record<string, number | undefined>>;
  /** Whole seconds since the fight began. */
  readonly fieldRunTimeSecs: number;
  initFightFields(): void;
  startFightField(): void;
  nextFight(): void;
  checkFightEnd(unit?: FightUnit): number;
  closeField(reason?: number): void;
  destroy(): void;
  getFiedTime(): number;
  /** Unit 2: milliseconds; otherwise seconds. */
  getFieldRunTime(unit?: number): number;
  getFightType(): number | undefined;
  getFightStatistics(): FightStatistics;
  createUnitAttack(context: SkillActionContext | null): UnitAttack;
  getUnitAttack(attackId: number): UnitAttack | undefined;
  closeUnitAttacks(clear?: boolean): void;
  destroyUnitAttack(attack: UnitAttack): void;
  createUnitController(): UnitController;
  createFieldController(): FieldController;
  raiseFieldEvent(result: number, event: EFightEvent, value?: number, extra?: number, data?: unknown): number;
}

interface FieldUnits {
  /** In ascending order of ids, like all of the field's tables: it fixes the order of the random draws. */
  _units: Map<number, FightUnit>;
  _corp_units: BothCorps<Map<number, FightUnit>>;
  _unit_counts: BothCorps<number>;
  _corp_skills: BothCorps<number[]>;
  getFightUnit(unitId: number): FightUnit | undefined;
  isEnemy(unit: FightUnit, other: FightUnit): boolean;
  isFriend(unit: FightUnit, other: FightUnit): boolean;
  checkMapDistance(unit: FightUnit, other: FightUnit, range: number): boolean;
  createFightUnit(
    controller: UnitController,
    unitSid: number,
    corp: number,
    player: GamePlayer | null,
    role?: EUnitResponsibility,
  ): FightUnit | undefined;
  createFightUnitPartner(
    setup: PartnerSetup,
    owner: FightUnit,
    unitSid: number,
    corp: number,
    index: number,
  ): FightUnit | undefined;
  addFightUnit(unit: FightUnit): FightUnit | undefined;
  removeFightUnit(unit: FightUnit | null, reason?: number, closeStates?: boolean): void;
  removeParnterUnit(partner: FightUnit): void;
  destroyUnitController(controller: UnitController, reason?: number, closeStates?: boolean): void;
  isAssistUnit(corp: number, unitSid: number): boolean;
  addFieldSkill(corp: number, skillId: number): void;
  removeFieldSkill(corp: number, skillId: number): void;
  clearFieldSkill(): void;
  selectTargets(unit: FightUnit, enemies: FightUnit[], friends: FightUnit[]): void;
  fetchLineRangeTargets(
    aggression: number,
    position: number,
    range: number,
    limit: number,
    attacker: FightUnit,
    found: Map<number, FightUnit>,
  ): void;
  fectchTarget(unit: ActingUnit, preferredId: number, aggression: number): FightUnit | undefined;
  handleAddParnterUnit(playerUid: number, slot: number, partnerId: number): void;
  handleRemoveParnterUnit(playerUid: number, slot: number, partnerId: number): void;
  handleChangeWing(playerUid: number, gloopId: number, oldGroup: number, newGroup: number): void;
  handleSeniorChangeWing(playerUid: number, wingGroup: number, oldId: number, newId: number): void;
  handleChangeMount(playerUid: number, oldId: number, newId: number): void;
}

/** The record by which a fight is checked. */
interface FieldRecord {
  /** Skill id to the shortest cooldown that side 1 got for it. */
  _min_skill_cds: Map<number, number>;
  recordFightBegin(): void;
  recordAttackDamage(attackId: number, attackerId: number, contextId: number, damage: DamageInfo): void;
  recordAttackDamages(attackId: number, attackerId: number, contextId: number, damages: DamageInfo[]): void;
  recordAttackState(
    unitId: number,
    added: number,
    state: SkillState,
    duration?: number,
    overlap?: number,
  ): void;
  recordMinSkillCD(skillId: number, cooldown: number): void;
  recordFightFieldStage(): void;
}

/** One battle, with all that is in it. */
export interface FightField extends FieldClock, FieldUnits, FieldRecord, FieldReport {}

export interface FightStatistics {
  recordDamage(attackerId: number, targetId: number, context: SkillActionContext, amount: number): void;
  recordRecoverHp(unitId: number, context: SkillActionContext, amount: number): void;
}
