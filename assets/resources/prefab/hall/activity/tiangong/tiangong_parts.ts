import { fightScenery } from "#kit/scenery";

/** The clouds on which the palace stands. */
export const palaceBackground = () => fightScenery({ top: 0, pinned: true }, "palace");

/** Path of the gloop that every player borrows for the journey. */
export const BORROWED_GLOOP = "animation/gloop/nimbo";
