import { spawnSync } from "node:child_process";
import { cpSync, existsSync, mkdtempSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { getSavedFolder, playerIds, worldAgeAtJoin } from "./folders";

/**
 * A copy of the server's data from a simulated day. The game continues there at the time `now`, in
 * milliseconds.
 */
export interface SavedWorld {
  dataFolder: string;
  now: number;
}

/**
 * Returns the path of the copy of the server's data that was saved on this day of a player's simulated life.
 * Simulates the player first if there is none.
 */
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

/** Returns a copy of the server's data from this day of the keen player's simulated life. */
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
