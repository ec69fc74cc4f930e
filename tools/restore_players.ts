/** Replaces all players with a copy, while the game is stopped: `npx tsx tools/restore_players.ts /backup/today`. */
import { join } from "node:path";
import { lockFolder } from "#server/folder_lock";
import { restoreStore } from "#server/restore_store";
import { hasStore } from "#server/store";

const [copy] = process.argv.slice(2);
const dataFolder = process.env.DATA ?? join(import.meta.dirname, "../.local");
try {
  if (!copy) throw new Error("Name the folder of a copy: npx tsx tools/restore_players.ts /backup/today");
  if (!hasStore(copy)) throw new Error(`No players in ${copy}.`);
  await lockFolder(dataFolder);
  const replacedFolder = restoreStore(copy, dataFolder);
  console.log(
    `Restored the players from ${copy} to ${dataFolder}. The previous ones, if any, are in ${replacedFolder}.`,
  );
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
