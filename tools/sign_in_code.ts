/**
 * Prints a new sign-in code for a player who has lost their account, by ID or name:
 * `npx tsx tools/sign_in_code.ts 123456789`. It needs the same `DATA` as the game, which can keep running.
 */
import { join } from "node:path";
import { Accounts } from "#server/accounts";
import { describePlayer, findPlayer, usePlayers } from "./players_database";

const [nameOrId = ""] = process.argv.slice(2);
try {
  usePlayers(process.env.DATA ?? join(import.meta.dirname, "../.local"), (store) => {
    store.leaveMergingToGame();
    const id = findPlayer(store, nameOrId);
    console.log(
      `Sign-in code of player ${describePlayer(store, id)}: ${new Accounts(store).replaceCode(id)}`,
    );
  });
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
