import type * as battle from "#scripts/battle/facts/battle_types";

/** Who did how much in the fight under way, by unit id. A fight does not depend on it. */
export class FightStatistics {
  readonly damage = new Map<number, number>();
  readonly damageTaken = new Map<number, number>();
  readonly recovered = new Map<number, number>();

  constructor(readonly _fight_field: battle.FightField) {}

  recordDamage(attackerId: number, targetId: number, _context: battle.SkillActionContext, amount: number) {
    add(this.damage, attackerId, amount);
    add(this.damageTaken, targetId, amount);
  }

  recordRecoverHp(unitId: number, _context: battle.SkillActionContext, amount: number) {
    add(this.recovered, unitId, amount);
  }

  /** Unit ids are never used twice: without this an idle battle would count units of long ago. */
  clear() {
    this.damage.clear();
    this.damageTaken.clear();
    this.recovered.clear();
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
