/**
 * Asks for a player who has lost their account, and prints a new sign-in code for them. It needs the same `DATA`
 * as the game, which can keep running.
 */
import { createInterface } from "node:readline/promises";
import { Accounts } from "#server/accounts";
import { dataFolder, describePlayer, findPlayer, runTool, usePlayers } from "./players_database";

await runTool(async () => {
  // Not an argument, because names may contain spaces, and commands that the shell would run.
  const terminal = createInterface(process.stdin, process.stdout);
  const nameOrId = (await terminal.question("Name or ID of the player: ")).trim();
  terminal.close();
  usePlayers(dataFolder, (store) => {
    store.leaveMergingToGame();
    const id = findPlayer(store, nameOrId);
    console.log(
      `Sign-in code of player ${describePlayer(store, id)}: ${new Accounts(store).replaceCode(id)}`,
    );
  });
});
