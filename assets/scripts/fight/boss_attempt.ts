/** The player's last attempt at a boss. `remainingHealth` is the share of the boss's health that remained. */
export const bossAttempt = { remainingHealth: 1 };
