import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { SHIELD_SKILL_ID } from "#scripts/battle/definitions/fight_const";
import {
  ECastType,
  EContextType,
  EControlFlag,
  ETargetType,
  SkillEffectName,
} from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { SkillHandlerContainer } from "#scripts/battle/skill_script/skill_handler_container";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightUnitStates } from "./fight_unit_states";
import { getGloopSelfSkillId, getGloopSkill, getGloopWingSkills, getSeniorWingKey } from "./gloop_skills";
import { getModifiedFightProp, getSkillEffect } from "./modified_props";
import { getStateDurations } from "./state_times";
import { UnitSkill } from "./unit_skill";

type Unit = battle.FightUnit;

const MAX_SKILLS = 64;
/** Replaces an invalid cooldown factor. It is so high that the skill won't be ready again in any fight. */
const BLOCKING_COOLDOWN_FACTOR = 9_999_999;
const { PlayerNormalAttckId, ParternNormalAttckId } = AppConst;

/** A unit's skills and their cooldowns. */
export class FightUnitSkills extends FightUnitStates {
  static getGloopSkill = getGloopSkill;
  static getGloopSelfSkillId = getGloopSelfSkillId;
  static getGloopWingSkills = getGloopWingSkills;

  _unit_skill: (battle.UnitSkill | null)[] = new Array(MAX_SKILLS).fill(null);
  _attack_skills: battle.UnitSkill[] = [];
  _self_skills: battle.UnitSkill[] = [];
  _defence_skills: battle.UnitSkill[] = [];
  _state_skills: battle.UnitSkill[] = [];
  /** Field time at which each skill is ready again, by skill ID. */
  _skill_cooldowns = new Map<number, number>();
  _self_skill_id = 0;
  _skill_handler: battle.SkillHandlerContainer = new SkillHandlerContainer();

  // Learning

