import { spawn } from "node:child_process";
import { endWithNpm } from "./end_with_npm.mjs";
import { installPackages } from "./install.mjs";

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
  const services = spawn(process.execPath, [...watch, "server/main.ts", "--dev"], { stdio: "inherit" });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => services.kill());
  services.on("exit", (code) => process.exit(code ?? 0));
} else {
  await import("./build.mjs");
  const { register } = await import("tsx/esm/api");
  register();
  await import("../server/main.ts");
}
