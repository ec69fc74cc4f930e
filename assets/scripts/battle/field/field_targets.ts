import type * as battle from "#scripts/battle/definitions/battle_types";
import { EDeathState } from "#scripts/battle/definitions/fight_enum";
import { FieldRecord } from "./field_record";

export abstract class FieldTargets extends FieldRecord {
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
}

const isTarget = (unit: battle.FightUnit) => !unit.isPartner() && !unit.isAssistor() && !unit.isActor();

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
