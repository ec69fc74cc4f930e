/** Row of the cookie factory in the activity table. */
export const COOKIE_FACTORY_ROW = 9;

/** Sources of free cookies: the maximum per day, and the daily counter that keeps track of it. */
export const COOKIE_SOURCES = {
  idle: { maxPerDay: 200, counterId: 691 },
  mine: { maxPerDay: 300, counterId: 692 },
} as const;

export type CookieSource = keyof typeof COOKIE_SOURCES;
