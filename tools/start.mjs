import { spawn } from "node:child_process";
import { once } from "node:events";
import { endWithNpm } from "./end_with_npm.mjs";
import { installPackages } from "./install.mjs";

/** Lets another process work, which ends with this one, and gives its exit code. */
async function run(...args) {
  const worker = spawn(process.execPath, args, { stdio: "inherit" });
  const signals = ["SIGINT", "SIGTERM", "SIGHUP"];
  const end = () => worker.kill();
  for (const signal of signals) process.on(signal, end);
  const [code, signal] = await once(worker, "exit");
  // Which the system does without a word.
  if (signal === "SIGKILL") console.error("\n  The system has ended this. Perhaps memory is short.\n");
  // From now on they are meant for this process.
  for (const signal of signals) process.off(signal, end);
  return code;
}

endWithNpm();
if (process.argv.includes("--dev")) {
  installPackages();
  // Services start anew when one of their files or tables changes; the client's files are watched by themselves.
  const watch = [
    "node_modules/tsx/dist/cli.mjs",
    "watch",
    "--include",
    "assets/resources/ClientConfig/*.json",
  ];
  process.exit((await run(...watch, "server/main.ts", "--dev")) ?? 0);
} else {
  // By itself: the services would hold the memory that it takes for as long as they run.
  const code = await run("tools/build.mjs");
  if (code !== 0) process.exit(code ?? 1);
  const { register } = await import("tsx/esm/api");
  register();
  await import("../server/main.ts");
}
