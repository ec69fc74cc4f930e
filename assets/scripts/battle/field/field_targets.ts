import type * as battle from "#scripts/battle/facts/battle_types";
import { EDeathState } from "#scripts/battle/facts/fight_enum";
import { FieldRecord } from "./field_record";

/** Who can be aimed at. */
export abstract class FieldTargets extends FieldRecord {
  /**
   * Fills the lists with whom the unit sees, nearest first. Every unit looks around at every tick, so nothing is made
   * for it: cleared lists would have to grow anew each time.
   */
  selectTargets(unit: battle.FightUnit, enemies: battle.FightUnit[], friends: battle.FightUnit[]) {
    const sight = unit.getUnitData()?.AiRaduis ?? -1;
    const position = unit._cur_pos;
    let enemyCount = 0;
    let friendCount = 0;
    for (const other of this._units.values()) {
      if (other === unit || other._corp_id <= 0 || !other._started) continue;
      const distance = Math.abs(other._cur_pos - position);
      if (distance > sight || !isTarget(other)) continue;
      if (this.isEnemy(unit, other)) insert(enemies, enemyDistances, enemyCount++, other, distance);
      else insert(friends, friendDistances, friendCount++, other, distance);
    }
    enemies.length = enemyCount;
    friends.length = friendCount;
  }

  /** Finds units of one side around a position, the dead included. A limit below 0 takes them all. */
  fetchLineRangeTargets(
    aggression: number,
    position: number,
    range: number,
    limit: number,
    attacker: battle.FightUnit,
    found: Map<number, battle.FightUnit>,
  ) {
    const own = attacker._corp_id - 1;
    const side = this._corp_units[aggression > 0 ? 1 - own : own];
    if (!side) return;
    let left = limit;
    for (const [id, unit] of side) {
      if (left === 0) return;
      if (!isTarget(unit) || Math.abs(unit._cur_pos - position) > range) continue;
      found.set(id, unit);
      left--;
    }
  }

  /** The preferred unit while it lives, otherwise the nearest living one that the unit's controller sees. */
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
}

const isTarget = (unit: battle.FightUnit) => !unit.isPartner() && !unit.isAssistor() && !unit.isActor();

/** How far the units of a list are that is being filled, in its order. */
const enemyDistances: number[] = [];
const friendDistances: number[] = [];

/** Of those that are equally far the first one stays ahead. */
function insert(
  units: battle.FightUnit[],
  distances: number[],
  count: number,
  unit: battle.FightUnit,
  distance: number,
) {
  let place = count;
  for (; place > 0 && distances[place - 1] > distance; place--) {
    units[place] = units[place - 1];
    distances[place] = distances[place - 1];
  }
  units[place] = unit;
  distances[place] = distance;
}
