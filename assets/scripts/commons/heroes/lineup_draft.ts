import { GameDataRole } from "./gamedata_role";

/** Strongest first. */
const QUALITIES = ["SSS", "SS", "S", "A"];

const getQualityRank = (id: number) => QUALITIES.indexOf(GameDataRole.getQuality(id));

const getSkillLevel = (id: number) => GameDataRole.getCurrentSkillLevel(id) ?? 0;

/**
 * Strongest first. The level of a gloop's own skill matters most in a fight, then quality, stars and level.
 */
function compareStrength(a: number, b: number) {
  const [first, second] = [a, b].map((id) => GameDataRole.getRoleOwnDataById(id));
  return (
    getSkillLevel(b) - getSkillLevel(a) ||
    getQualityRank(a) - getQualityRank(b) ||
    (second?.Star ?? 0) - (first?.Star ?? 0) ||
    (second?.Level ?? 0) - (first?.Level ?? 0) ||
    a - b
  );
}

/** The player's gloops, strongest first. */
export function getOwnGloops() {
  return GameDataRole.getOwnRoles()
    .filter((id) => GameDataRole.getRoleCfgDataById(id))
    .sort(compareStrength);
}

export interface DraftRules {
  /** Slots that can hold a gloop, in the order in which they are filled. */
  slots: readonly number[];
  /** Slots whose gloops the player can't change. */
  fixedSlots?: readonly number[];
  /** Whether gloops after an empty slot move up when the line-up is saved. */
  closesGaps?: boolean;
}

/** A line-up that the player is editing. */
export class LineupDraft {
  /** Gloop IDs by slot, 0 for an empty slot. */
  readonly ids: number[];

  constructor(
    private readonly saved: readonly number[],
    private readonly rules: DraftRules,
  ) {
    const usedSlots = [...rules.slots, ...(rules.fixedSlots ?? [])];
    const length = Math.max(saved.length, ...usedSlots.map((slot) => slot + 1));
    // Leave out gloops in slots that are no longer available.
    this.ids = Array.from({ length }, (_, slot) => (usedSlots.includes(slot) && saved[slot]) || 0);
  }

  /** Slots that the player can change. */
  get slots() {
    return this.rules.slots.filter((slot) => !this.rules.fixedSlots?.includes(slot));
  }

  /**
   * Removes a gloop from the line-up, or puts it into the next free slot. Returns false if no slot is free,
   * or if the gloop can't be removed.
   */
  toggle(id: number) {
    const slot = this.ids.indexOf(id);
    if (slot >= 0) return this.clear(slot);
    const freeSlot = this.slots.find((candidate) => !this.ids[candidate]);
    if (freeSlot === undefined) return false;
    this.ids[freeSlot] = id;
    return true;
  }

  clear(slot: number) {
    if (!this.slots.includes(slot)) return false;
    this.ids[slot] = 0;
    return true;
  }

  /** Fills the line-up with the strongest gloops: out of all gloops, or only out of the chosen ones. */
  optimize(includesAll: boolean) {
    const fixed = this.rules.fixedSlots?.map((slot) => this.ids[slot]) ?? [];
    const candidates = includesAll ? getOwnGloops() : [...this.chosenIds].sort(compareStrength);
    this.fillSlots(candidates.filter((id) => !fixed.includes(id)));
  }

  /** The line-up to save; empty if the player has chosen no gloop. */
  get result(): number[] {
    const { chosenIds } = this;
    if (chosenIds.length === 0) return [];
    if (this.rules.closesGaps) return chosenIds;
    const ids = [...this.ids];
    // Drop empty slots that the saved line-up doesn't have, so that an unchanged line-up is recognized.
    while (ids.length > this.saved.length && !ids.at(-1)) ids.pop();
    return ids;
  }

  private get chosenIds() {
    return this.slots.map((slot) => this.ids[slot]).filter(Boolean);
  }

  private fillSlots(gloops: readonly number[]) {
    this.slots.forEach((slot, index) => {
      this.ids[slot] = gloops[index] ?? 0;
    });
  }
}
