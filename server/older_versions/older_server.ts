import { createHash } from "node:crypto";
import { once } from "node:events";
import { realpathSync } from "node:fs";
import { connect } from "node:net";

/** Whether a server from a version before 2 January 2027 uses the folder. It holds a socket instead of the lock. */
export async function hasOlderServer(folder: string) {
  const name = `gloops-${createHash("sha256").update(realpathSync(folder)).digest("hex").slice(0, 16)}`;
  const sockets: Record<string, string> = {
    linux: `\0${name}`.padEnd(108, "-"),
    win32: `\\\\.\\pipe\\${name}`,
  };
  const socket = connect(sockets[process.platform] ?? `/tmp/${name}.owner`);
  const isRunning = await once(socket, "connect").catch(() => undefined);
  socket.destroy();
  return isRunning !== undefined;
}
