import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import {
  EAreaType,
  ECastType,
  EContextType,
  EEventType,
  ETargetType,
  SkillEffectName,
  UnitAttackState,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import {
  type BattleHandler,
  createTimeOutHandler,
  GameEvent,
} from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { AppConst } from "#scripts/protocol/app_const";
import { DamageCalc } from "./damage_calc";
import { DamageInfo, hasDamage } from "./damage_info";
import { FightUtility } from "./fight_utility";
import { getModifiedFightProp, getSkillEffect } from "./modified_props";
import {
  canAttack,
  checkAttackerCondition,
  checkTargetCondition,
  initSkillTarget,
  isSelfSkill,
} from "./skill_checks";
import { getStateDurations } from "./state_times";

const { PlayerNormalAttckId } = AppConst;
const { ATTACKSTATE_NONE, ATTACKSTATE_INIT, ATTACKSTATE_PREPARE, ATTACKSTATE_DOATTACK, ATTACKSTATE_END } =
  UnitAttackState;

const FAILED = -1;

/** Skill group whose cooldown also covers the duration of the states that it adds. */
const LASTING_SKILL_GROUP = 910014;

/**
 * One cast of a skill by a unit. After a wind-up it has one or more stages, each of which hits the targets
 * once.
 */
export class UnitAttack {
  static readonly canAttack = canAttack;
  static readonly checkAttackerCondition = checkAttackerCondition;
  static readonly checkTargetCondition = checkTargetCondition;
  static readonly initSkillTarget = initSkillTarget;

  declare _fight_field: battle.FightField;
  _attack_id = -1;
  _parent_id = 0;
  _u_skill: battle.UnitSkill | null = null;
  _src_unit_id = 0;
  _dest_unit_id = 0;
  _target_pos = 0;
  _attack_count = 0;
  _attack_interval = 0;
  _area_param = 0;
  _end_time = 0;
  _dmg_targets: number[] = [];
  _attack_state = ATTACKSTATE_NONE;
  readonly _skill_context = new SkillActionContext();
  readonly _trigger_context = new SkillActionContext();
  _action_params: battle.RunParams = null;
  _timer_handler: BattleHandler | null = null;

  initUnitAttack(field: battle.FightField, context: battle.SkillActionContext | null) {
    this.stopTimer();
    this._fight_field = field;
    this._attack_count = 0;
    this._attack_state = ATTACKSTATE_NONE;
    const ownContext = this._skill_context;
    ownContext.close();
    if (context) ownContext.clone(context);
    this._src_unit_id = context?._src_unit_id ?? 0;
    this._dest_unit_id = context?._dest_unit_id ?? 0;
    ownContext._field = field;
    ownContext._attack_id = this._attack_id;
    this._end_time = 0;
    this._parent_id = 0;
    this._dmg_targets = [];
  }

  /** Starts the cast. Returns 0, or -1 or an `EAttackFailed` if it didn't start. */
  prepareAttack(unitSkill: battle.UnitSkill, params: battle.RunParams): number {
    if (this._attack_state !== ATTACKSTATE_NONE) return FAILED;
    this._u_skill = unitSkill;
    const context = this._skill_context;
    const skill = unitSkill.getSkillData();
    const caster = this._fight_field.getFightUnit(context._src_unit_id);
    if (!skill || !caster) return this.abort();
    if (FightLog.enableFLog)
      FightLog.d("prepareAttack skill_id:", skill.ID, caster._unit_id, caster._unit_sid, caster._corp_id);

    this._target_pos = context._dest_pos;
    if (params) this._action_params = params;
    this._attack_state = ATTACKSTATE_INIT;
    this.setHitValues(skill, caster);
    this._src_unit_id = context._src_unit_id;
    this._dest_unit_id = context._dest_unit_id;
    context._attack_id = this._attack_id;
    unitSkill.initSkillVariables(caster, context);
    const refusal = checkAttackerCondition(skill, caster, context, this._target_pos, this._action_params);
    if (refusal !== 0) {
      if (skill._cast_type === ECastType.ECastType_Normal)
        this._fight_field.recordAttackFailed(caster, this._attack_id, context, refusal);
      this.abort();
      return refusal;
    }

    if (skill.Aggression > 0) {
      this._fight_field._damage_begin = true;
      caster._damage_begin = true;
    }
    const now = this._fight_field.getFiedTime();
    const busyMs = Math.max(this._attack_interval, skill.PrepareTime);
    caster._next_attack_time = Math.max(caster._next_attack_time, now + busyMs);
    this._end_time = getEndTime(skill, now);
    if (skill.ID === PlayerNormalAttckId) this._attack_count = this.rollShots(skill, caster);
    this.doAttackerAction(skill, caster);
    this._attack_state = ATTACKSTATE_PREPARE;
    this.recordOwnDamage(caster);
    DamageCalc.calPreDamage(skill, caster, context, this._action_params);

    const travel = this.getTravelTime(skill, caster);
    this.stopTimer();
    if (caster._is_move && !isSelfSkill(skill)) caster._unit_controller?.stopMove(0);
    this.reportBegin(skill, caster, travel);
    if (skill.CoolDown !== 0 && !caster.isSkillCooldown(skill.ID)) this.startCooldown(skill, caster, busyMs);
    this.setTimer(now + travel + skill.PrepareTime);
    context._trigger_state = 0;
    return 0;
  }

  /**
   * Starts a cast on behalf of a script: without cooldown or extra shots, and without interrupting the
   * caster.
   */
  skipToAttack(
    unitSkill: battle.UnitSkill,
    sourceId: number,
    targetId: number,
    params: battle.RunParams,
    position = 0,
  ): number {
    if (FightLog.enableFLog)
      FightLog.d("[trigger skill] skipToAttack skill_id:", unitSkill._skill_sid, sourceId, targetId);
    if (this._attack_state !== ATTACKSTATE_NONE) return FAILED;
    this._u_skill = unitSkill;
    const context = this._skill_context;
    const skill = unitSkill.getSkillData();
    const caster = this._fight_field.getFightUnit(sourceId);
    if (!skill || !caster) return this.abort();
    this._target_pos = position;
    if (checkAttackerCondition(skill, caster, context, position, params) !== 0) return this.abort();

    if (params) this._action_params = params;
    context._attack_id = this._attack_id;
    this._attack_state = ATTACKSTATE_PREPARE;
    this._src_unit_id = sourceId;
    this._dest_unit_id = targetId;
    this.setHitValues(skill, caster);
    unitSkill.initSkillVariables(caster, context);
    this.doAttackerAction(skill, caster);
    DamageCalc.calPreDamage(skill, caster, context, this._action_params);
    const now = this._fight_field.getFiedTime();
    this._end_time = getEndTime(skill, now);
    const travel = this.getTravelTime(skill, caster);
    this.stopTimer();
    this.reportBegin(skill, caster, travel);
    this.setTimer(now + travel + skill.PrepareTime);
    return 0;
  }

  /**
   * Deals the hits of one stage. Returns false if a skill for a single target finds none. For an area, always
   * returns true.
   */
  doAttack(caster: battle.FightUnit, hits: battle.DamageInfo[]): boolean {
    const skill = this._u_skill?.getSkillData();
    if (!skill) return false;
    return isAreaHit(skill) ? this.hitArea(skill, caster, hits) : this.hitOne(skill, caster, hits);
  }

  closeUnitAttack() {
    if (this._attack_state === UnitAttackState.ATTACKSTATE_DESTROY) return;
    this.stopTimer();
    const caster = this._fight_field.getFightUnit(this._src_unit_id);
    if (caster) caster._damage_begin = false;
    if (!this._u_skill) return;
    const skill = this._u_skill.getSkillData();
    if (caster && skill) {
      for (const action of skill._close_actions)
        action.doSkillAction(caster, this._skill_context, this._action_params);
      if (skill.PrepareTime + skill.DamageTime > 0)
        notifyView("AttackClose", this._attack_id, caster._unit_id, skill.ID);
    }
    this._u_skill = null;
    this._dest_unit_id = 0;
    this._parent_id = 0;
    this._end_time = 0;
    this._dmg_targets = [];
    this._skill_context.close();
    this._attack_state = UnitAttackState.ATTACKSTATE_DESTROY;
    this._fight_field.destroyUnitAttack(this);
  }

  private abort() {
    this.closeUnitAttack();
    return FAILED;
  }

  /** Sets the number, interval and area of the hits, including changes by the caster's skills. */
  private setHitValues(skill: SkillDataConfig, caster: battle.FightUnit) {
    const modify = (value: number, effect: SkillEffectName) => {
      const { per, abs } = getSkillEffect(caster, skill.GroupID, effect);
      return value * (1 + per) + abs;
    };
    this._attack_count = Math.ceil(modify(skill.DamageTimes, SkillEffectName.DamageTimes));
    this._attack_interval = modify(skill.AttackInterVal, SkillEffectName.AttackInterVal);
    this._area_param = modify(skill.AreaParam, SkillEffectName.AreaParam);
  }

  /** Decides with one draw how many shots the caster fires: one, two or three, and whether twice as many. */
  private rollShots(skill: SkillDataConfig, caster: battle.FightUnit) {
    const chance = this._fight_field._rand.RandRange(1, 100000) / 100000;
    const { DoubleShotsProp: double, TripleShotsProp: triple } = caster._props;
    const isDouble = chance < double;
    const shots = double > 0.99999 ? (chance < triple ? 3 : 2) : isDouble ? 2 : 1;
    return chance < getModifiedFightProp(caster, "MultiShotsProp", skill) ? 2 * shots : shots;
  }

  private doAttackerAction(skill: SkillDataConfig, caster: battle.FightUnit) {
    const context = this._skill_context;
    if (caster._attack_context_id === this._attack_id) {
      const other = this._fight_field.getFightUnit(context.getContextID(caster._unit_id));
      const isNormal = skill.ID === PlayerNormalAttckId;
      DamageCalc.doSkillEventRaise(skill, caster, other, EEventType.EEventType_Attack, context, isNormal);
    }
    for (const action of skill._attack_actions) action.doSkillAction(caster, context, this._action_params);
  }

  /** Records what the caster's own actions did to the caster. */
  private recordOwnDamage(caster: battle.FightUnit) {
    const record = this._skill_context._damage_context;
    if (record._damage_back <= 0 && record._absorb_hp <= 0) return;
    record._stage_id = 0;
    record._target_id = caster._unit_id;
    this._fight_field.recordAttackDamage(this._attack_id, caster._unit_id, this.getOriginId(), record);
    record.clearDamage();
    record._target_id = 0;
    record._stage_id = 1;
  }

  private getOriginId() {
    return this._skill_context.getTriggerContext()?._context_id ?? 0;
  }

  private getTravelTime(skill: SkillDataConfig, caster: battle.FightUnit) {
    const distance = Math.abs(caster._cur_pos - this._target_pos);
    const time = skill.RangeSpeed > 0 ? (distance / skill.RangeSpeed) * 1000 : 0;
    return Math.max(time > 0 ? time : 1, skill.RangMinTime || 0);
  }

  private reportBegin(skill: SkillDataConfig, caster: battle.FightUnit, travel: number) {
    this._fight_field.recordAttackBegin(this, caster, travel);
    notifyView(
      "AttackBegin",
      caster._unit_id,
      caster._unit_sid,
      this._attack_id,
      skill.ID,
      this._dest_unit_id,
      this._target_pos,
      travel,
      this._attack_count,
      this._area_param,
      FightUtility.getAssignedSkillSkinIdx(skill.ID, caster),
    );
  }

  private startCooldown(skill: SkillDataConfig, caster: battle.FightUnit, busy: number) {
    let lasting = (this._attack_count - 1) * this._attack_interval;
    if (skill.GroupID === LASTING_SKILL_GROUP) lasting = Math.max(lasting, ...getStateDurations(skill));
    const extra = this._attack_interval < skill.PrepareTime ? lasting : busy + lasting;
    const cooldownMs = caster.setSkillCooldown(skill.ID, extra);
    if (cooldownMs <= 0) return;
    const field = this._fight_field;
    const remaining = cooldownMs - extra;
    field.recordSkillCoolDown(caster, skill.ID, remaining, extra);
    notifyView("SkillCooldown", caster._unit_id, skill.ID, remaining, extra, field);
  }

  private setTimer(due: number) {
    this._timer_handler = createTimeOutHandler(this._fight_field._event_manager, due, this, (attack) =>
      attack.onAttackTimer(),
    );
  }

  private stopTimer() {
    this._timer_handler?.close();
    this._timer_handler = null;
  }

  private onAttackTimer() {
    this._timer_handler = null;
    const caster = this._fight_field.getFightUnit(this._src_unit_id);
    const skill = this._u_skill?.getSkillData();
    if (!caster || !skill) this.closeUnitAttack();
    else if (this._attack_state === ATTACKSTATE_PREPARE) this.runStage(skill, caster);
    else if (this._attack_state === ATTACKSTATE_DOATTACK) this.runEndActions(skill, caster);
    else if (this._attack_state === ATTACKSTATE_END) {
      this._skill_context._damage_context.clear();
      this.closeUnitAttack();
    }
    return 0;
  }

  private runStage(skill: SkillDataConfig, caster: battle.FightUnit) {
    const field = this._fight_field;
    const context = this._skill_context;
    const aimedId = this._dest_unit_id;
    const hits: battle.DamageInfo[] = [];
    if (!this.doAttack(caster, hits)) return this.closeUnitAttack();
    context._damage_context._stage_id++;
    this._attack_count--;
    if (hits.length > 0)
      field.recordAttackDamages(this._attack_id, caster._unit_id, this.getOriginId(), hits);
    this._dest_unit_id = aimedId;
    context._dest_unit_id = aimedId;
    const now = field.getFiedTime();
    if (this._attack_count > 0) return this.setTimer(now + this._attack_interval);
    this.raiseDamagedEnd(skill, caster);
    this._attack_state = ATTACKSTATE_DOATTACK;
    this.setTimer(now >= this._end_time ? now + 1 : this._end_time);
  }

  private raiseDamagedEnd(skill: SkillDataConfig, caster: battle.FightUnit) {
    const isState = this._skill_context._context_type === EContextType.EContextType_State;
    const isPlain = caster.isNormalAttack(skill.ID) || caster.isPartnerAttack(skill.ID);
    const event = new GameEvent(
      EEventType.EEventType_DamagedEnd,
      caster._unit_id,
      isState ? 2 : isPlain ? 0 : 1,
    );
    const data = this._fight_field._event_manager.raiseEvent(event);
    data?.setInt32(0, isState ? 0 : skill.ID);
    data?.setFloat64(4, this._skill_context._damage_sum);
  }

  private runEndActions(skill: SkillDataConfig, caster: battle.FightUnit) {
    const field = this._fight_field;
    const context = this._skill_context;
    const record = context._damage_context;
    this._attack_state = ATTACKSTATE_END;
    this.setTimer(field.getFiedTime() + 1);
    record.clear();
    for (const action of skill._attack_end_actions)
      action.doSkillAction(caster, context, this._action_params);
    if (!hasDamage(record)) return;
    record._stage_id = 0;
    const origin = context.getTriggerContext();
    const originId = origin && origin._dest_unit_id === this._dest_unit_id ? origin._context_id : 0;
    field.recordAttackDamage(this._attack_id, caster._unit_id, originId, record);
    record._stage_id = 1;
  }

  private hitOne(skill: SkillDataConfig, caster: battle.FightUnit, hits: battle.DamageInfo[]) {
    const target = this._fight_field.fectchTarget(caster, this._dest_unit_id, skill.Aggression);
    if (!target) return false;
    this._dest_unit_id = target._unit_id;
    this._skill_context._target_count = 1;
    // Use the record itself, not a copy, because it is recorded with the number of the next stage.
    if (this.hit(skill, caster, target)) hits.push(this._skill_context._damage_context);
    return true;
  }

  private hitArea(skill: SkillDataConfig, caster: battle.FightUnit, hits: battle.DamageInfo[]) {
    const field = this._fight_field;
    const found = new Map<number, battle.FightUnit>();
    if (skill._area_type === EAreaType.EAreaType_Line)
      field.fetchLineRangeTargets(
        skill.Aggression,
        this._target_pos,
        this._area_param,
        skill.TargetMax,
        caster,
        found,
      );
    this._skill_context._target_count = found.size;
    let targetsLeft = skill.TargetMax > 0 ? skill.TargetMax : Number.POSITIVE_INFINITY;
    for (const target of [...found.values()].sort((a, b) => a._unit_id - b._unit_id)) {
      if (targetsLeft <= 0) break;
      if (skill.Aggression > 0 && !field.isEnemy(caster, target)) continue;
      if (skill.Aggression < 0 && !field.isFriend(caster, target)) continue;
      if (!this.hit(skill, caster, target)) continue;
      hits.push(new DamageInfo(this._skill_context._damage_context));
      targetsLeft--;
    }
    return true;
  }

  private hit(skill: SkillDataConfig, caster: battle.FightUnit, target: battle.FightUnit) {
    const context = this._skill_context;
    context._dest_unit_id = target._unit_id;
    context._damage_context.clearDamage();
    DamageCalc.calPreDamage(skill, caster, context, this._action_params);
    const raisesEvents = skill._cast_type === ECastType.ECastType_Normal;
    if (UnitAttack.doTargetAction(skill, target, context, raisesEvents, this._action_params) !== 0)
      return false;
    this._dmg_targets.push(target._unit_id);
    context._damage_context._target_id = target._unit_id;
    return true;
  }

  /** Applies the skill to one target. Returns 0 if the target could be hit, otherwise -1. */
  static doTargetAction(
    skill: SkillDataConfig,
    target: battle.FightUnit,
    context: battle.SkillActionContext,
    raisesEvents: boolean,
    params: battle.RunParams,
  ): number {
    const field = target._fight_field;
    const attacker = field.getFightUnit(context.getContextID(target._unit_id) || context._src_unit_id);
    if (!attacker) return FAILED;
    DamageCalc.doSkillEventRaise(skill, target, attacker, EEventType.EEventType_Attacked, context, true);
    DamageCalc.doSkillEventRaise(skill, attacker, target, EEventType.EEventType_PreDamage, context, true);
    const refused = checkTargetCondition(skill, target, context, params);
    if (refused !== 0) return refused;
    DamageCalc.calcDamage(skill, target, context, raisesEvents, params);
    return 0;
  }
}

function getEndTime({ PrepareTime, DamageTime }: SkillDataConfig, now: number) {
  return now + (PrepareTime > 0 ? PrepareTime + DamageTime : 1);
}

function isAreaHit({ _target_type: target, _area_type: area, TargetMax }: SkillDataConfig) {
  if (target === ETargetType.ETargetType_Targets) return TargetMax <= 0 || TargetMax > 1;
  return area !== EAreaType.EAreaType_None;
}
