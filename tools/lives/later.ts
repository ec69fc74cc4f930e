/** Loaded ahead of the services, it lets their clock go on from another day: so many milliseconds from now. */
import { clock } from "#engine/clock";

const ahead = Number(process.env.AHEAD);
const { now } = clock;
clock.now = () => now() + ahead;
