/** What the tutorial permanently stores about a player, with one bit each. */
export enum GuideFlagType {
  Mine = "mine",
  Research = "research",
  /** A boss has defeated the player for the first time, and the tutorial has explained what to do. */
  Defeat = "defeat",
}

export const GuideFlagMask: Readonly<Record<string, number | undefined>> = {
  [GuideFlagType.Mine]: 1,
  [GuideFlagType.Research]: 2,
  [GuideFlagType.Defeat]: 4,
};
