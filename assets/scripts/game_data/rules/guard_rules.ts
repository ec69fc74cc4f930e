import type { GameCollectionManager } from "#scripts/entity/collection_records";
import type { GuardHole } from "#scripts/entity/guard_records";
import { type ItemCount, parseItems } from "../tables/items";

/** The rule that a guard's gifts are rolled by; each has one. */
export const GUARD_RULE = 1;

/** States of a hole. */
export enum HoleState {
  Free = 0,
  /** Training leaves its gift alone. */
  Kept = 1,
}

/** All levels that the player has taken in the collection book: they bring the guards. */
export function bookLevel({ EquipUnits, SkillUnits, PartnerUnits, WingUnits }: GameCollectionManager) {
  const units = [EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap((map) => map.values());
  return units.reduce((sum, { UnitLevel }) => sum + (UnitLevel || 0), 0);
}

export const isKept = ({ State }: GuardHole) => State === HoleState.Kept;

/** Training needs something to change: of a guard's gifts, one is always free. */
export const isLastFree = (hole: GuardHole, holes: readonly GuardHole[]) =>
  !isKept(hole) && holes.filter((other) => !isKept(other)).length === 1;

/** A new gift never takes the place of one that is kept. */
export const hasNewGift = (hole: GuardHole) => !isKept(hole) && Boolean(hole.NewAttr.AttrId);

/** Each gift that is kept costs as much as the training itself. */
export function trainingCost(cost: string, kept: number): ItemCount[] {
  return parseItems(cost).map(({ itemId, count }) => ({ itemId, count: count * (1 + kept) }));
}