  /**
   * Learns a skill in a slot; -1: in the first free one. With `runsOnce`, a passive skill runs now and never
   * again.
   */
  learnSkill(
    this: Unit,
    slot: number,
    skill: battle.UnitSkill,
    beginCooldown: number,
    runsOnce = false,
  ): number {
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
      if (canRun(this) && !runPassive(this, skill, row)) this._unit_skill[index] = null;
    }
    return 0;
  }

  removeSkill(this: Unit, slot: number) {
    const skill = this._unit_skill[slot];
    if (!skill) return;
    const row = skill.getSkillData();
    if (row && row._cast_type === ECastType.ECastType_Passive) {
      if (!canRun(this)) return;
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

  /** Runs the passive skills whose conditions weren't met when they were learned. */
  initPassiveSkill(this: Unit): number {
    if (!canRun(this)) return 0;
    for (const skill of [...this._state_skills]) {
      const row = skill.getSkillData();
      if (row && !skill._skill_init) runPassive(this, skill, row);
    }
    return 0;
  }

  /** Reruns passive skills whose states last a whole fight, because a shield, for example, may be used up. */
  renewLastingStates(this: Unit) {
    for (const skill of this._state_skills) {
      const row = skill.getSkillData();
      if (!row || !skill._skill_init || !getStateDurations(row).some((time) => time < 0)) continue;
      undoActions(this, skill, row);
      runPassive(this, skill, row);
    }
  }

  learnSelfSkill(this: Unit): boolean {
    const skills = this.getBlopSelfSkill(this._unit_sid);
    for (const skillId of skills) learnSkillById(this, skillId, 1, this.isInitSkill(skillId));
    return skills.length > 0;
  }

  learnWingSkill(this: Unit, gloopId = this._unit_sid): boolean {
    const skills = getGloopWingSkills(gloopId, this._player);
    for (const skillId of skills ?? []) learnOnce(this, skillId);
    return skills !== undefined;
  }

  learnSeniorWingSkill(this: Unit, gloopId = this._unit_sid): boolean {
    const group = Number(this._player?.WingsManager?.GloopToWing.get(gloopId)) || 0;
    const row = ConfigLoad.SeniorWingConfigData.getOne(getSeniorWingKey(this._player, group));
    if (row?.Skill) learnOnce(this, row.Skill);
    return row !== undefined;
  }

  learnMountSkill(this: Unit): boolean {
    for (const id of this._player?.MountMgr?.BattleSkillMountIds.values() ?? [])
      this.learnMountSkillBySeniorId(Number(id));
    return true;
  }

  learnMountSkillBySeniorId(this: Unit, seniorMountId: number): boolean {
    const skillId = ConfigLoad.SeniorMountConfigData.getOne(seniorMountId)?.Skill;
    if (!skillId) return false;
    learnSkillById(this, skillId, skillId % 100);
    return true;
  }

  learnInitSkill(this: Unit): boolean {
    const row = ConfigLoad.GloopHandBookData.getDataById(this._unit_sid);
    if (!row || !this._player?.GloopManager.get(this._unit_sid)) return false;
    if (row.selfInitSkill) learnSkillById(this, row.selfInitSkill, 1, true);
    return true;
  }

  learnDmgHandlerSkill(this: Unit): boolean {
    if (getModifiedFightProp(this, "DmgHandlerProp") <= 0) return false;
    learnSkillById(this, SHIELD_SKILL_ID, 1, true);
    return true;
  }

  // Queries

  getSelfSkillId(this: Unit, gloopId = this._unit_sid): number {
    return getGloopSelfSkillId(gloopId, this._player, this.isAssistor());
  }

  getSelfSkill(this: Unit, gloopId = this._unit_sid): number[] {
    return getGloopSkill(gloopId, this._player, this.isAssistor());
  }

  getBlopSelfSkill(this: Unit, gloopId: number): number[] {
    return this.isPlayer() ? this.getSelfSkill(gloopId) : [];
  }

  findSkill(skillId: number): battle.UnitSkill | undefined {
    return this._unit_skill.find((skill) => skill?._skill_sid === skillId) ?? undefined;
  }

  getUnitSkill(skillId: number): battle.UnitSkill | undefined {
    return this.findSkill(skillId);
  }

  findSkillByGroupId(group: number): battle.UnitSkill | undefined {
    return this._unit_skill.find((skill) => skill?._skill_group_id === group) ?? undefined;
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

  isInitSkill(this: Unit, skillId: number): boolean {
    const row = this.isPlayer() ? ConfigLoad.GloopHandBookData.getDataById(this._unit_sid) : undefined;
    return row !== undefined && skillId !== 0 && row.selfInitSkill === skillId;
  }

  /** Whether the skill comes from one of the player's equipped books. */
  isInSkillBagE(this: Unit, group: number): boolean {
    const books = this._player?.SkillManager?.WearSkillRecord;
    for (const bookId of books?.values() ?? [])
      if (bookId && ConfigLoad.SkillConfigData.getOne(Number(bookId))?.GroupID === group) return true;
    return false;
  }

  canSkillAttack(this: Unit, skill: SkillDataConfig): boolean {
    if (this.checkControlFlag(EControlFlag.EControlFlag_NotSkillAttack)) return false;
    const isOwn = this.isSelfSkill(skill.ID) || this.isInSkillBagE(skill.GroupID);
    return !isOwn || !this.checkControlFlag(EControlFlag.EControlFlag_NotGloopAndBagSkillAttack);
  }

  canDefaultAttack(this: Unit): boolean {
    return !this.checkControlFlag(EControlFlag.EControlFlag_NotAttack);
  }

  skillAttack(
    this: Unit,
    skill: battle.UnitSkill,
    context: battle.SkillActionContext,
    parentAttackId = 0,
  ): number {
    const attack = this._fight_field.createUnitAttack(context);
    this._attack_context_id = attack._attack_id;
    attack._parent_id = parentAttackId;
    return attack.prepareAttack(skill, skill._params);
  }

  // Cooldowns

  isSkillCooldown(this: Unit, skillId: number): boolean {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (!row) return true;
    if (row.CoolDown === 0) {
      if (this._corp_id === AppConst.CorpType.Self) this._fight_field.recordMinSkillCD(skillId, 0);
      return false;
    }
    return (this._skill_cooldowns.get(skillId) ?? 0) > this._fight_field.getFiedTime();
  }

  setSkillCooldown(this: Unit, skillId: number, extra: number): number {
    const row = ConfigLoad.SkillData.getDataById(skillId);
    if (!row || row.CoolDown === 0) return -1;
    const scaled = getScaledCooldown(this, row);
    const { per, abs } = getSkillEffect(this, row.GroupID, SkillEffectName.CoolDown);
    FightLog.d("skill_cooldown:", 1 + per, abs);
    let cooldownMs = Math.max((scaled + abs) * (1 + per) + extra, row.PrepareTime);
    if (cooldownMs < row.MinCD) {
      notifyView("Cheat", "skill_cd", cooldownMs);
      cooldownMs = row.MinCD;
    }
    FightLog.d("skill_cooldown", skillId, cooldownMs);
    this._skill_cooldowns.set(skillId, this._fight_field.getFiedTime() + cooldownMs);
    if (this._corp_id === AppConst.CorpType.Self) this._fight_field.recordMinSkillCD(skillId, cooldownMs);
    return cooldownMs;
  }

  changeSkillCooldown(this: Unit, skillId: number, seconds: number) {
    const ready = this._skill_cooldowns.get(skillId);
    const now = this._fight_field.getFiedTime();
    if (ready === undefined || ready < now) return;
    const change = Math.max(seconds * 1000, now - ready);
    this._skill_cooldowns.set(skillId, Math.max(0, ready + change));
    const { _unit_id, _fight_field } = this;
    _fight_field.recordChangeCD(this, skillId, change);
    notifyView("ChangeSkillCooldown", _unit_id, skillId, change, _fight_field);
  }

  clearSkillCooldown(this: Unit, skillId: number) {
    const ready = this._skill_cooldowns.get(skillId);
    const now = this._fight_field.getFiedTime();
    if (ready === undefined || ready < now) return;
    this._skill_cooldowns.set(skillId, now);
    this._fight_field.recordClearSkillCooldown(this, skillId);
    notifyView("ClearSkillCooldown", this._unit_id, skillId);
  }

  setBeginCoolDown(this: Unit, skill: SkillDataConfig, milliseconds: number) {
    if (milliseconds <= 0) return;
    const { _unit_id, _fight_field } = this;
    this._skill_cooldowns.set(skill.ID, _fight_field.getFiedTime() + milliseconds);
    _fight_field.recordSkillCoolDown(this, skill.ID, milliseconds, 0);
    notifyView("SkillCooldown", _unit_id, skill.ID, milliseconds, 0, _fight_field);
  }
}

const canRun = (unit: Unit) => Boolean(unit._fight_field && unit._unit_controller);

function getSkillList(unit: Unit, { Aggression, _target_type }: SkillDataConfig) {
  if (Aggression >= 0) return unit._attack_skills;
  return _target_type === ETargetType.ETargetType_Self ? unit._self_skills : unit._defence_skills;
}

function removeFrom(skills: battle.UnitSkill[], skill: battle.UnitSkill) {
  const index = skills.indexOf(skill);
  if (index >= 0) skills.splice(index, 1);
  return index >= 0;
}

function createContext(unit: Unit, skill: battle.UnitSkill) {
  const context = new SkillActionContext();
  const { EContextType_Skill } = EContextType;
  context.reset(unit._fight_field, unit._unit_id, EContextType_Skill, skill._skill_sid, unit._unit_id);
  skill.initSkillVariables(unit, context);
  return context;
}

/** Runs a passive skill. Returns false if one of its conditions isn't met. */
function runPassive(unit: Unit, skill: battle.UnitSkill, row: SkillDataConfig) {
  const context = createContext(unit, skill);
  const isDue = row._attacker_conditions.every((condition) =>
    condition.checkSkillCondition(unit, context, skill._params),
  );
  if (isDue) {
    for (const action of row._attack_actions) action.doSkillAction(unit, context, skill._params);
    // Mark the skill, so that the next check doesn't run it again.
    skill._skill_init = true;
  }
  context.close();
  return isDue;
}

/** Undoes a skill's actions. A passive skill that never ran has nothing to undo. */
function undoActions(unit: Unit, skill: battle.UnitSkill, row: SkillDataConfig) {
  if (row._cast_type === ECastType.ECastType_Passive && !skill._skill_init) return;
  const context = createContext(unit, skill);
  for (const action of row._attack_actions) action.undoSkillAction(unit, context, skill._params);
  context.close();
  skill._skill_init = false;
}

function learnSkillById(unit: Unit, skillId: number, level: number, runsOnce = false) {
  const skill = new UnitSkill(skillId, level);
  if (skill.getSkillData()) unit.learnSkill(-1, skill, 0, runsOnce);
}

/**
 * Learns a skill that the unit doesn't have yet. The same delta may equip a wing and add its senior wing, and
 * each of these teaches the senior wing's skill.
 */
function learnOnce(unit: Unit, skillId: number) {
  const hasSameId = ({ _skill_sid }: battle.UnitSkill) => _skill_sid === skillId;
  // Also search `_state_skills`, because a passive skill whose conditions aren't met yet has no slot.
  if (!unit.findSkill(skillId) && !unit._state_skills.some(hasSameId))
    learnSkillById(unit, skillId, skillId % 100);
}

/**
 * Returns the skill's cooldown in milliseconds. Attack speed shortens normal attacks, and `SkillCD` the
 * skills of equipped books.
 */
function getScaledCooldown(unit: Unit, row: SkillDataConfig) {
  const props = unit._props;
  let cooldownMs = row.CoolDown;
  const isAttack = unit.isNormalAttack(row.ID) || unit.isPartnerAttack(row.ID) || unit.isActor();
  if (isAttack) {
    const speed = (props.AttackSpeed || 1) * (unit.isPlayer() ? 1 : 1 + (props.PartnerAtkSpeed || 0));
    cooldownMs /= speed;
  }
  if (props.SkillCD < 0) {
    notifyView("Cheat", "skill_cd", props.SkillCD);
    const player = unit._player;
    const stored = player ? (getPlayerProp(player, "SkillCDProp")?.Value ?? 0) : 0;
    if (player) props.SkillCD = stored > 0 ? stored : BLOCKING_COOLDOWN_FACTOR;
  }
  return props.SkillCD && unit.isInSkillBagE(row.GroupID) ? cooldownMs * props.SkillCD : cooldownMs;
}
