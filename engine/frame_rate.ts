/** How often the game runs and draws at most, whatever the screen could show. */
export const frameRate = { limit: 60 };
