/**
 * Copies the players that can still be read in a damaged database, while the game is stopped:
 * `npx tsx tools/rescue_players.ts /backup/rescued`. The others start over, with the same ID.
 */
import { deletePlayer } from "#server/delete_player";
import { hasStore, Store } from "#server/store";
import { dataFolder, describePlayer, requirePlayers, runTool } from "./players_database";

const [target] = process.argv.slice(2);
await runTool(() => {
  if (!target || hasStore(target))
    throw new Error("Name a new folder for the copy: npx tsx tools/rescue_players.ts /backup/rescued");
  requirePlayers(dataFolder);
  const { store, lostIds, lostValues } = Store.rescue(dataFolder, target);
  const lostPlayers = lostIds.map((id) => describePlayer(store, id));
  for (const id of lostIds) deletePlayer(store, id);
  store.close();
  console.log(
    `Copied the players from ${dataFolder} to ${target}. Restore that copy with restore_players.ts.`,
  );
  console.log(`Lost players: ${lostPlayers.join(", ") || "none"}`);
  console.log(`Lost passwords, guilds, messages and similar data: ${lostValues}`);
});
