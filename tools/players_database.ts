import { join } from "node:path";
import { inspect } from "node:util";
import { unpack } from "#scripts/protocol/message_pack";
import type { PlayerSummary } from "#server/game/inhabitants/player_summary";
import { hasStore, Store } from "#server/store";

const MAX_FOUND = 20;

/** Folder of the game's database, the same as the server's. */
export const dataFolder = process.env.DATA ?? join(import.meta.dirname, "../.local");

/** Runs a tool for hosts. If it fails, prints only the error's message, which says what to do. */
export async function runTool(work: () => unknown) {
  try {
    await work();
  } catch (error) {
    const { cause, message } = error as Error;
    const { code } = (cause ?? error) as NodeJS.ErrnoException;
    console.error(code === "EACCES" ? `${message}. Run this as root.` : message);
    process.exitCode = 1;
  }
}

/** Throws if a folder has no database. Opening a `Store` there would create one. */
export function requirePlayers(folder: string) {
  if (!hasStore(folder)) throw new Error(`No players in ${folder}. Set DATA to the players' folder.`);
}

/** Gives `work` access to the database in a folder, even while the game is running. */
export function usePlayers<Result>(folder: string, work: (store: Store) => Result): Result {
  requirePlayers(folder);
  const store = new Store(folder);
  try {
    return work(store);
  } finally {
    // Close the database even after an error. Otherwise, files remain next to it that may belong to another
    // system user, and the game couldn't open them.
    store.closeReadOnly();
  }
}

function getName(store: Store, id: number) {
  const summary = store.readSummary(id);
  return summary ? (unpack(summary) as PlayerSummary).name : "";
}

/** Returns a player's ID and name for the terminal. Escapes control characters, which names may contain. */
export const describePlayer = (store: Store, id: number) => `${id} ${inspect(getName(store, id))}`;

/**
 * Returns the ID of the only player with this name or ID. Throws if there is none, or if several match, because
 * players can call themselves by another player's ID. "player 123456789" then names one by ID, which is too long for a
 * name. A part of a name isn't enough, because it may be another player's.
 */
export function findPlayer(store: Store, nameOrId: string) {
  const wantedId = Number(nameOrId.replace(/^player /, ""));
  const found = nameOrId ? store.search(wantedId || 0, nameOrId, MAX_FOUND) : [];
  const matches = found.filter(
    (id) => id === wantedId || getName(store, id).toLowerCase() === nameOrId.toLowerCase(),
  );
  if (matches.length === 1) return matches[0];
  throw new Error(
    found.length > 0
      ? `Which player is "${nameOrId}"? Name one by ID, as in "player ${found[0]}": ${found.map((id) => describePlayer(store, id)).join(", ")}`
      : `No player found for "${nameOrId}". Name one by ID or name.`,
  );
}
