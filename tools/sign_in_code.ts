/**
 * Prints a new sign-in code for a player who has lost their account, by ID or name:
 * `npx tsx tools/sign_in_code.ts 123456789`. It needs the same `DATA` as the game, which can keep running.
 */
import { Accounts } from "#server/accounts";
import { dataFolder, describePlayer, findPlayer, runTool, usePlayers } from "./players_database";

const [nameOrId = ""] = process.argv.slice(2);
await runTool(() =>
  usePlayers(dataFolder, (store) => {
    store.leaveMergingToGame();
    const id = findPlayer(store, nameOrId);
    console.log(
      `Sign-in code of player ${describePlayer(store, id)}: ${new Accounts(store).replaceCode(id)}`,
    );
  }),
);
