/** Copies all players while the game is running: `npx tsx tools/copy_players.ts /backup/today`. */
import { join } from "node:path";
import { usePlayers } from "./players_database";

const [target] = process.argv.slice(2);
const dataFolder = process.env.DATA ?? join(import.meta.dirname, "../.local");
try {
  if (!target) throw new Error("Name a folder for the copy: npx tsx tools/copy_players.ts /backup/today");
  usePlayers(dataFolder, (store) => store.copyTo(target));
  console.log(`Copied the players from ${dataFolder} to ${target}.`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
