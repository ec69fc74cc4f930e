/** The last fight against a boss: share of its health that was left. */
export const bossAttempt = { left: 1 };
