import type * as battle from "./battle_types";
import { FieldRecord } from "./field_record";
import { EDeathState } from "./fight_enum";

/** Who can be aimed at. */
export abstract class FieldTargets extends FieldRecord {
  /** Adds whom the unit sees to the lists, nearest first. */
  selectTargets(unit: battle.FightUnit, enemies: battle.FightUnit[], friends: battle.FightUnit[]) {
    const sight = unit.getUnitData()?.AiRaduis;
    if (sight === undefined) return;
    const position = unit._cur_pos;
    sortKnown(enemies, enemyDistances, position);
    sortKnown(friends, friendDistances, position);
    for (const other of this._units.values()) {
      if (other === unit || other._corp_id <= 0 || !other._started) continue;
      const distance = Math.abs(other._cur_pos - position);
      if (distance > sight || !isTarget(other)) continue;
      if (this.isEnemy(unit, other)) insert(enemies, enemyDistances, enemies.length, other, distance);
      else insert(friends, friendDistances, friends.length, other, distance);
    }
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

/*
 * Every unit looks around at every tick: this costs more than anything else in a fight. So each distance is reckoned
 * once, and kept here in the order of its list.
 */
const enemyDistances: number[] = [];
const friendDistances: number[] = [];

/** Of those that are equally far the one that was there first stays ahead. */
function insert(
  units: battle.FightUnit[],
  distances: number[],
  end: number,
  unit: battle.FightUnit,
  distance: number,
) {
  let place = end;
  for (; place > 0 && distances[place - 1] > distance; place--) {
    units[place] = units[place - 1];
    distances[place] = distances[place - 1];
  }
  units[place] = unit;
  distances[place] = distance;
}

function sortKnown(units: battle.FightUnit[], distances: number[], position: number) {
  for (let i = 0; i < units.length; i++)
    insert(units, distances, i, units[i], Math.abs(units[i]._cur_pos - position));
}
