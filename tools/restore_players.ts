/** Replaces all players with a copy, while the game is stopped: `npx tsx tools/restore_players.ts /backup/today`. */
import { lockFolder } from "#server/folder_lock";
import { restoreStore } from "#server/restore_store";
import { hasStore } from "#server/store";
import { dataFolder, runTool } from "./players_database";

const [copy] = process.argv.slice(2);
await runTool(async () => {
  if (!copy) throw new Error("Name the folder of a copy: npx tsx tools/restore_players.ts /backup/today");
  if (!hasStore(copy)) throw new Error(`${copy} has no players.db. Name the folder of a copy.`);
  await lockFolder(dataFolder);
  const replacedFolder = restoreStore(copy, dataFolder);
  const previous = replacedFolder ? `The previous ones are in ${replacedFolder}.` : "There were none before.";
  console.log(`Restored the players from ${copy} to ${dataFolder}. ${previous}`);
});
