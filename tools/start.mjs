import { spawn } from "node:child_process";
import { once } from "node:events";
import { endWithNpm } from "./end_with_npm.mjs";
import { installPackages } from "./install.mjs";

/** Runs another process, which ends together with this one, and returns its exit code. */
async function run(...args) {
  const worker = spawn(process.execPath, args, { stdio: "inherit" });
  const signals = ["SIGINT", "SIGTERM", "SIGHUP"];
  const end = () => worker.kill();
  for (const signal of signals) process.on(signal, end);
  const [code, signal] = await once(worker, "exit");
  // Name the probable cause, because the system doesn't say why it killed the process.
  if (signal === "SIGKILL") console.error("\n  The system killed the process: memory probably ran out.\n");
  // Handle signals in this process from here on.
  for (const signal of signals) process.off(signal, end);
  return code;
}

endWithNpm();
if (process.argv.includes("--dev")) {
  installPackages();
  // The server restarts when one of its files or tables changes. The client's files are watched separately.
  const watch = [
    "node_modules/tsx/dist/cli.mjs",
    "watch",
    "--include",
    "assets/resources/ClientConfig/*.json",
  ];
  process.exit((await run(...watch, "server/main.ts", "--dev")) ?? 0);
} else {
  // Build in a separate process, because the server would otherwise keep the memory that the build takes.
  const code = await run("tools/build.mjs");
  if (code !== 0) process.exit(code ?? 1);
  const { register } = await import("tsx/esm/api");
  register();
  await import("../server/main.ts");
}
