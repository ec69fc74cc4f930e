import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { SavedWorld } from "./simulation/enter";

interface ServerOptions {
  /** World in which the server continues. Its folder is deleted afterwards. */
  savedWorld?: SavedWorld;
  /** Folder of the players, which is kept. Without it and `savedWorld`, there are no players yet. */
  dataFolder?: string;
  arguments?: string[];
  environment?: Record<string, string>;
}

/** Starts a server on a free port. It ends with this process, however that ends. */
export async function startServer(options: ServerOptions) {
  const { savedWorld, dataFolder } = options;
  const temporaryFolder =
    savedWorld?.dataFolder ?? (dataFolder ? "" : mkdtempSync(join(tmpdir(), "gloops-")));
  const clock = savedWorld ? ["--import", "./tools/simulation/clock_ahead.ts"] : [];
  const preloaded = ["--import", "tsx", "--import", "./tools/end_with_tool.ts", ...clock];
  const server = spawn("node", [...preloaded, "server/main.ts", ...(options.arguments ?? [])], {
    env: {
      ...process.env,
      ...options.environment,
      PORT: "0",
      DATA: temporaryFolder || dataFolder,
      TEMPORARY_FOLDER: temporaryFolder,
      AHEAD: String(savedWorld ? savedWorld.now - Date.now() : 0),
    },
    stdio: ["pipe", "pipe", "inherit"],
    // Run the server in a process group of its own. Otherwise Ctrl+C would also end the server, before it can
    // delete its folder.
    detached: true,
    windowsHide: true,
  });
  const ended = once(server, "exit");
  const address = await new Promise<string>((resolve, reject) => {
    let printed = "";
    server.on("exit", (code) => reject(new Error(`The server exited with code ${code}.\n${printed}`)));
    server.stdout.on("data", (part) => {
      printed += part;
      const found = printed.match(/http:\S+\//)?.[0];
      if (found) resolve(found);
    });
  });
  const stop = () => {
    server.stdin.end();
    return ended;
  };
  return { address, stop };
}

/**
 * Starts a server for the client's current source. Its players are those of `savedWorld`, or of the folder
 * that DATA names. Without either, it has none yet.
 */
export function startDevServer(savedWorld?: SavedWorld) {
  // STILL prevents pages from reloading after a change, which would interrupt a tool that uses them.
  const environment = { STILL: "1" };
  return startServer({ savedWorld, dataFolder: process.env.DATA, environment, arguments: ["--dev"] });
}
