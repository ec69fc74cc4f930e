/**
 * Lets you play as another player, to see what they see: `npx tsx tools/play_as.ts 123456789`, by ID or name.
 * It needs the same `DATA` as the game, which can keep running. You play in a copy, where the player has no
 * password. The copy is deleted when you end this tool.
 */
import { spawn } from "node:child_process";
import { randomInt } from "node:crypto";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { prepareInspectionCopy } from "#server/accounts";
import { Store } from "#server/store";
import { dataFolder, findPlayer, runTool, usePlayers } from "./players_database";

const project = join(import.meta.dirname, "..");
const [nameOrId = ""] = process.argv.slice(2);
const copy = mkdtempSync(join(tmpdir(), "gloops-copy-"));
// Always delete the copy, because it contains other players' chats.
process.on("exit", () => rmSync(copy, { recursive: true, force: true }));

/** Removes the player's password in the copy. The server then accepts the first login with any password. */
function removePassword() {
  const store = new Store(copy);
  try {
    const id = findPlayer(store, nameOrId);
    prepareInspectionCopy(store, id);
    store.commit();
    return id;
  } finally {
    store.close();
  }
}

await runTool(() => {
  usePlayers(dataFolder, (store) => store.copyTo(copy));
  const account = JSON.stringify({ userId: removePassword(), password: "copy" });
  console.log(`
  Open the address below, put this into the browser's console, and press Enter:

  localStorage.setItem("host_account_guest", '${account}'); location.reload()`);
  const game = spawn(process.execPath, ["tools/start.mjs", "--dev"], {
    cwd: project,
    // Only this machine can connect. The port is random, so that no reverse proxy leads players here while
    // the game is down.
    env: { ...process.env, DATA: copy, HOST: "127.0.0.1", PORT: String(randomInt(49_152, 65_536)) },
    stdio: "inherit",
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => game.kill());
  game.on("exit", (code) => process.exit(code ?? 0));
});
