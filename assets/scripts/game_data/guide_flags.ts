/** What the tutorial remembers of a player for ever, each in a bit of its own. */
export enum GuideFlagType {
  Mine = "mine",
  Research = "research",
  /** A boss has won for the first time, and the player knows what to do about it. */
  Defeat = "defeat",
}

export const GuideFlagMask: Readonly<Record<string, number | undefined>> = {
  [GuideFlagType.Mine]: 1,
  [GuideFlagType.Research]: 2,
  [GuideFlagType.Defeat]: 4,
};
