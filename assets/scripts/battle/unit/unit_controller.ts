import type { FightingPlayer } from "#scripts/battle/client/client_base";
import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { ECtrlState, EFieldState } from "#scripts/battle/definitions/fight_enum";
import { EContextType, EControlFlag, ETargetType } from "#scripts/battle/definitions/skill_enum";
import { type BattleHandler, createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { AppConst } from "#scripts/protocol/app_const";
import { getMonsterProps } from "./monster_props";
import { SkillEventMarker } from "./skill_event_marker";

const THINK_INTERVAL_MS = 100;
/**
 * Number of decisions for which a tapped skill waits for a target in range. The gloop may still be walking.
 */
const MAX_TAP_DECISIONS = 30;

/**
 * Decides for a unit and then for its pets, once per tick of the field. Each one that is free uses the first
 * ready skill with a target in range, or else the basic attack. A unit that is too far away from its enemies
 * walks. If the player has turned off automatic skills, their gloop only uses the basic attack and tapped
 * skills.
 */
export class UnitController {
  _controller_id = 0;
  _unit: battle.FightUnit | null = null;
  /** The unit's pets by slot, from 0 to 4. */
  _partner_list: (battle.FightUnit | null)[] = [null, null, null, null, null];
  _event_marker: battle.SkillEventMarker | null = null;
  /** Nearest first. */
  _ai_enemies: battle.FightUnit[] = [];
  _ai_friends: battle.FightUnit[] = [];
  _controller_state = ECtrlState.ECtrlState_Idle;

  private readonly context = new SkillActionContext();
  private decisionTimer: BattleHandler | null = null;
  private hasEntered = false;
  private tappedSkill = 0;
  private tapDecisionsLeft = 0;

  constructor(private readonly field: battle.FightField) {}

  initUnitController() {
    this._event_marker = new SkillEventMarker();
    this._event_marker.initEventMarker(this.field._event_manager);
  }

  /** Sets the properties of a monster. */
  updateFightProp() {
    const unit = this._unit;
    unit?.initFightProp(getMonsterProps(this.field, unit._unit_sid));
  }

  move(now: number) {
    this._unit?.updateMove(now);
    for (const partner of this._partner_list) {
      if (partner) partner._cur_pos = partner.getParnterPos(partner._partner_idx);
    }
  }

  stopMove(stop: number, _second = 0, isAnnounced = true) {
    const unit = this._unit;
    if (!unit?._is_move) return;
    unit._is_move = 0;
    if (this._controller_state === ECtrlState.ECtrlState_Move) {
      this._controller_state = ECtrlState.ECtrlState_Idle;
    }
    if (!isAnnounced) return;
    for (const walker of [unit, ...this._partner_list]) {
      if (!walker) continue;
      const { _unit_id, _cur_pos } = walker;
      this.field.recordUnitStopMove(walker, stop);
      notifyView("fightUnitStopMove", _unit_id, stop, _cur_pos, this.field);
    }
  }

  /** Resets the controller for a new stage. A skill tapped by the player is kept. */
  refreshState() {
    this.forgetTargets();
    this._controller_state = ECtrlState.ECtrlState_Idle;
    if (!this._unit) return;
    this._unit._pos_to_end = false;
    this._unit._end_pos = -1;
  }

  /**
   * Stores a skill tapped by the player, which the unit uses once a target is in range. The unit drops it
   * after a while, or immediately if the skill is cooling down.
   */
  manualUseSkill(skill: battle.UnitSkill | number) {
    this.tappedSkill = typeof skill === "number" ? skill : skill._skill_sid;
    this.tapDecisionsLeft = MAX_TAP_DECISIONS;
  }

  destroy() {
    this.decisionTimer?.close();
    this.decisionTimer = null;
    this.forgetTargets();
  }

  /**
   * Makes the first decision at the next tick, when all units have started and a substitute has its skills.
   */
  _start() {
    this.hasEntered = false;
    this.scheduleDecision();
  }

  _think() {
    const unit = this._unit;
    if (!unit || this.field._field_state !== EFieldState.EFieldState_Running) return;
    // Schedule the next decision first, so that an error below doesn't stop the unit for good.
    this.scheduleDecision();
    if (!this.hasEntered) this.enter(unit);
    if (!unit.isAlive()) return;

    this.forgetTargets();
    this.field.selectTargets(unit, this._ai_enemies, this._ai_friends);
    const now = this.field.getFiedTime();
    if (now >= unit._next_attack_time) this.decide(unit);
    for (const partner of this._partner_list) {
      if (partner?.isAlive() && now >= partner._next_attack_time) this.attack(partner);
    }
  }

  private forgetTargets() {
    this._ai_enemies.length = 0;
    this._ai_friends.length = 0;
  }

  private scheduleDecision() {
    this.decisionTimer?.close();
    const due = this.field.getFiedTime() + THINK_INTERVAL_MS;
    this.decisionTimer = createTimeOutHandler(this.field._event_manager, due, this, aiThinkHandler);
  }

  private enter(unit: battle.FightUnit) {
    this.hasEntered = true;
    // Call `getAttackDistance` once in advance, because the first call doesn't return the real distance yet.
    unit.getAttackDistance();
    unit.initPassiveSkill();
    for (const partner of this._partner_list) partner?.initPassiveSkill();
    unit.raiseEnterFight();
  }

  private decide(unit: battle.FightUnit) {
    if (this.useTappedSkill(unit)) return;
    const enemy = this._ai_enemies.find(canBeTargeted);
    // Without melee attacks, the attack distance is 0, so use the shortest range of all skills.
    const isClose =
      !!enemy && getDistance(unit, enemy) <= (unit.getAttackDistance() || unit.getMinDistance());
    if (isClose && usesSkillsAutomatically(unit)) {
      if (
        this.useFirstReadySkill(unit, unit._self_skills) ||
        this.useFirstReadySkill(unit, unit._defence_skills)
      )
        return;
    }
    if (enemy && this.attack(unit)) return;
    if (isClose) this.stopMove(0);
    else this.walk(unit);
  }

  private useTappedSkill(unit: battle.FightUnit) {
    if (!this.tappedSkill) return false;
    const skill = unit.getUnitSkill(this.tappedSkill);
    const isUsed = !!skill && this.tryToUse(unit, skill);
    const isWaiting =
      !!skill && !isUsed && !unit.isSkillCooldown(skill._skill_sid) && --this.tapDecisionsLeft > 0;
    if (!isWaiting) this.tappedSkill = 0;
    return isUsed;
  }

  private attack(unit: battle.FightUnit) {
    const basicAttack = unit.isPlayer()
      ? unit.findSkill(AppConst.PlayerNormalAttckId)
      : unit._attack_skills[0];
    if (usesSkillsAutomatically(unit)) {
      for (const skill of unit._attack_skills)
        if (skill !== basicAttack && this.tryToUse(unit, skill)) return true;
    }
    return !!basicAttack && this.tryToUse(unit, basicAttack);
  }

  private useFirstReadySkill(unit: battle.FightUnit, skills: readonly battle.UnitSkill[]) {
    for (const skill of skills) if (this.tryToUse(unit, skill)) return true;
    return false;
  }

  private walk(unit: battle.FightUnit) {
    if (unit._is_move || unit.checkControlFlag(EControlFlag.EControlFlag_NotMove)) return;
    const isWalking = unit.beginMove(unit._move_dir, 1) === 0;
    this._controller_state = isWalking ? ECtrlState.ECtrlState_Move : ECtrlState.ECtrlState_Idle;
  }

  private tryToUse(unit: battle.FightUnit, skill: battle.UnitSkill) {
    if (unit.isSkillCooldown(skill._skill_sid)) return false;
    const row = skill.getSkillData();
    const target = row && canUse(unit, row) ? this.findTarget(unit, row) : undefined;
    return !!target && this.cast(unit, skill, target);
  }

  private findTarget(unit: battle.FightUnit, skill: SkillDataConfig) {
    if (skill._target_type === ETargetType.ETargetType_Self) return unit;
    const isMelee = skill.AttackKind === "near" && unit === this._unit;
    const reach = isMelee ? unit.getAttackDistance() : unit.getModifiedFireRange(skill);
    const isInReach = (other: battle.FightUnit) =>
      canBeTargeted(other) && (skill.FireRange <= 0 || getDistance(unit, other) <= reach);
    return skill.Aggression > 0
      ? this._ai_enemies.find(isInReach)
      : (this._ai_friends.find(isInReach) ?? unit);
  }

  private cast(unit: battle.FightUnit, skill: battle.UnitSkill, target: battle.FightUnit) {
    const before = this._controller_state;
    // Set the state before the attack, because skills triggered by the attack check whether their unit is
    // fighting.
    if (unit === this._unit && target !== unit) this._controller_state = ECtrlState.ECtrlState_Attack;
    this.context.reset(
      this.field,
      unit._unit_id,
      EContextType.EContextType_Skill,
      skill._skill_sid,
      target._unit_id,
      target._cur_pos,
    );
    const hasStarted = unit.skillAttack(skill, this.context) === 0;
    this.context.close();
    if (hasStarted) unit._first_attack = 1;
    else this._controller_state = before;
    return hasStarted;
  }
}

const getDistance = (unit: battle.FightUnit, other: battle.FightUnit) =>
  Math.abs(unit._cur_pos - other._cur_pos);

function canBeTargeted(unit: battle.FightUnit) {
  return unit.isAlive() && !unit.checkControlFlag(EControlFlag.EControlFlag_NotFightUnit);
}

/** Whether the unit uses skills by itself. Only a player can turn this off. */
function usesSkillsAutomatically(unit: battle.FightUnit) {
  return !unit.isPlayer() || !!(unit._player as FightingPlayer)._auto_skill;
}

/**
 * Whether the unit may use a skill. Checked in advance, because a refused attack is reported and uses up an
 * attack ID.
 */
function canUse(unit: battle.FightUnit, skill: SkillDataConfig) {
  const isBasicAttack = !unit.isPlayer() || unit.isNormalAttack(skill.ID);
  return isBasicAttack ? unit.canDefaultAttack() : unit.canSkillAttack(skill);
}

/** Makes a decision when a timer calls it. Without a timer, it starts the series of decisions. */
export function aiThinkHandler(controller: UnitController, timer: BattleHandler | null = null) {
  if (timer) controller._think();
  else controller._start();
  return 0;
}
