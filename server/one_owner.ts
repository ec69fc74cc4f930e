import { createHash } from "node:crypto";
import { once } from "node:events";
import { accessSync, constants, mkdirSync, realpathSync, rmSync } from "node:fs";
import { connect, createServer } from "node:net";

/**
 * Makes this process the owner of a folder of players until it ends. Two services that write the same files would
 * undo each other's players, so a second one fails. The mark is a socket: it answers for as long as its process
 * lives, however that ends, while a file with a number would outlive it.
 */
export async function ownFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Without that right nobody could even sign in.
  accessSync(folder, constants.W_OK);
  const mark = markOf(folder);
  await take(folder, mark);
  process.on("exit", () => remove(mark));
}

async function take(folder: string, mark: string) {
  if (await listensAt(mark)) return;
  if (await answersAt(mark)) {
    throw new Error(
      `${folder} is in use by other services that run on this machine. End those first, or name another folder in DATA.`,
    );
  }
  // Its owner was killed.
  remove(mark);
  if (!(await listensAt(mark))) throw new Error(`${folder} was taken by other services just now.`);
}

/**
 * The same for everybody on this machine, wherever his temporary files lie. Not every file system that keeps players can
 * hold a socket; Linux and Windows have names for them that need none.
 */
function markOf(folder: string) {
  const name = `gloops-${createHash("sha256").update(realpathSync(folder)).digest("hex").slice(0, 16)}`;
  if (process.platform === "win32") return `\\\\.\\pipe\\${name}`;
  // As long as such a name can be: what fills up a shorter one depends on the version of Node.js.
  return process.platform === "linux" ? `\0${name}`.padEnd(108, "-") : `/tmp/${name}.owner`;
}

function remove(mark: string) {
  if (mark.startsWith("/")) rmSync(mark, { force: true });
}

async function listensAt(mark: string) {
  const server = createServer((socket) => socket.end()).unref();
  try {
    await once(server.listen(mark), "listening");
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
    return false;
  }
}

async function answersAt(mark: string) {
  const socket = connect(mark);
  try {
    await once(socket, "connect");
    return true;
  } catch (error) {
    // Nobody listens any more, or the owner has just taken his mark away.
    return !["ECONNREFUSED", "ENOENT"].includes((error as NodeJS.ErrnoException).code ?? "");
  } finally {
    socket.destroy();
  }
}
