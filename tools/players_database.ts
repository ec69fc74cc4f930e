import { hasStore, Store } from "#server/store";

const MAX_FOUND = 20;

/** Gives `work` access to the game's database, even while the game is running. */
export function usePlayers<Result>(dataFolder: string, work: (store: Store) => Result): Result {
  // Check this first, because the store would create a new database.
  if (!hasStore(dataFolder)) throw new Error(`No players in ${dataFolder}. Set DATA to the players' folder.`);
  const store = new Store(dataFolder);
  try {
    return work(store);
  } finally {
    // Otherwise, files remain next to the database that may belong to another system user, and then the game
    // can't open them.
    store.closeReadOnly();
  }
}

/** Returns the ID of the only player with this ID or name. Throws if there is none, or if several match. */
export function findPlayer(store: Store, nameOrId: string) {
  const found = nameOrId ? store.search(Number(nameOrId) || 0, nameOrId, MAX_FOUND) : [];
  const id = found.length === 1 ? found[0] : found.find((foundId) => foundId === Number(nameOrId));
  if (id) return id;
  throw new Error(
    found.length > 0
      ? `Several players match "${nameOrId}", name one by ID: ${found.join(", ")}`
      : `No player found for "${nameOrId}". Name one by ID or name.`,
  );
}
