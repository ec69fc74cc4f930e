import { clock } from "#engine/clock";
import { hasPendingNews } from "./popup_queue";

/**
 * Notices that are shown only once, such as the result of a draw after a lost connection. Each stays here
 * until the player has confirmed it. Also contains the names of requests whose result is still unknown.
 */
export const pendingNotices = new Set<string>();

const POLL_MS = 500;
/** After this many milliseconds, the player counts as away. */
const MAX_WAIT_MS = 30_000;

/**
 * Waits until the player has seen all notices, rewards and news, because they are lost when the page reloads.
 * Stops waiting if the player seems to be away.
 */
export async function waitForNotices() {
  const end = clock.steady() + MAX_WAIT_MS;
  while ((pendingNotices.size > 0 || hasPendingNews()) && clock.steady() < end)
    await new Promise((resolve) => setTimeout(resolve, POLL_MS));
}
