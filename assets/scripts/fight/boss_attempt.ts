/** The fight against the last boss: the share of its health that it had left. */
export const bossAttempt = { left: 1 };
