/** Loaded before the server. Moves its clock forward by `AHEAD` milliseconds. */
import { clock } from "#engine/clock";

const offsetMs = Number(process.env.AHEAD);
const { now } = clock;
clock.now = () => now() + offsetMs;
