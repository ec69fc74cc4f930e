import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { SavedWorld } from "./simulation/enter";

/**
 * Starts a server for the client's current source. Its players are those of `savedWorld`, or of the folder
 * that DATA names. Without either, it has none yet.
 */
export async function startDevServer(savedWorld?: SavedWorld) {
  const dataFolder =
    savedWorld?.dataFolder ?? (process.env.DATA ? undefined : mkdtempSync(join(tmpdir(), "gloops-")));
  const clock = savedWorld ? ["--import", "./tools/simulation/clock_ahead.ts"] : [];
  const server = spawn("node", ["--import", "tsx", ...clock, "server/main.ts", "--dev"], {
    env: {
      ...process.env,
      // Prevents pages from reloading after a change, which would interrupt a tool that uses them.
      STILL: "1",
      PORT: "0",
      DATA: dataFolder ?? process.env.DATA,
      AHEAD: String(savedWorld ? savedWorld.now - Date.now() : 0),
    },
    stdio: ["ignore", "pipe", "inherit"],
  });
  // Delete the folder only now, because the server saves its players once more when it ends.
  server.on("exit", () => dataFolder && rmSync(dataFolder, { recursive: true }));
  const ended = once(server, "exit");
  const address = await new Promise<string>((resolve, reject) => {
    server.on("exit", (code) => reject(new Error(`The server exited with code ${code}.`)));
    server.stdout.on("data", (part) => {
      const found = String(part).match(/http:\S+\//)?.[0];
      if (found) resolve(found);
    });
  });
  const stop = () => {
    server.kill();
    return ended;
  };
  return { address, stop };
}
