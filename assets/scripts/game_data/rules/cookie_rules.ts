/** The factory's row among the activities. */
export const COOKIE_FACTORY = 9;

/** Where cookies come from for nothing: the most in a day, and the counter of the day that keeps them. */
export const COOKIE_SOURCES = {
  idle: { most: 200, mark: 691 },
  mine: { most: 300, mark: 692 },
} as const;

export type CookieSource = keyof typeof COOKIE_SOURCES;
