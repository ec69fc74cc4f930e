import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type {
  DamageHandler,
  FightField,
  GamePlayer,
  RunParams,
  SkillActionContext,
  UnitController,
} from "#scripts/battle/definitions/battle_types";
import {
  PARTNER_OFFSETS,
  SHIELD_SKILL_ID,
  StateTypeToAntiProp,
  StateTypeToDurationProp,
  WALKING,
} from "#scripts/battle/definitions/fight_const";
import { EDeathState, EFieldState, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import {
  ECastType,
  type EContextType,
  EControlFlag,
  EDamageHandler,
  type EDamageType,
  EEventType,
  ESkillResult,
  type ESkillStateType,
  EStateImmuneType,
  EUnitType,
  SkillEffectName,
  UnitAttackState,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { FightStatisticsHelper } from "#scripts/battle/field/fight_statistics";
import { type BattleHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { SkillHandlerContainer } from "#scripts/battle/skill_script/skill_handler_container";
import { FightProps, SkillValue } from "#scripts/entity/fight_props";
import { getPlayerProp, getPropAreas } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import {
  addHandler,
  ImmuneDamageHandler,
  removeHandler,
  reportShield,
  ToHPDamageHandler,
} from "./damage_handler";
import { DamageInfo } from "./damage_info";
import { beginDying, scheduleRecovery } from "./fight_unit_hp";
import { createPartner, getAttackShare, type PartnerSetup, raisePartnerChange } from "./fight_unit_partners";
import {
  type AreaOverrides,
  applyAreas,
  copyPlayerProps,
  copyRegisteredProps,
  MIN_ATTACK,
  setPropsWithoutPlayer,
} from "./fight_unit_props";
import {
  canRunPassives,
  getCooldown,
  getSkillList,
  learnOnce,
  learnSkillById,
  removeSkillById,
  runPassive,
  undoActions,
} from "./fight_unit_skills";
import {
  canAddState,
  createState,
  FlagReferences,
  hasBit,
  isImmune,
  raiseStateAdded,
  removeStates,
  stackState,
  withBit,
} from "./fight_unit_states";
import { getFieldSize, getPushLimit, reportWalk } from "./fight_unit_walk";
import { getGloopSelfSkillId, getGloopSkill, getGloopWingSkills, getSeniorWingKey } from "./gloop_skills";
import { getModifiedFightProp, getSkillEffect } from "./modified_props";
import type { MarkEvents } from "./skill_event_marker";
import { type SkillState, startTimer } from "./skill_state";
import { getStateDurations } from "./state_times";
import { aiThinkHandler } from "./unit_controller";
import { UnitSkill } from "./unit_skill";

const { CorpType, MonsterType, PlayerNormalAttckId, ParternNormalAttckId } = AppConst;

/** Mode of `refreshState` in which the unit keeps its health, cooldowns and counters. */
const KEEP_STATE = -1;
const MAX_SKILLS = 64;
const MAX_STATES = 33;
const RANDOM_STEPS = 100_000;
/** Minimum share of a state's duration that remains when properties shorten it. */
const MIN_DURATION_SHARE = 0.3;
const MIN_SPEED = 0.1;
/** Initial value of `_min_distance`, longer than any field. */
const UNKNOWN_DISTANCE = 10_000;
const COIN_CAVE_REACH = 5;

/** Result of `tryMove`. */
enum Step {
  free = 0,
  blocked = 1,
  arrived = 2,
}

/**
 * A fighter: a gloop with its player's record, a pet, a monster or a building. Longer calculations are in files
 * by topic, such as `fight_unit_states.ts`.
 */
export class FightUnit {
  static getGloopSkill = getGloopSkill;
  static getGloopSelfSkillId = getGloopSelfSkillId;
  static getGloopWingSkills = getGloopWingSkills;

  _unit_id = -1;
  /** ID in the unit table. */
  _unit_sid = -1;
  /** Side of the fight, see `CorpType`. */
  _corp_id: number = CorpType.Self;
  _respossibility = EUnitResponsibility.EUnit_Normal;
  _player: GamePlayer | null = null;
  _unit_controller: UnitController | null = null;
  readonly _props = new FightProps();
  /**
   * Factors that scripts currently apply to properties, by the property's name. They are applied again when a
   * property is recalculated during a fight.
   */
  readonly propFactors = new Map<string, number>();
  _started = false;
  _unit_start_time = 0;
  /** Event marks to be copied to the unit's next controller. */
  _event_marker_bak: MarkEvents | null = null;
  _kill_count = 0;

  /** Unit ID of a pet's owner; -1 for all other units. */
  _owner_unit_id = -1;
  _partner_id = -1;
  _partner_idx = -1;
  /** A pet's attack as a share of its owner's, by the pet's level. */
  partnerShare = 0;
  /** Attack from which the pets' attack is calculated; null: the one in the player's record. */
  partnerBaseAttack: number | null = null;
  /** IDs of the skills that all pets of the gloop learn in addition to their own. */
  _parnter_skill_list: number[] = [];

  _wingGroupId = 0;
  _wingSeniorId = 0;
  _mountId = 0;
  _fashionId = 0;

  _unit_dead_state = EDeathState.EUnit_Alive;
  _killer_id = 0;
  /** Damage beyond the remaining health. Healing has to exceed it to save a dying unit. */
  _overflow_dmg = 0;
  /** The oldest shield, which is the first in the chain. */
  _damage_handler: DamageHandler | null = null;
  _hp_recover_handler: BattleHandler | null = null;
  _hp_record_handler: BattleHandler | null = null;
  /** Earlier values of the health, which `recordHpData` records for skills. */
  _hp_record_data: { time: number; hp: number }[] | null = null;

  _unit_states: SkillState[] = [];
  _state_id_gen = 0;
  _control_refs = new FlagReferences();
  _immune_refs = new FlagReferences();
  _show_immune_words = true;

  _unit_skill: (UnitSkill | null)[] = new Array(MAX_SKILLS).fill(null);
  _attack_skills: UnitSkill[] = [];
  _self_skills: UnitSkill[] = [];
  _defence_skills: UnitSkill[] = [];
  _state_skills: UnitSkill[] = [];
  _self_skill_id = 0;
  /** Field time at which each skill is ready again, by skill ID. */
  _skill_cooldowns = new Map<number, number>();
  _skill_handler: SkillHandlerContainer = new SkillHandlerContainer();

  _next_attack_time = 0;
  _attack_context_id = 0;
  _damage_begin = false;
  _first_attack = 0;

  _cur_pos = 0;
  /** 1 for side 1, -1 for side 2. */
  _move_dir = 0;
  _end_pos = -1;
  /** `WALKING` while the unit walks, otherwise 0. */
  _is_move = 0;
  _last_move_time = 0;
  _pos_to_end = false;
  _min_distance = UNKNOWN_DISTANCE;
  _attack_distance = 0;
  _find_attack_distance = false;

  constructor(public _fight_field: FightField) {}

  // Set-up

  initFightUnit(
    controller: UnitController,
    unitSid: number,
    unitId: number,
    corp: number,
    player: GamePlayer | null,
    role = EUnitResponsibility.EUnit_Normal,
  ) {
    this._unit_sid = unitSid;
    this._corp_id = corp;
    this._respossibility = role;
    this._unit_id = unitId;
    this._attack_context_id = 0;
    this._unit_controller = controller;
    controller._unit = this;
    if (this._event_marker_bak) {
      controller._event_marker?.cloneEvents(this._event_marker_bak);
      this._event_marker_bak = null;
    }
    this._skill_handler.initSkillHandlerContainer(this._fight_field);
    this._unit_dead_state = EDeathState.EUnit_Alive;
    this._overflow_dmg = 0;
    if (player) this.initGamePlayerUnit(player, unitSid);
    else controller.updateFightProp();
    this._props.CorpId = corp;
  }

  initGamePlayerUnit(player: GamePlayer, gloopId: number) {
    this._props.UnitId = this._unit_id;
    this._props.PlayerUid = player.PlayerUid;
    this._player = player;
    this.initFightPropValueByLocal(player, gloopId);
    this._wingGroupId = Number(player.WingsManager?.GloopToWing.get(gloopId)) || 0;
    this._mountId = this.isBattleBlop() ? player.MountMgr?.BattleMountId || 0 : 0;
    this._wingSeniorId = this.isActor() ? 0 : getSeniorWingKey(player, this._wingGroupId);
    this._self_skill_id = this.getSelfSkillId(gloopId);
    if (!this._self_skill_id) return;
    const cooldownChange = -this._props.GloopSkillCDProp;
    // Pass the new amount as the old one, too, so that the effect isn't added twice if the gloop is set up
    // again.
    const group = Math.floor(this._self_skill_id / 1000);
    this.setSkillEffect(group, SkillEffectName.CoolDown, cooldownChange, 0, cooldownChange, 0);
    Object.assign(player, { _old_blopSkillCD: this._props.GloopSkillCDProp });
  }

  initPartnerUnit(setup: PartnerSetup, corp: number, owner: FightUnit, unitId: number) {
    const { data, idx, props, moveSpeed } = setup;
    this._partner_id = data.ID;
    this._corp_id = corp;
    this._move_dir = owner._move_dir;
    this._unit_id = unitId;
    this._owner_unit_id = owner._unit_id;
    this._partner_idx = idx;
    this._skill_handler.initSkillHandlerContainer(this._fight_field);
    this._unit_dead_state = EDeathState.EUnit_Alive;
    this._props.CorpId = corp;
    if (owner._unit_controller) owner._unit_controller._partner_list[idx] = this;
    this._unit_sid = data.UnitID;
    this.initFightProp(props);
    this._props.PartnerAtkSpeed = owner._props.PartnerAtkSpeed;
    this._props.MoveSpeed = moveSpeed;
    this._unit_controller = owner._unit_controller;
    this._props.LuckyCritDmgProp = 1;
  }

  setBornPos(corp: number, position: number): number {
    this._corp_id = corp;
    this._cur_pos = position;
    this._move_dir = corp === CorpType.Self ? 1 : -1;
    if (this.isPartner() || !this.isPlayer()) return position;
    for (const partner of this._unit_controller?._partner_list ?? []) {
      if (!partner) continue;
      partner._move_dir = this._move_dir;
      partner._cur_pos = position + PARTNER_OFFSETS[partner._partner_idx] * this._move_dir;
    }
    return position;
  }

  /** Copies the counters of skill scripts from the fallen gloop that this unit replaces. */
  copyCountIndex(other: FightUnit) {
    const counts = other._props.CountIndex;
    for (const key of counts.keys()) {
      const count = counts.get(key);
      if (count) this._props.CountIndex.add(key, count);
    }
  }

  // Stages

  startUnit(isAnnounced: boolean) {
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

  raiseEnterFight() {
    const entry = new GameEvent(EEventType.EEventType_EnterFight, this._unit_id, 0);
    this._fight_field._event_manager.raiseEvent(entry);
  }

  /** Resets the unit for the next stage. */
  refreshState(mode = 1) {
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

  /** Whole seconds since the unit first started. */
  get fieldRunTimeSecs(): number {
    if (!this._unit_start_time) return 0;
    return Math.floor((this._fight_field.getFiedTime() - this._unit_start_time) / 1000);
  }

  // Kind of unit

  isPlayer() {
    return this._player !== null;
  }

  isBattleBlop() {
    const isGloop = ConfigLoad.GloopHandBookData.getDataById(this._unit_sid) !== undefined;
    return isGloop && this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Normal;
  }

  isAssistor() {
    return this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Assist;
  }

  isActor() {
    return this.isPlayer() && this._respossibility === EUnitResponsibility.EUnit_Act;
  }

  isPartner() {
    return this._owner_unit_id !== -1;
  }

  isBoss() {
    return ConfigLoad.NpcAttributeData.getDataById(this._unit_sid)?.NPCType === MonsterType.Boss;
  }

  isSmall() {
    return ConfigLoad.NpcAttributeData.getDataById(this._unit_sid)?.NPCType === MonsterType.Small;
  }

  isFightUnit() {
    return true;
  }

  isCampUnit() {
    return false;
  }

  getUnitData() {
    return ConfigLoad.UnitData.getDataById(this._unit_sid);
  }

  // Properties

  /** Sets the properties of a gloop from its player's record. */
  initFightPropValueByLocal(player: GamePlayer, gloopId: number) {
    const areas = this.getBlopBattleAddPropWithArea(player, gloopId);
    const getValue = (name: string) => this.calcFightPropValue(name, player, areas);
    const props = this._props;
    props.AttackValue = getValue("AttackProp") || MIN_ATTACK;
    copyPlayerProps(props, getValue);
    props.MoveSpeed = getValue("MoveSpeedProp");
    props.HpProp = getValue("HpProp");
    props.SkillCD = getValue("SkillCDProp");
    props.Hp ||= getModifiedFightProp(this, "HpProp");
    props.RecoverProp = getValue("RecoverProp");
    copyRegisteredProps(props, getValue);
  }

  calcFightPropValueByLocal(name: string, player: GamePlayer, gloopId: number): number {
    return this.calcFightPropValue(name, player, this.getBlopBattleAddPropWithArea(player, gloopId));
  }

  calcFightPropValue(name: string, player: GamePlayer, overrides: AreaOverrides = {}): number {
    const prop = getPlayerProp(player, name);
    if (!prop) {
      FightLog.e(`========================calcFightPropValue Unknown propName =>${name}`);
      return 0;
    }
    return applyAreas(name, prop.BaseVal, getPropAreas(player, name), overrides) + (prop.Delta || 0);
  }

  /** Returns the bonuses of the gloop's artifact, which replace those in the player's record. */
  getBlopBattleAddPropWithArea(player: GamePlayer, gloopId: number): AreaOverrides {
    return { [AppConst.SpecialMultiArea.GloopBattle]: this.getGloopBattleAddProps(player, gloopId) };
  }

  getGloopBattleAddProps(player: GamePlayer | null, gloopId: number): Readonly<Record<string, number>> {
    const gloop = gloopId > 0 ? player?.GloopManager?.get(gloopId) : undefined;
    const artifacts = player?.ArtifactManager;
    if (!gloop || !artifacts || !(gloop.ArtifactId > 0)) return {};
    if (gloop.AwakenArtifact > 0)
      return artifacts.AwakenArtifacts.get(gloop.ArtifactId)
        ? ConfigLoad.ArtifactAwakeConfigData.getBattleAddProps(gloop.AwakenArtifact)
        : {};
    return artifacts.Artifacts.get(gloop.ArtifactId)
      ? ConfigLoad.ArtifactConfigData.getBattleAddProps(gloop.ArtifactId)
      : {};
  }

  /** Sets the properties of a pet or a monster, which have no player record. */
  initFightProp(numbers: Readonly<Record<string, number>>) {
    if (!numbers) return;
    this._props.UnitId = this._unit_id;
    setPropsWithoutPlayer(this._props, numbers);
    this.changeFightPro(numbers);
    this._props.Hp = getModifiedFightProp(this, "HpProp");
  }

  changeFightPro(numbers: Readonly<Record<string, number>>) {
    Object.assign(this._props, {
      MoveSpeed: numbers.moveSpeed ?? 1,
      AttackValue: numbers.attack ?? 1000,
      HpProp: numbers.hp ?? 1000,
      AttackSpeed: numbers.as ?? 1,
      CritProp: numbers.crit ?? 0,
      CritDmgProp: numbers.critDmg ?? 0,
    });
  }

  changeFightProp(name: string, value: number) {
    Object.assign(this._props, { [name]: value });
    notifyView("UnitChangeProp", this, name, value);
  }

  /**
   * Changes what skills add to one of the unit's values: adds the new amounts, and subtracts the old ones.
   * Group -1 stands for all skills.
   */
  setSkillEffect(group: number, effect: SkillEffectName, per: number, abs: number, oldPer = 0, oldAbs = 0) {
    const key = group === -1 ? -effect - 1 : 10 * group + effect;
    const values = this._props.SkillValueManager;
    const existing = values.get(key);
    if (existing) {
      existing.Per += per - oldPer;
      existing.Abs += abs - oldAbs;
      return;
    }
    const value = new SkillValue();
    Object.assign(value, { SkillGroupId: key, ValueName: effect, Per: per, Abs: abs });
    values.add(key, value);
  }

  getModifiedMissProp(skill: SkillDataConfig): number {
    const { per, abs } = getSkillEffect(this, skill.GroupID, SkillEffectName.MissProp);
    return (this._props.MissProp || 0) * (1 + per) + abs;
  }

  // Health and death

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

  setHP(value: number) {
    const before = this._props.Hp;
    const hp = Math.max(0, Math.min(value, getModifiedFightProp(this, "HpProp")));
    if (hp > before) this._fight_field.recordRecordHp(this);
    if (hp === before) return;
    // Report the change before storing it, so that listeners can still read the old health.
    this._fight_field.recordHPChange(this, hp);
    notifyView("HpChange", this, hp, this._fight_field);
    this._props.Hp = hp;
  }

  addHP(amount: number, sourceId: number) {
    const source = this._fight_field.getFightUnit(sourceId);
    this._fight_field.recordAddHpValue(this, amount, source);
    notifyView("AddHPValue", this, amount, source);
    this.setHP(this._props.Hp + amount);
  }

  handleRecover(amount: number, context: SkillActionContext): number {
    this.addHP(amount, context._src_unit_id);
    FightStatisticsHelper.recordRecoverHp(this._fight_field, this._unit_id, context, amount);
    return amount;
  }

  handleDamage(sourceId: number, amount: number, context: SkillActionContext, _type?: EDamageType): number {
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
  handleHPChange(sourceId: number, amount: number, context: SkillActionContext) {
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

  kill(target: FightUnit, context: SkillActionContext) {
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
  bleed(context: SkillActionContext, amount: number) {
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
  autotomy(amount: number, minimum: number, context: SkillActionContext) {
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

  closeHpRecord() {
    this._hp_record_handler?.close();
    this._hp_record_handler = null;
    this._hp_record_data = null;
  }

  // Shields

  createDmgHandler(
    kind: EDamageHandler,
    contextType: EContextType,
    contextId: number,
    type: EDamageType,
    maximum: number,
    rate: number,
  ) {
    const isShield = kind === EDamageHandler.EDamageHandler_ToHP;
    const HandlerClass = isShield ? ToHPDamageHandler : ImmuneDamageHandler;
    addHandler(this, new HandlerClass(this, contextType, contextId, type, maximum, rate));
    if (isShield) reportShield(this, this._unit_id, type, maximum);
  }

  destroyDmgHandler(contextId: number) {
    for (let handler = this._damage_handler; handler; handler = handler._next) {
      if (handler._context_id !== contextId) continue;
      removeHandler(this, handler);
      handler.Destroy();
      reportShield(this, 0, handler._dmg_type, 0);
      return;
    }
  }

  /** Returns the damage that the shields let through. */
  doDamageHandler(context: SkillActionContext, type: EDamageType, damage: number): number {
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

  // States

  /** Adds a state. `seconds`: 0 for the duration in the table, below 0 for an unlimited state. */
  addSkillState(
    stateId: number,
    context: SkillActionContext | null,
    _unused: number,
    seconds: number,
    params: RunParams = null,
    noRecord = 0,
  ): SkillState | undefined {
    const row = ConfigLoad.StateData.getDataById(stateId);
    if (!row || !canAddState(this, row) || isImmune(this, row)) return undefined;
    // Always draw a random number for a state that gets this far, because a replay has to draw the same ones.
    if (!this.checkRandomByType(row._state_type)) {
      FightLog.d("add_buff random failed", this._unit_id, this._unit_sid, this._corp_id, stateId);
      this._fight_field.recordStateFailed(this, stateId);
      return undefined;
    }
    if (this._unit_states.length >= MAX_STATES) return undefined;
    const overlap = stackState(this, row, context, params);
    if (overlap === 0) return undefined;

    const durationMs = seconds * 1000;
    const duration = this.modifyTime(durationMs <= -1 ? -1 : durationMs || row.DurationTime, row._state_type);
    const field = this._fight_field;
    const state = createState(this, stateId, context, params);
    state._state_end_time = duration;
    this._unit_states.push(state);
    if (context) state.initSkillState(context, context.getSrcSkillSID(field));
    state.doEffects();
    const now = field.getFiedTime();
    state._state_end_time = duration > 0 ? now + duration : -1;
    if (!noRecord) field.recordAttackState(this._unit_id, 1, state, duration, overlap);
    // The first round may run immediately, and end the state, its unit or even the whole fight.
    startTimer(state);
    FightLog.d("add_buff:", stateId, state._skill_state_id, this._unit_id, this._unit_sid, this._corp_id);
    raiseStateAdded(this, row, state);
    return state;
  }

  /** Draws whether a state of this type gets past the unit's resistance. */
  checkRandomByType(type: ESkillStateType): boolean {
    const prop = StateTypeToAntiProp[type];
    const resistance = prop
      ? getModifiedFightProp(this, prop) + getModifiedFightProp(this, "AntiAllStateTypeProp")
      : 0;
    const roll = this._fight_field._rand.RandRange(1, RANDOM_STEPS) / RANDOM_STEPS;
    // Tolerate rounding errors, because the sum of two resistances can be slightly too high: 0.4 + 0.2 is
    // more than 0.6.
    return roll >= resistance - Number.EPSILON;
  }

  /** Returns the duration of a state on the unit, which its properties can shorten. */
  modifyTime(duration: number, type: ESkillStateType): number {
    const prop = StateTypeToDurationProp[type];
    if (duration <= 0 || !prop) return duration;
    const reduction =
      getModifiedFightProp(this, prop) + getModifiedFightProp(this, "AllStateTypeDurationProp");
    return duration * Math.max(1 - reduction, MIN_DURATION_SHARE);
  }

  removeSkillState(id: number, _context: SkillActionContext | null, noRecord = 0) {
    const state = this.getSkillState(id);
    const row = state?.getStateData();
    if (!state || !row) return;
    state._expire_handler?.close();
    state._expire_handler = null;
    state.undoEffect();
    FightLog.d("remove_buff:", row.ID, id, this._unit_id, this._unit_sid, this._corp_id);
    if (!noRecord) this._fight_field.recordAttackState(this._unit_id, 0, state);
    removeFrom(this._unit_states, state);
    const removeEvent = new GameEvent(EEventType.EEventType_RemoveState2, this._unit_id, row.ID);
    this._fight_field._event_manager.raiseEvent(removeEvent);
  }

  removeSkillStateByGroup(group: number, context: SkillActionContext | null, noRecord?: number) {
    removeStates(this, (_state, row) => row.GroupID === group, context, noRecord);
  }

  removeSkillStateByKey(key: SkillActionContext, context: SkillActionContext | null, noRecord?: number) {
    removeStates(this, (state) => state._undo_key === key, context, noRecord);
  }

  removeSkillStateBySid(
    stateId: number,
    maxCount: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (state) => state._state_sid === stateId, context, noRecord, maxCount);
  }

  removeSkillStateByType(
    types: number,
    maxCount: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (_state, row) => (row._state_type & types) !== 0, context, noRecord, maxCount);
  }

  removeSkillStateByDispelType(
    dispelType: number,
    maxCount: number,
    context: SkillActionContext | null,
    noRecord?: number,
  ) {
    removeStates(this, (_state, row) => row.RemoveStateTypes === dispelType, context, noRecord, maxCount);
  }

  closeStates() {
    for (const state of this._unit_states.toReversed()) this.removeSkillState(state._skill_state_id, null);
  }

  getSkillState(id: number) {
    return this._unit_states.find((state) => state._skill_state_id === id);
  }

  getSkillStateBySid(stateId: number) {
    return this._unit_states.find((state) => state._state_sid === stateId);
  }

  getSkillStateByType(types: number) {
    return this._unit_states.find((state) => ((state.getStateData()?._state_type ?? 0) & types) !== 0);
  }

  // Controls and immunities

  checkControlFlag(flag: EControlFlag): boolean {
    return hasBit(this._props.ControlFlag, flag);
  }

  refControlFlag(flag: EControlFlag): boolean {
    const isFirst = this._control_refs.add(flag);
    if (!isFirst) return isFirst !== undefined;
    this._props.ControlFlag = withBit(this._props.ControlFlag, flag, true);
    if (flag === EControlFlag.EControlFlag_NotMove) this._unit_controller?.stopMove(0);
    return true;
  }

  unrefControlFlag(flag: EControlFlag) {
    if (!this._control_refs.release(flag)) return;
    this._props.ControlFlag = withBit(this._props.ControlFlag, flag, false);
  }

  checkImmuneFlag(immunity = EStateImmuneType.EStateImmuneType_None): boolean {
    return hasBit(this._props.ImmuneFlag, immunity);
  }

  refImmuneFlag(immunity: EStateImmuneType): boolean {
    const isFirst = this._immune_refs.add(immunity);
    if (isFirst) this._props.ImmuneFlag = withBit(this._props.ImmuneFlag, immunity, true);
    return isFirst !== undefined;
  }

  unrefImmuneFlag(immunity: EStateImmuneType) {
    if (!this._immune_refs.release(immunity)) return;
    this._props.ImmuneFlag = withBit(this._props.ImmuneFlag, immunity, false);
  }

  // Learning skills

  /**
   * Learns a skill in a slot; -1: in the first free one. With `runsOnce`, a passive skill runs now and never
   * again.
   */
  learnSkill(slot: number, skill: UnitSkill, beginCooldown: number, runsOnce = false): number {
    const index = slot === -1 ? this._unit_skill.findIndex((other) => !other || other.isEmpty()) : slot;
    if (index < 0 || index >= MAX_SKILLS) return -1;
    skill._skill_index = index;
    if (this._unit_skill[index]) this.removeSkill(index);
    this._unit_skill[index] = skill;
    const row = skill.getSkillData();
    if (!row) return 0;
    if (row._cast_type === ECastType.ECastType_Normal) {
      getSkillList(this, row).push(skill);
      this.setBeginCoolDown(row, beginCooldown);
    }
    if (row._cast_type === ECastType.ECastType_Passive) {
      if (!runsOnce) this._state_skills.push(skill);
      if (canRunPassives(this) && !runPassive(this, skill, row)) this._unit_skill[index] = null;
    }
    return 0;
  }

  removeSkill(slot: number) {
    const skill = this._unit_skill[slot];
    if (!skill) return;
    const row = skill.getSkillData();
    if (row && row._cast_type === ECastType.ECastType_Passive) {
      if (!canRunPassives(this)) return;
      undoActions(this, skill, row);
      removeFrom(this._state_skills, skill);
    } else if (
      row &&
      row._cast_type === ECastType.ECastType_Normal &&
      removeFrom(getSkillList(this, row), skill)
    )
      undoActions(this, skill, row);
    this._unit_skill[slot] = null;
  }

  learnSelfSkill(): boolean {
    const skills = this.getBlopSelfSkill(this._unit_sid);
    for (const skillId of skills) learnSkillById(this, skillId, 1, this.isInitSkill(skillId));
    return skills.length > 0;
  }

  learnInitSkill(): boolean {
    const row = ConfigLoad.GloopHandBookData.getDataById(this._unit_sid);
    if (!row || !this._player?.GloopManager.get(this._unit_sid)) return false;
    if (row.selfInitSkill) learnSkillById(this, row.selfInitSkill, 1, true);
    return true;
  }

  learnWingSkill(gloopId = this._unit_sid): boolean {
    const skills = getGloopWingSkills(gloopId, this._player);
    for (const skillId of skills ?? []) learnOnce(this, skillId);
    return skills !== undefined;
  }

  learnSeniorWingSkill(gloopId = this._unit_sid): boolean {
    const group = Number(this._player?.WingsManager?.GloopToWing.get(gloopId)) || 0;
    const row = ConfigLoad.SeniorWingConfigData.getOne(getSeniorWingKey(this._player, group));
    if (row?.Skill) learnOnce(this, row.Skill);
    return row !== undefined;
  }

  learnMountSkill(): boolean {
    for (const id of this._player?.MountMgr?.BattleSkillMountIds.values() ?? [])
      this.learnMountSkillBySeniorId(Number(id));
    return true;
  }

  learnMountSkillBySeniorId(seniorMountId: number): boolean {
    const skillId = ConfigLoad.SeniorMountConfigData.getOne(seniorMountId)?.Skill;
    if (!skillId) return false;
    learnSkillById(this, skillId, skillId % 100);
    return true;
  }

  learnDmgHandlerSkill(): boolean {
    if (getModifiedFightProp(this, "DmgHandlerProp") <= 0) return false;
    learnSkillById(this, SHIELD_SKILL_ID, 1, true);
    return true;
  }

  // Passive skills

  /** Runs the passive skills whose conditions weren't met when they were learned. */
  initPassiveSkill(): number {
    if (!canRunPassives(this)) return 0;
    for (const skill of [...this._state_skills]) {
      const row = skill.getSkillData();
      if (row && !skill._skill_init) runPassive(this, skill, row);
    }
    return 0;
  }

  /** Reruns passive skills whose states last a whole fight, because a shield, for example, may be used up. */
  renewLastingStates() {
    for (const skill of this._state_skills) {
      const row = skill.getSkillData();
      if (!row || !skill._skill_init || !getStateDurations(row).some((time) => time < 0)) continue;
      undoActions(this, skill, row);
      runPassive(this, skill, row);
    }
  }

  // Queries about skills

  findSkill(skillId: number): UnitSkill | undefined {
    return this._unit_skill.find((skill) => skill?._skill_sid === skillId) ?? undefined;
  }

  getUnitSkill(skillId: number): UnitSkill | undefined {
    return this.findSkill(skillId);
  }

  findSkillByGroupId(group: number): UnitSkill | undefined {
    return this._unit_skill.find((skill) => skill?._skill_group_id === group) ?? undefined;
  }

  getSelfSkillId(gloopId = this._unit_sid): number {
    return getGloopSelfSkillId(gloopId, this._player, this.isAssistor());
  }

  getSelfSkill(gloopId = this._unit_sid): number[] {
    return getGloopSkill(gloopId, this._player, this.isAssistor());
  }

  getBlopSelfSkill(gloopId: number): number[] {
    return this.isPlayer() ? this.getSelfSkill(gloopId) : [];
  }

  /**
   * Returns the ID of the first gloop in the player's main line-up; 0 if there is none. Its own skills are
   * among the player's skills in effect, but other gloops don't learn them.
   */
  getPlayerBattleBlopId(player: GamePlayer): number {
    return Number(player.LineupMgr?.get(AppConst.MainFieldType)?.GloopIds.get(0)) || 0;
  }

  isNormalAttack(skillId: number): boolean {
    return skillId === PlayerNormalAttckId;
  }

  isPartnerAttack(skillId: number): boolean {
    return skillId === ParternNormalAttckId;
  }

  isSelfSkill(skillId: number): boolean {
    return this._self_skill_id !== 0 && skillId === this._self_skill_id;
  }

  isInitSkill(skillId: number): boolean {
    const row = this.isPlayer() ? ConfigLoad.GloopHandBookData.getDataById(this._unit_sid) : undefined;
    return row !== undefined && skillId !== 0 && row.selfInitSkill === skillId;
  }

  /** Whether the skill comes from one of the player's equipped books. */
  isInSkillBagE(group: number): boolean {
    const books = this._player?.SkillManager?.WearSkillRecord;
    for (const bookId of books?.values() ?? [])
      if (bookId && ConfigLoad.SkillConfigData.getOne(Number(bookId))?.GroupID === group) return true;
    return false;
  }

  // Attacks and cooldowns

  canDefaultAttack(): boolean {
    return !this.checkControlFlag(EControlFlag.EControlFlag_NotAttack);
  }

  canSkillAttack(skill: SkillDataConfig): boolean {
    if (this.checkControlFlag(EControlFlag.EControlFlag_NotSkillAttack)) return false;
    const isOwn = this.isSelfSkill(skill.ID) || this.isInSkillBagE(skill.GroupID);
    return !isOwn || !this.checkControlFlag(EControlFlag.EControlFlag_NotGloopAndBagSkillAttack);
  }

  skillAttack(skill: UnitSkill, context: SkillActionContext, parentAttackId = 0): number {
    const attack = this._fight_field.createUnitAttack(context);
    this._attack_context_id = attack._attack_id;
    attack._parent_id = parentAttackId;
    return attack.prepareAttack(skill, skill._params);
  }

  isAttacking() {
    const attack = this._fight_field.getUnitAttack(this._attack_context_id);
    return attack !== undefined && attack._attack_state !== UnitAttackState.ATTACKSTATE_NONE;
  }

  isSkillCooldown(skillId: number): boolean {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (!row) return true;
    if (row.CoolDown === 0) {
      if (this._corp_id === CorpType.Self) this._fight_field.recordMinSkillCD(skillId, 0);
      return false;
    }
    return (this._skill_cooldowns.get(skillId) ?? 0) > this._fight_field.getFiedTime();
  }

  setSkillCooldown(skillId: number, extra: number): number {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (!row || row.CoolDown === 0) return -1;
    const cooldownMs = getCooldown(this, row, extra);
    FightLog.d("skill_cooldown", skillId, cooldownMs);
    this._skill_cooldowns.set(skillId, this._fight_field.getFiedTime() + cooldownMs);
    if (this._corp_id === CorpType.Self) this._fight_field.recordMinSkillCD(skillId, cooldownMs);
    return cooldownMs;
  }

  setBeginCoolDown(skill: SkillDataConfig, milliseconds: number) {
    if (milliseconds <= 0) return;
    const { _unit_id, _fight_field } = this;
    this._skill_cooldowns.set(skill.ID, _fight_field.getFiedTime() + milliseconds);
    _fight_field.recordSkillCoolDown(this, skill.ID, milliseconds, 0);
    notifyView("SkillCooldown", _unit_id, skill.ID, milliseconds, 0, _fight_field);
  }

  changeSkillCooldown(skillId: number, seconds: number) {
    const ready = this._skill_cooldowns.get(skillId);
    const now = this._fight_field.getFiedTime();
    if (ready === undefined || ready < now) return;
    const change = Math.max(seconds * 1000, now - ready);
    this._skill_cooldowns.set(skillId, Math.max(0, ready + change));
    const { _unit_id, _fight_field } = this;
    _fight_field.recordChangeCD(this, skillId, change);
    notifyView("ChangeSkillCooldown", _unit_id, skillId, change, _fight_field);
  }

  clearSkillCooldown(skillId: number) {
    const ready = this._skill_cooldowns.get(skillId);
    const now = this._fight_field.getFiedTime();
    if (ready === undefined || ready < now) return;
    this._skill_cooldowns.set(skillId, now);
    this._fight_field.recordClearSkillCooldown(this, skillId);
    notifyView("ClearSkillCooldown", this._unit_id, skillId);
  }

  // Movement and range

  beginMove(direction: number, toEnd: number): number {
    const row = this.getUnitData();
    const isBuilding = row?._unit_type === EUnitType.EUnitType_Building;
    if (!row || isBuilding || this.isDying() || this._pos_to_end || !this._props.MoveSpeed) return -1;
    if (!toEnd) {
      this._end_pos = -1;
      return -1;
    }
    const size = getFieldSize(this);
    if (this._end_pos === -1) this._end_pos = direction > 0 ? size : 0;
    if (this._end_pos < 0 || this._end_pos > size) return -1;
    const isClose = Math.abs(this._end_pos - this._cur_pos) <= this.getAttackDistance();
    if (isClose && this._unit_controller?._ai_enemies.length) return -1;
    this._last_move_time = this._fight_field.getFiedTime();
    this._is_move = WALKING;
    reportWalk(this, direction);
    return 0;
  }

  updateMove(now: number): number {
    const { MoveSpeed } = this._props;
    const passedMs = now - this._last_move_time;
    if (!this._is_move || this.isDying() || passedMs <= 0 || MoveSpeed < MIN_SPEED) return 0;
    const position = this._cur_pos + (this._move_dir * passedMs * MoveSpeed) / 1000;
    const step = this.tryMove(position);
    if (step === Step.free) {
      this._cur_pos = position;
      this._last_move_time = now;
    } else if (step === Step.blocked || !this._pos_to_end) {
      this._unit_controller?.stopMove(0);
      if (step === Step.arrived) this._pos_to_end = true;
    }
    return 0;
  }

  tryMove(position: number): number {
    const movesForward = this._move_dir > 0;
    const movesBackward = this._move_dir < 0;
    if (position <= 0) {
      if (this._corp_id !== CorpType.Self) return Step.arrived;
      if (movesBackward) return Step.blocked;
    }
    if (position >= getFieldSize(this)) {
      if (this._corp_id === CorpType.Self) return Step.arrived;
      if (movesForward) return Step.blocked;
    }
    if (this._end_pos === -1) return Step.free;
    const isPast = (movesForward && position > this._end_pos) || (movesBackward && position < this._end_pos);
    return isPast ? Step.blocked : Step.free;
  }

  /**
   * Pushes the unit back. Mode 0: at most to where its side starts, mode 1: at most to its end of the field,
   * mode 2: without limit. Side 2 has its end at half the field's size.
   */
  handleBeatBack(contextId: number, distance: number, time: number, mode = 0) {
    if (!(distance > 0)) return;
    const push = this._corp_id === CorpType.Self ? -1 : 1;
    const pushedDistance = Math.min(distance, push * (getPushLimit(this, mode) - this._cur_pos));
    if (pushedDistance <= 0) return;
    const shift = push * pushedDistance;
    const shortenedTime = (time * pushedDistance) / distance;
    this._cur_pos += shift;
    this._fight_field.recordBeatBack(this, contextId, shift, shortenedTime);
    notifyView("BeatBack", this._unit_id, contextId, shift, shortenedTime, this._fight_field);
  }

  /** Returns the range of the unit's melee attacks. The first call returns `_min_distance` instead. */
  getAttackDistance(): number {
    if (!this._find_attack_distance) {
      this._find_attack_distance = true;
      return this._min_distance;
    }
    for (const skill of this._attack_skills) {
      const row = skill.getSkillData();
      if (row?.AttackKind !== "near") continue;
      const isInCoinCave =
        this._fight_field._fight_id === AppConst.DungeonTypeCoinId &&
        this.isPlayer() &&
        this.isNormalAttack(row.ID);
      this._attack_distance = isInCoinCave ? COIN_CAVE_REACH : this.getModifiedFireRange(row);
    }
    return this._attack_distance;
  }

  getMinDistance(): number {
    let distance = this.getUnitData()?.AiRaduis ?? 0;
    for (const skill of this._attack_skills) {
      const row = skill.getSkillData();
      if (row) distance = Math.min(distance, this.getModifiedFireRange(row));
    }
    this._min_distance = distance;
    return distance;
  }

  getModifiedFireRange(skill: SkillDataConfig): number {
    return ((this._props.AttackRangeProp || 0) + 1) * skill.FireRange;
  }

  // Pets

  addPartnerUnit() {
    const slots = this._player?.PartnerManager?.BattleRecord;
    if (!slots) return;
    for (const key of slots.keys()) {
      const index = Number(key) - 1;
      if (PARTNER_OFFSETS[index] !== undefined) createPartner(this, index, Number(slots.get(key)) || 0);
    }
    raisePartnerChange(this);
  }

  addOnePartnerUnit(index: number, partnerId: number): FightUnit | undefined {
    const partner = createPartner(this, index, partnerId);
    if (!partner) return undefined;
    partner._cur_pos = this._cur_pos + (PARTNER_OFFSETS[index] ?? 0) * this._move_dir;
    raisePartnerChange(this);
    return partner;
  }

  removeParnterUnit(index: number): FightUnit | undefined {
    const partner = this._unit_controller?._partner_list[index];
    if (!partner) return undefined;
    partner._unit_controller = null;
    this._fight_field.removeFightUnit(partner);
    raisePartnerChange(this);
    return partner;
  }

  /** Updates the attack of pets whose level has risen. */
  raisePartners() {
    for (const partner of this._unit_controller?._partner_list ?? []) {
      const partnerShare = partner && getAttackShare(this._player, partner._partner_id);
      if (!partnerShare) continue;
      partner._props.AttackValue *= partnerShare / partner.partnerShare;
      partner.partnerShare = partnerShare;
    }
  }

  addPartnerSkill(skillId: number, level: number) {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (this.isPartner() || !row) return;
    this._parnter_skill_list.push(skillId);
    for (const partner of this._unit_controller?._partner_list ?? [])
      if (partner && !partner.isDead()) partner.learnSkill(-1, new UnitSkill(skillId, level, row.GroupID), 0);
  }

  removePartnerSkill(skillId: number) {
    if (this.isPartner()) return;
    removeFrom(this._parnter_skill_list, skillId);
    for (const partner of this._unit_controller?._partner_list ?? [])
      if (partner) removeSkillById(partner, skillId);
  }

  getParnterPos(index: number): number {
    const owner = this.isPartner() ? this._fight_field.getFightUnit(this._owner_unit_id) : undefined;
    return owner && PARTNER_OFFSETS[index] !== undefined
      ? owner._cur_pos + PARTNER_OFFSETS[index] * owner._move_dir
      : -1;
  }

  // Hooks for subclasses

  getDamagedHp() {
    return 0;
  }

  runMove(_position: number) {}

  getNextPos() {
    return 0;
  }

  ChangeHpProp() {}
}

function removeFrom<Entry>(entries: Entry[], entry: Entry) {
  const index = entries.indexOf(entry);
  if (index >= 0) entries.splice(index, 1);
  return index >= 0;
}
