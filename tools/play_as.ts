/**
 * Lets you play as somebody, to see what he sees: `npx tsx tools/play_as.ts 123456789`, by his id or his name. It needs
 * the same `DATA` as the game, which may go on meanwhile. You play in a copy, where he has no password; it is gone when
 * you end it.
 */
import { spawn } from "node:child_process";
import { randomInt } from "node:crypto";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { openCopy } from "#server/accounts";
import { hasStore, Store } from "#server/store";

/** Nobody reads a longer list. */
const MOST = 20;

const project = join(import.meta.dirname, "..");
const kept = process.env.DATA ?? join(project, ".local");
const [who = ""] = process.argv.slice(2);
const copy = mkdtempSync(join(tmpdir(), "gloops-copy-"));
// Whatever happens, other people's talks are not left lying about.
process.on("exit", () => rmSync(copy, { recursive: true, force: true }));

function copyPlayers() {
  if (!hasStore(kept)) throw new Error(`Nobody has played in ${kept} yet. Name the players' folder in DATA.`);
  const store = new Store(kept);
  try {
    store.copyTo(copy);
  } finally {
    store.letGo();
  }
}

/** The services give an id without a password to whoever comes first. */
function openToAll() {
  const store = new Store(copy);
  const found = who ? store.search(Number(who) || 0, who, MOST) : [];
  const id = found.length === 1 ? found[0] : found.find((one) => one === Number(who));
  if (id) openCopy(store, id);
  store.commit();
  store.close();
  if (id) return id;
  throw new Error(
    found.length > 0 ? `Which of them? ${found.join(", ")}` : "Name a player by his id or his name.",
  );
}

try {
  copyPlayers();
  const account = JSON.stringify({ userId: openToAll(), password: "copy" });
  console.log(`
  Open the address below, put this into the browser's console, and press Enter:

  localStorage.setItem("host_account_guest", '${account}'); location.reload()`);
  const game = spawn(process.execPath, ["tools/start.mjs", "--dev"], {
    cwd: project,
    // Nobody else gets in, nor is led here by a web server while the game is down.
    env: { ...process.env, DATA: copy, HOST: "127.0.0.1", PORT: String(randomInt(49_152, 65_536)) },
    stdio: "inherit",
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => game.kill());
  game.on("exit", (code) => process.exit(code ?? 0));
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
