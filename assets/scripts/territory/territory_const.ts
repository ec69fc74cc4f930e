/**
 * Names of the barbecue sizes, by type. The entry at `BBQ_state.robbed` is the text for a barbecue that
 * another player has taken.
 */
export const BBQ_state_txt = ["", "i18n_995", "i18n_996", "i18n_448", "", "i18n_11855"];

/** What a territory fight is about. */
export const TerritoryFight = { Revolt: 0, BBQ: 1, Conquest: 2, Farm: 3 } as const;

/** A fight for a camp, or for something in it. */
export interface LandFight {
  /** A value of `TerritoryFight`; -1 if unknown. */
  fightType: number;
  /** ID of the camp's owner. */
  aimUid: number;
  /** Size of the barbecue that the fight is about. */
  bbqType?: number;
}

/** A fight with its outcome, which is known before its replay starts. */
export interface FoughtFight extends LandFight {
  fightWin: boolean;
  /** ID of the player's gloop that fought in front. */
  hero?: number;
  /** Rewards of a won fight, shown once the player has closed the result. */
  RescueReward?: Record<string, number>;
  /** Whether the replay has ended, and the result still has to be shown. */
  fightEnd?: boolean;
}

/**
 * Response codes after which the shown camp has to be reloaded, because the camp or a liege has changed, or
 * another player is busy there.
 */
export const OUTDATED_LAND_CODES: readonly unknown[] = [2004, 2013, 2014, 2016, 2017];

export const VISITED_CAMP_WINDOW = "territory_other_window";
