/** Copies all players while the game is running: `npx tsx tools/copy_players.ts /backup/today`. */
import { lockFolder } from "#server/folder_lock";
import { getStoreFiles } from "#server/store";
import { dataFolder, runTool, usePlayers } from "./players_database";

const [target] = process.argv.slice(2);
await runTool(async () => {
  if (!target) throw new Error("Name a folder for the copy: npx tsx tools/copy_players.ts /backup/today");
  // The copy replaces the players in that folder, so no game may be using them. A game would have files beside
  // its database. Other folders stay unlocked, because some network folders support no locks.
  if (getStoreFiles(target).length > 1) await lockFolder(target);
  usePlayers(dataFolder, (store) => store.copyTo(target));
  console.log(`Copied the players from ${dataFolder} to ${target}.`);
});
