import { notifyView } from "#scripts/battle/client/client_callback";
import type { SkillDataConfig } from "#scripts/battle/definitions/battle_rows";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { WALKING } from "#scripts/battle/definitions/fight_const";
import { EUnitType } from "#scripts/battle/definitions/skill_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightUnitSkills } from "./fight_unit_skills";

type Unit = battle.FightUnit;

const MIN_SPEED = 0.1;
/** Initial value of `_min_distance`, longer than any field. */
const UNKNOWN_DISTANCE = 10_000;
const COIN_CAVE_REACH = 5;
const OWN_SIDE = AppConst.CorpType.Self;

enum Step {
  free = 0,
  blocked = 1,
  arrived = 2,
}

/** A unit's position on the field: walking, attack range and being pushed back. */
export class FightUnitWalk extends FightUnitSkills {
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

  beginMove(this: Unit, direction: number, toEnd: number): number {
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

  updateMove(this: Unit, now: number): number {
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

  tryMove(this: Unit, position: number): number {
    const movesForward = this._move_dir > 0;
    const movesBackward = this._move_dir < 0;
    if (position <= 0) {
      if (this._corp_id !== OWN_SIDE) return Step.arrived;
      if (movesBackward) return Step.blocked;
    }
    if (position >= getFieldSize(this)) {
      if (this._corp_id === OWN_SIDE) return Step.arrived;
      if (movesForward) return Step.blocked;
    }
    if (this._end_pos === -1) return Step.free;
    const isPast = (movesForward && position > this._end_pos) || (movesBackward && position < this._end_pos);
    return isPast ? Step.blocked : Step.free;
  }

  /** Returns the range of the unit's melee attacks. The first call returns `_min_distance` instead. */
  getAttackDistance(this: Unit): number {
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

  getMinDistance(this: Unit): number {
    let distance = this.getUnitData()?.AiRaduis ?? 0;
    for (const skill of this._attack_skills) {
      const row = skill.getSkillData();
      if (row) distance = Math.min(distance, this.getModifiedFireRange(row));
    }
    this._min_distance = distance;
    return distance;
  }

  getModifiedFireRange(this: Unit, skill: SkillDataConfig): number {
    return ((this._props.AttackRangeProp || 0) + 1) * skill.FireRange;
  }

  /**
   * Pushes the unit back. Mode 0: at most to where its side starts, mode 1: at most to its end of the field,
   * mode 2: without limit. Side 2 has its end at half the field's size.
   */
  handleBeatBack(this: Unit, contextId: number, distance: number, time: number, mode = 0) {
    if (!(distance > 0)) return;
    const isSide1 = this._corp_id === OWN_SIDE;
    const push = isSide1 ? -1 : 1;
    let remainingDistance = distance;
    if (mode !== 2) {
      const half = getFieldSize(this) / 2;
      const born = getStage(this)?.BornPos ?? 0;
      const limit = mode === 0 ? (isSide1 ? born : half - born) : isSide1 ? 0 : half;
      remainingDistance = Math.min(distance, push * (limit - this._cur_pos));
      if (remainingDistance <= 0) return;
    }
    this._cur_pos += push * remainingDistance;
    const { _unit_id, _fight_field } = this;
    const shortened = (time * remainingDistance) / distance;
    _fight_field.recordBeatBack(this, contextId, push * remainingDistance, shortened);
    notifyView("BeatBack", _unit_id, contextId, push * remainingDistance, shortened, _fight_field);
  }

  getUnitData(this: Unit) {
    return ConfigLoad.UnitData.getDataById(this._unit_sid);
  }
}

const getStage = (unit: Unit) => unit._fight_field._fight_controller?.getFieldStateData();
const getFieldSize = (unit: Unit) => getStage(unit)?.FightSize ?? 0;

/** Reports the movement of the unit and its pets. */
export function reportWalk(unit: Unit, direction: number) {
  const field = unit._fight_field;
  const now = field.getFiedTime();
  const time = field._start_time && now >= field._start_time ? now - field._start_time : 0;
  const partners = unit.isPlayer() && !unit.isPartner() ? (unit._unit_controller?._partner_list ?? []) : [];
  for (const walker of [unit, ...partners]) {
    if (!walker) continue;
    const movement = [walker._cur_pos, unit._end_pos, walker._props.MoveSpeed] as const;
    field.recordFightUnitMove(walker, direction, unit._end_pos);
    notifyView("fightUnitMove", field._fight_id, walker._unit_id, direction, time, ...movement, field);
  }
}
