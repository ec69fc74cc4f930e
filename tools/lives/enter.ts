import { spawnSync } from "node:child_process";
import { cpSync, existsSync, mkdtempSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { folderOf, ids, worldBefore } from "./folders";

/** Players as somebody has left them, in a folder to be used up, and the time at which their services go on. */
export interface Past {
  data: string;
  now: number;
}

/** The services' folder as somebody has left it on a day of his. He lives that long first if he must. */
export function lifeUntil(who: string, day: number) {
  const kept = folderOf(who, day);
  if (!existsSync(kept)) {
    const days = day + (worldBefore[who] ?? 0);
    console.error(`Somebody lives ${days} days first: a second each.`);
    spawnSync(process.execPath, ["--import", "tsx", "tools/lives.ts", who, String(days)], {
      stdio: ["ignore", "ignore", "inherit"],
    });
  }
  return kept;
}

/** What the keen player has left on that day. */
export const pastDay = (day: number) => pastOf(lifeUntil("keen", day));

/** A copy of such a folder, and the time then. */
export function pastOf(kept: string): Past {
  const data = mkdtempSync(join(tmpdir(), "gloops-life-"));
  cpSync(kept, data, { recursive: true });
  return { data, now: Number(readFileSync(join(kept, "now"), "utf8")) };
}

/** Runs in the page ahead of the game: its guest is the one who lived. */
export const signIn = `localStorage.getItem("host_account_guest") ||
  localStorage.setItem("host_account_guest", '${JSON.stringify({ userId: ids.keen, password: "life" })}')`;
