/** Row of the factory in the activity table. */
export const COOKIE_FACTORY_ROW = 9;

/** Sources of free cookies: the maximum per day, and the daily counter that keeps track of it. */
export const COOKIE_SOURCES = {
  idle: { most: 200, mark: 691 },
  mine: { most: 300, mark: 692 },
} as const;

export type CookieSource = keyof typeof COOKIE_SOURCES;
