import { part } from "#kit/build";
import { grounds } from "../../arena/arena_parts";

/** The clouds that the palace stands on. */
export const heaven = () => grounds({ y: 360, components: [part("Align", { top: 0 })] }, "palace");

/** The gloop that the journey lends everybody. */
export const FRIEND = "animation/gloop/nimbo";
