import { grounds } from "../../arena/arena_parts";

/** The clouds that the palace stands on. */
export const heaven = () => grounds({ top: 0, stays: true }, "palace");

/** The gloop that the journey lends everybody. */
export const FRIEND = "animation/gloop/nimbo";
