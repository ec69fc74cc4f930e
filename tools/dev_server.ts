import { spawn } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Starts the services with the client as it stands on the disk, with players of their own unless DATA names some. */
export async function startDevServer() {
  const own = process.env.DATA ? undefined : mkdtempSync(join(tmpdir(), "gloops-"));
  const server = spawn("node", ["--import", "tsx", "server/main.ts", "--dev"], {
    env: {
      ...process.env,
      // A page that reloads on a change would end what a tool does in it.
      STILL: "1",
      PORT: String(21000 + Math.floor(Math.random() * 9000)),
      DATA: process.env.DATA ?? own,
    },
    stdio: ["ignore", "pipe", "inherit"],
  });
  // It writes its players once more when it ends.
  server.on("exit", () => own && rmSync(own, { recursive: true }));
  const address = await new Promise<string>((resolve) => {
    server.stdout.on("data", (part) => {
      const found = String(part).match(/http:\S+\//)?.[0];
      if (found) resolve(found);
    });
  });
  return { address, stop: () => server.kill() };
}
