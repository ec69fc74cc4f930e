/** The player's last attempt at a boss. `left` is the share of the boss's health that remained. */
export const bossAttempt = { left: 1 };
