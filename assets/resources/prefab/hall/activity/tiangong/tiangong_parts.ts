import { grounds } from "../../arena/arena_parts";

/** The clouds on which the palace stands. */
export const heaven = () => grounds({ top: 0, stays: true }, "palace");

/** The gloop that every player borrows for the journey. */
export const FRIEND = "animation/gloop/nimbo";
