import type { GameCollectionManager } from "#scripts/entity/collection_records";
import type { GuardHole } from "#scripts/entity/guard_records";
import { type ItemCount, parseItems } from "../tables/items";

/** Key in `GuardItem.Rules` of the rule for rolling random bonuses. Every guard has only this one. */
export const GUARD_RULE_ID = 1;

/** States of a hole, which contains one of a guard's random bonuses. */
export enum HoleState {
  Free = 0,
  /** Training doesn't change the bonus in this hole. */
  Locked = 1,
}

/** Returns the sum of all levels claimed in the collection book. It unlocks the guards. */
export function sumBookLevels({ EquipUnits, SkillUnits, PartnerUnits, WingUnits }: GameCollectionManager) {
  const units = [EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap((map) => map.values());
  return units.reduce((sum, { UnitLevel }) => sum + (UnitLevel || 0), 0);
}

export const isHoleLocked = ({ State }: GuardHole) => State === HoleState.Locked;

/**
 * Whether this is the last hole that isn't locked. It must stay free, so that training can change something.
 */
export const isLastFreeHole = (hole: GuardHole, holes: readonly GuardHole[]) =>
  !isHoleLocked(hole) && holes.filter((other) => !isHoleLocked(other)).length === 1;

/** Whether training has rolled a new bonus for a hole. It never replaces a locked bonus. */
export const hasNewBonus = (hole: GuardHole) => !isHoleLocked(hole) && Boolean(hole.NewAttr.AttrId);

/** Returns the cost of training. Each locked bonus adds the full cost once more. */
export function getTrainingCost(cost: string, lockedCount: number): ItemCount[] {
  return parseItems(cost).map(({ itemId, count }) => ({ itemId, count: count * (1 + lockedCount) }));
}
