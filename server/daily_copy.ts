import { execFile } from "node:child_process";
import { statfsSync, statSync } from "node:fs";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import { moveWeekdayCopies } from "./older_versions/weekday_copies";
import { FILE_NAME } from "./store";

const projectFolder = join(import.meta.dirname, "..");
/** Names of the folders with the copies, which take turns. */
const COPY_NAMES = ["1", "2", "3", "4", "5", "6", "7"];

/**
 * Copies all players, unless there is already a copy from today. Keeps those of the last seven days on which the game
 * ran, in folders such as `copies/1` beside the players. Reports each failure, because the host could miss a single line
 * in the log of a game that runs for weeks.
 */
export function copyOncePerDay(dataFolder: string) {
  return copyUnlessDone(resolve(dataFolder)).catch((error: Error & { stderr?: string }) =>
    console.error(
      "Copying the players failed. The server tries again in an hour:",
      error.stderr?.trim() || error.message,
    ),
  );
}

/** Returns the folders of all copies and the times at which they were made. The first one is replaced next. */
function findCopies(folder: string) {
  const copies = COPY_NAMES.map((name) => {
    const copy = join(folder, "copies", name);
    return { copy, time: statSync(join(copy, FILE_NAME), { throwIfNoEntry: false })?.mtime ?? new Date(0) };
  });
  return copies.sort((first, second) => Number(first.time) - Number(second.time));
}

async function copyUnlessDone(folder: string) {
  moveWeekdayCopies(join(folder, "copies"), () => findCopies(folder)[0].copy);
  const copies = findCopies(folder);
  const today = new Date().toDateString();
  if (copies.some(({ time }) => time.toDateString() === today)) return;
  const [{ copy }] = copies;
  // A copy that fills the disk would keep the game from saving.
  const { bavail, bsize } = statfsSync(folder);
  const [free, needed] = [bavail * bsize, 2 * statSync(join(folder, FILE_NAME)).size];
  if (free < needed)
    throw new Error(
      `The disk of ${folder} has ${formatSize(free)} left, and a copy needs ${formatSize(needed)}. Free some space.`,
    );
  // Copy in another process, because players would have to wait otherwise.
  await promisify(execFile)(process.execPath, ["--import", "tsx", "tools/copy_players.ts", copy], {
    cwd: projectFolder,
    env: { ...process.env, DATA: folder },
  });
}

const formatSize = (bytes: number) => `${Math.ceil(bytes / 1e6)} MB`;
