/** The names of the three sizes, by type, and what is left of a barbecue that was taken away, by state. */
export const BBQ_state_txt = ["", "i18n_995", "i18n_996", "i18n_448", "", "i18n_11855"];

/** What a fight of the territory is about. */
export const TerritoryFight = { Revolt: 0, BBQ: 1, Conquest: 2, Farm: 3 } as const;

/** A fight for a land, or for what is on it. */
export interface LandFight {
  /** See `TerritoryFight`; -1 for one that nobody knows. */
  fightType: number;
  /** On whose land. */
  aimUid: number;
  /** The size of the barbecue that it is about. */
  bbqType?: number;
}

/** How it went, from the beginning of its replay. */
export interface FoughtFight extends LandFight {
  fightWin: boolean;
  /** The player's gloop that fought in front. */
  hero?: number;
  /** Paid once the player has read how it went. */
  RescueReward?: Record<string, number>;
  /** It has been shown; the territory tells the result next. */
  fightEnd?: boolean;
}

/**
 * `Code` for a land that is not what it was, has a lord by now, is the player's lord or has none any more, and for an
 * opponent who is fighting.
 */
export const STALE: readonly unknown[] = [2004, 2013, 2014, 2016, 2017];

export const OTHER_WINDOW = "territory_other_window";
