import { once } from "#scripts/protocol/once";

interface Buyer {
  askForLevels(): Promise<void>;
}

/** Rows with levels that the server hasn't been asked for. */
const waiting = new Set<Buyer>();

/**
 * What an answer brings knows nothing of later taps, on whatever row: on a slow line those wait for it, and each row
 * asks for its own together.
 */
export function askInTurn(row: Buyer) {
  waiting.add(row);
  return once(waiting, async () => {
    for (const next of waiting) {
      waiting.delete(next);
      await next.askForLevels();
    }
  });
}
