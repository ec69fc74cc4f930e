/**
 * Deletes a player's name, progress, purchases and messages, while the game is stopped:
 * `npx tsx tools/delete_player.ts 123456789`. Their browser then starts over as a new player.
 */
import { deletePlayer } from "#server/delete_player";
import { lockFolder } from "#server/folder_lock";
import { Store } from "#server/store";
import { dataFolder, requirePlayers, runTool } from "./players_database";

const [id = ""] = process.argv.slice(2);
await runTool(async () => {
  requirePlayers(dataFolder);
  await lockFolder(dataFolder);
  const store = new Store(dataFolder);
  const name = deletePlayer(store, Number(id) || 0);
  store.close();
  if (name === undefined) throw new Error(`No player has the ID "${id}". It is in the player's settings.`);
  console.log(`Deleted ${name} (${id}).`);
});
