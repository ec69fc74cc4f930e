import type * as battle from "#scripts/battle/definitions/battle_types";
import { EFieldState } from "#scripts/battle/definitions/fight_enum";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import {
  type BattleHandler,
  type EventHandler,
  GameEventManager,
} from "#scripts/battle/skill_script/game_event_manager";
import { SkillEventMarker } from "#scripts/battle/unit/skill_event_marker";
import { FieldReport } from "./field_report";
import { GameRandom } from "./game_random";

/**
 * Value of `_fight_result` while there is no result yet. A field that waits for its next fight has -1000
 * instead.
 */
export const NO_RESULT = -100;

/**
 * Data of a field. Its maps must stay in ascending order of their IDs, because this order determines which
 * unit draws which random number.
 */
export abstract class FieldTables extends FieldReport {
  /** Kind of fight, or the dungeon's ID. */
  _fight_id = 0;
  _fight_level = 0;
  _field_state = EFieldState.EFieldState_None;
  /** The side that has won, 1 or 2. Below 0: no result yet. */
  _fight_result = NO_RESULT;
  readonly _rand: GameRandom;
  /** Timers and events of this field only. */
  readonly _event_manager = new GameEventManager();
  readonly _event_mark: battle.SkillEventMarker = new SkillEventMarker();
  _units = new Map<number, battle.FightUnit>();
  _corp_units: [Map<number, battle.FightUnit>, Map<number, battle.FightUnit>] = [new Map(), new Map()];
  _unit_counts: [number, number] = [0, 0];
  _corp_skills: [number[], number[]] = [[], []];
  readonly _controllers = new Map<number, battle.UnitController>();
  readonly _attacks = new Map<number, battle.UnitAttack>();
  _fight_controller: battle.FieldController | null = null;
  _unit_id_gen = 0;
  _controller_id_gen = 0;
  _attack_id_gen = 0;
  _begin_time = 0;
  _start_time = 0;
  _fight_time_duration = -1;
  _ent_next_state_time = 0;
  _update_handler: BattleHandler | null = null;
  _check_win_handler: BattleHandler | null = null;
  _handle_close_handler: BattleHandler | null = null;
  _damage_begin = false;
  /** Factors by property, for gloops in fights between players. */
  _prop_coefficients: Readonly<Record<string, number | undefined>> = {};

  constructor(
    seed: number,
    readonly _global_event_manager: GameEventManager,
  ) {
    super();
    this._rand = new GameRandom(seed);
    this._event_manager.initGameEventManager(
      this,
      (handler) => this.mirrorHandler(handler, "regEvent"),
      (handler) => this.mirrorHandler(handler, "unregEvent"),
    );
  }

  /**
   * This object, typed as a complete field. The field's code is split into a chain of classes, one per topic.
   */
  protected get asFightField() {
    return this as unknown as battle.FightField;
  }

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

  getFightType(): number | undefined {
    return this._fight_controller?.getFieldStateData()?.Type;
  }

  getFightUnit(unitId: number): battle.FightUnit | undefined {
    return this._units.get(unitId);
  }

  getUnitAttack(attackId: number): battle.UnitAttack | undefined {
    return this._attacks.get(attackId);
  }

  isEnemy(unit: battle.FightUnit, other: battle.FightUnit): boolean {
    return unit._corp_id !== other._corp_id;
  }

  isFriend(unit: battle.FightUnit, other: battle.FightUnit): boolean {
    return !this.isEnemy(unit, other);
  }

  checkMapDistance(unit: battle.FightUnit, other: battle.FightUnit, range: number): boolean {
    return Math.abs(unit._cur_pos - other._cur_pos) <= range;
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
}
