import { spawnSync } from "node:child_process";
import { cpSync, existsSync, mkdtempSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { folderOf, ids } from "./folders";

/** Players as somebody has left them, in a folder to be used up, and the time at which their services go on. */
export interface Past {
  data: string;
  now: number;
}

/** A copy of the services' folder as a keen player has left it on that day, and the time then. He lives that long first if he must. */
export function pastDay(day: number): Past {
  const kept = folderOf("keen", day);
  if (!existsSync(kept)) {
    console.error(`Somebody lives ${day} days first: a second each.`);
    spawnSync("npx", ["tsx", "tools/lives.ts", "keen", String(day)], {
      stdio: ["ignore", "ignore", "inherit"],
    });
  }
  const data = mkdtempSync(join(tmpdir(), "gloops-life-"));
  cpSync(kept, data, { recursive: true });
  return { data, now: Number(readFileSync(join(kept, "now"), "utf8")) };
}

/** Runs in the page ahead of the game: its guest is the one who lived. */
export const signIn = `localStorage.getItem("host_account_guest") ||
  localStorage.setItem("host_account_guest", '${JSON.stringify({ userId: ids.keen, password: "life" })}')`;
