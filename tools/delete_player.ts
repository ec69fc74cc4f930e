/**
 * Deletes a player's name, progress, purchases and messages, while the game is stopped:
 * `npx tsx tools/delete_player.ts 123456789`. Their browser then starts over as a new player.
 */
import { join } from "node:path";
import { deletePlayer } from "#server/delete_player";
import { lockFolder } from "#server/folder_lock";
import { hasStore, Store } from "#server/store";

const [id = ""] = process.argv.slice(2);
const dataFolder = process.env.DATA ?? join(import.meta.dirname, "../.local");
try {
  if (!hasStore(dataFolder)) throw new Error(`No players in ${dataFolder}. Set DATA to the players' folder.`);
  await lockFolder(dataFolder);
  const store = new Store(dataFolder);
  const name = deletePlayer(store, Number(id));
  store.close();
  if (name === undefined) throw new Error(`No player has the ID "${id}". It is in the player's settings.`);
  console.log(`Deleted ${name} (${id}).`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
