import type * as battle from "#scripts/battle/definitions/battle_types";

/** Statistics of the current fight, by unit ID. The fight doesn't depend on them. */
export class FightStatistics {
  readonly damage = new Map<number, number>();
  readonly damageTaken = new Map<number, number>();
  readonly recoveredHealth = new Map<number, number>();

  constructor(readonly _fight_field: battle.FightField) {}

  recordDamage(attackerId: number, targetId: number, _context: battle.SkillActionContext, amount: number) {
    add(this.damage, attackerId, amount);
    add(this.damageTaken, targetId, amount);
  }

  recordRecoverHp(unitId: number, _context: battle.SkillActionContext, amount: number) {
    add(this.recoveredHealth, unitId, amount);
  }

  /**
   * Removes all entries. Unit IDs are never reused, so the main line would otherwise keep those of all former
   * units.
   */
  clear() {
    this.damage.clear();
    this.damageTaken.clear();
    this.recoveredHealth.clear();
  }
}

function add(sums: Map<number, number>, unitId: number, amount: number) {
  sums.set(unitId, (sums.get(unitId) ?? 0) + amount);
}

export const FightStatisticsHelper = {
  recordDamage(
    field: battle.FightField,
    attackerId: number,
    targetId: number,
    context: battle.SkillActionContext,
    amount: number,
  ) {
    field.getFightStatistics().recordDamage(attackerId, targetId, context, amount);
  },

  recordRecoverHp(
    field: battle.FightField,
    unitId: number,
    context: battle.SkillActionContext,
    amount: number,
  ) {
    field.getFightStatistics().recordRecoverHp(unitId, context, amount);
  },
};
