import { execFile } from "node:child_process";
import { statfsSync, statSync } from "node:fs";
import { join, resolve } from "node:path";
import { logFailure } from "./run_safely";
import { FILE_NAME } from "./store";

const projectFolder = join(import.meta.dirname, "..");

/**
 * Copies all players, unless there is already a copy from today. Keeps those of the last seven days, in folders such as
 * `copies/monday` beside the players.
 */
export function copyOncePerDay(dataFolder: string) {
  const now = new Date();
  const folder = resolve(dataFolder);
  const copy = join(folder, "copies", now.toLocaleDateString("en", { weekday: "long" }).toLowerCase());
  const lastCopy = statSync(join(copy, FILE_NAME), { throwIfNoEntry: false });
  if (lastCopy?.mtime.toDateString() === now.toDateString()) return;
  // A copy that fills the disk would keep the game from saving.
  const { bavail, bsize } = statfsSync(folder);
  if (bavail * bsize < 2 * statSync(join(folder, FILE_NAME)).size)
    return logFailure("Copying the players", "the disk is almost full");
  // Copy in another process, because players would have to wait otherwise.
  const options = { cwd: projectFolder, env: { ...process.env, DATA: folder } };
  execFile(
    process.execPath,
    ["--import", "tsx", "tools/copy_players.ts", copy],
    options,
    (error, _, reason) => {
      if (error) logFailure("Copying the players", reason.trim() || error);
    },
  );
}
