import { spawnSync } from "node:child_process";
import { cpSync, existsSync, mkdtempSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { getSavedFolder, playerIds, worldAgeAtJoin } from "./folders";

/** Players from a simulated day, in a folder that may be changed, and the time at which they continue. */
export interface SavedWorld {
  dataFolder: string;
  now: number;
}

/** Returns the server's folder from a day of a player's life, which is simulated first if necessary. */
export function simulateUntil(playerName: string, day: number) {
  const savedFolder = getSavedFolder(playerName, day);
  if (!existsSync(savedFolder)) {
    const days = day + (worldAgeAtJoin[playerName] ?? 0);
    console.error(`Simulating ${days} days of play first, which takes about a second per day.`);
    spawnSync(process.execPath, ["--import", "tsx", "tools/simulate.ts", playerName, String(days)], {
      stdio: ["ignore", "ignore", "inherit"],
    });
  }
  return savedFolder;
}

/** Returns the keen player's world on that day. */
export const copyKeenWorld = (day: number) => copySavedWorld(simulateUntil("keen", day));

/** Copies a server's folder that was saved by a simulation, and reads the time at which it continues. */
export function copySavedWorld(savedFolder: string): SavedWorld {
  const folder = mkdtempSync(join(tmpdir(), "gloops-life-"));
  cpSync(savedFolder, folder, { recursive: true });
  return { dataFolder: folder, now: Number(readFileSync(join(savedFolder, "now"), "utf8")) };
}

/** Runs in the page before the game, and signs in as the keen player. */
export const SIGN_IN_SCRIPT = `localStorage.getItem("host_account_guest") ||
  localStorage.setItem("host_account_guest", '${JSON.stringify({ userId: playerIds.keen, password: "life" })}')`;
