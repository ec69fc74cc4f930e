/** What the tutorial remembers of a player for ever, each in a bit of its own. */
export enum GuideFlagType {
  Mine = "mine",
  Research = "research",
}

export const GuideFlagMask: Readonly<Record<string, number | undefined>> = {
  [GuideFlagType.Mine]: 1,
  [GuideFlagType.Research]: 2,
};
