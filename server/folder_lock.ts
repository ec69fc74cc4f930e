import { createHash } from "node:crypto";
import { once } from "node:events";
import { accessSync, constants, mkdirSync, realpathSync, rmSync } from "node:fs";
import { connect, createServer } from "node:net";

/**
 * Makes this process the owner of a players' folder until it ends. Fails if another process owns the folder,
 * because two servers that write the same files would undo each other's changes. The lock is a socket: it
 * closes with its process, however that ends, while a lock file would remain.
 */
export async function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Fail early: without this permission, no player could log in.
  accessSync(folder, constants.W_OK);
  const address = getLockAddress(folder);
  await acquireLock(folder, address);
  process.on("exit", () => removeLock(address));
}

async function acquireLock(folder: string, address: string) {
  if (await tryListen(address)) return;
  if (await hasListener(address)) {
    throw new Error(
      `${folder} is in use by another game server on this machine. Stop that one first, or set DATA to another folder.`,
    );
  }
  // The former owner was killed, and left its lock file behind.
  removeLock(address);
  if (!(await tryListen(address))) throw new Error(`Another game server has just taken ${folder}.`);
}

/**
 * Address of the lock, the same for all users of this machine, wherever their temporary files are. It isn't
 * in the players' folder, because not every file system supports sockets. Linux and Windows have socket names
 * that need no file.
 */
function getLockAddress(folder: string) {
  const name = `gloops-${createHash("sha256").update(realpathSync(folder)).digest("hex").slice(0, 16)}`;
  if (process.platform === "win32") return `\\\\.\\pipe\\${name}`;
  // Pad the name to the maximum length, because Node.js versions pad shorter names differently.
  return process.platform === "linux" ? `\0${name}`.padEnd(108, "-") : `/tmp/${name}.owner`;
}

function removeLock(address: string) {
  if (address.startsWith("/")) rmSync(address, { force: true });
}

async function tryListen(address: string) {
  const server = createServer((socket) => socket.end()).unref();
  try {
    await once(server.listen(address), "listening");
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
    return false;
  }
}

async function hasListener(address: string) {
  const socket = connect(address);
  try {
    await once(socket, "connect");
    return true;
  } catch (error) {
    // These errors mean that no process listens any more, or that the owner has just removed the lock.
    return !["ECONNREFUSED", "ENOENT"].includes((error as NodeJS.ErrnoException).code ?? "");
  } finally {
    socket.destroy();
  }
}
