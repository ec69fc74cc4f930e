import type * as battle from "#scripts/battle/definitions/battle_types";
import type { EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";

/** Statistics of a gloop in a fight. */
export interface GloopStats {
  side: number;
  gloopId: number;
  role: EUnitResponsibility;
  damageDealt: number;
  damageTaken: number;
  healedHealth: number;
}

/** Statistics of a fight by gloop. Damage absorbed by shields counts, actions of pets don't. */
export class DamageList {
  private readonly byUnit = new Map<number, GloopStats>();

  addUnit(unit: battle.FightUnit) {
    if (!unit.isPlayer() || unit.isActor() || this.byUnit.has(unit._unit_id)) return;
    const side = unit._corp_id;
    const gloopId = unit._unit_sid;
    const role = unit._respossibility;
    this.byUnit.set(unit._unit_id, { side, gloopId, role, damageDealt: 0, damageTaken: 0, healedHealth: 0 });
  }

  addDamage(attackerId: number, targetId: number, amount: number) {
    const attacker = this.byUnit.get(attackerId);
    const target = this.byUnit.get(targetId);
    if (attacker) attacker.damageDealt += amount;
    if (target) target.damageTaken += amount;
  }

  addHealing(sourceId: number, amount: number) {
    const source = this.byUnit.get(sourceId);
    if (source) source.healedHealth += amount;
  }

  /** Returns the statistics of a side's gloops, in the order in which they entered. */
  getStats(side: number) {
    return [...this.byUnit.values()].filter((stats) => stats.side === side);
  }
}
