/** One second, in milliseconds. The names of the other constants contain their unit. */
export const TIME_ONE_SEC = 1000;
export const TIME_ONE_MIN_SEC = 60;
export const TIME_ONE_MIN_MSEC = 60_000;
export const TIME_ONE_HOUR_SEC = 3600;
export const TIME_ONE_HOUR_MSEC = 3_600_000;
export const TIME_ONE_DAY_SEC = 86_400;
export const TIME_ONE_DAY_MSEC = 86_400_000;
export const TIME_ONE_WEEK_SEC = 604_800;
