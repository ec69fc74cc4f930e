import { GameDataRole } from "./gamedata_role";

/** From strong to weak. */
const QUALITIES = ["SSS", "SS", "S", "A"];

const rankOf = (id: number) => QUALITIES.indexOf(GameDataRole.getQuality(id));

const skillLevelOf = (id: number) => GameDataRole.getCurrentSkillLevel(id) ?? 0;

/** In a fight, what stars have made of a gloop's own skill counts most; then its quality, and other growth last. */
function compareStrength(a: number, b: number) {
  const [first, second] = [a, b].map((id) => GameDataRole.getRoleOwnDataById(id));
  return (
    skillLevelOf(b) - skillLevelOf(a) ||
    rankOf(a) - rankOf(b) ||
    (second?.Star ?? 0) - (first?.Star ?? 0) ||
    (second?.Level ?? 0) - (first?.Level ?? 0) ||
    a - b
  );
}

/** The player's gloops, the strongest first. */
export function ownGloops() {
  return GameDataRole.getOwnRoles()
    .filter((id) => GameDataRole.getRoleCfgDataById(id))
    .sort(compareStrength);
}

export interface DraftRules {
  /** Where gloops can stand, in the order in which places fill up. */
  places: readonly number[];
  /** Places that keep whoever stands there. */
  fixed?: readonly number[];
  /** Whoever stands behind an empty place moves up, once the line-up is saved. */
  closesGaps?: boolean;
}

/** A line-up while the player tries out who stands where. */
export class LineupDraft {
  /** Gloops by position, 0 where nobody stands. */
  readonly ids: number[];

  constructor(
    private readonly saved: readonly number[],
    private readonly rules: DraftRules,
  ) {
    const used = [...rules.places, ...(rules.fixed ?? [])];
    const length = Math.max(saved.length, ...used.map((place) => place + 1));
    // A place that was open before may be closed now.
    this.ids = Array.from({ length }, (_, place) => (used.includes(place) && saved[place]) || 0);
  }

  /** The places that the player decides about. */
  get places() {
    return this.rules.places.filter((place) => !this.rules.fixed?.includes(place));
  }

  /** Takes a gloop out, or lets it stand where the next place is free. False when there is none. */
  toggle(id: number) {
    const place = this.ids.indexOf(id);
    if (place >= 0) return this.clear(place);
    const free = this.places.find((candidate) => !this.ids[candidate]);
    if (free === undefined) return false;
    this.ids[free] = id;
    return true;
  }

  clear(place: number) {
    if (!this.places.includes(place)) return false;
    this.ids[place] = 0;
    return true;
  }

  /** Puts the strongest in front: out of all gloops, or of those chosen. */
  optimize(fromAll: boolean) {
    const fixed = this.rules.fixed?.map((place) => this.ids[place]) ?? [];
    const candidates = fromAll ? ownGloops() : [...this.chosen].sort(compareStrength);
    this.stand(candidates.filter((id) => !fixed.includes(id)));
  }

  /** As it is saved: empty without anybody whom the player has chosen. */
  get result(): number[] {
    const { chosen } = this;
    if (chosen.length === 0) return [];
    if (this.rules.closesGaps) return chosen;
    const ids = [...this.ids];
    while (ids.length > this.saved.length && !ids.at(-1)) ids.pop();
    return ids;
  }

  private get chosen() {
    return this.places.map((place) => this.ids[place]).filter(Boolean);
  }

  private stand(gloops: readonly number[]) {
    this.places.forEach((place, turn) => {
      this.ids[place] = gloops[turn] ?? 0;
    });
  }
}
