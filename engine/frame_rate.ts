/** Maximum number of frames per second, even if the screen could show more. */
export const frameRate = { limit: 60 };
