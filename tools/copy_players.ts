/** Copies all players while the game is running: `npx tsx tools/copy_players.ts /backup/today`. */
import { join } from "node:path";
import { hasStore, Store } from "#server/store";

const [target] = process.argv.slice(2);
const dataFolder = process.env.DATA ?? join(import.meta.dirname, "../.local");
try {
  if (!target) throw new Error("Name a folder for the copy: npx tsx tools/copy_players.ts /backup/today");
  if (!hasStore(dataFolder)) throw new Error(`No players in ${dataFolder}. Set DATA to the players' folder.`);
  const store = new Store(dataFolder);
  store.copyTo(target);
  // Close the game's database. Otherwise, files remain next to it that may belong to another system user, and
  // then the game can't open them.
  store.closeReadOnly();
  console.log(`Copied the players from ${dataFolder} to ${target}.`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
