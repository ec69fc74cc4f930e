/** Stage where new players start. */
export const FIRST_STAGE_ID = 220101011;

/** Number of days of each event for new players, such as the 7-Day Bonus. */
export const WELCOME_DAYS = 7;
