import { createHash } from "node:crypto";
import { once } from "node:events";
import { mkdirSync, realpathSync, rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";

/**
 * Makes this process the owner of a folder of players until it ends. Two services that write the same files would
 * undo each other's players, so a second one fails. The mark is a socket: it answers for as long as its process
 * lives, however that ends, while a file with a number would outlive it.
 */
export async function ownFolder(folder: string) {
  mkdirSync(folder, { recursive: true });
  const mark = markOf(folder);
  await take(folder, mark);
  process.on("exit", () => rmSync(mark, { force: true }));
}

async function take(folder: string, mark: string) {
  if (await listensAt(mark)) return;
  if (await answersAt(mark)) {
    throw new Error(
      `${folder} is in use by other services that run on this machine. End those first, or name another folder in DATA.`,
    );
  }
  // Its owner was killed.
  rmSync(mark, { force: true });
  if (!(await listensAt(mark))) throw new Error(`${folder} was taken by other services just now.`);
}

/** Paths of sockets must be short, and not every file system that keeps players can hold one. */
function markOf(folder: string) {
  const name = `gloops-${createHash("sha256").update(realpathSync(folder)).digest("hex").slice(0, 16)}`;
  return process.platform === "win32" ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.owner`);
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
