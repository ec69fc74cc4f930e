/** Stage where new players start. */
export const FIRST_STAGE_ID = 220101011;

/** Number of days of each event for new players: the sign-in and the welfare. */
export const WELCOME_DAYS = 7;
