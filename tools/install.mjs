import { spawnSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";

const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node.js 20.19 or later is needed; this is ${process.versions.node}.`);
  process.exit(1);
}
if (process.platform === "win32" && process.arch === "arm64") {
  console.error(
    "The database library does not support Node.js for ARM on Windows. Install Node.js for x64, which also runs on ARM.",
  );
  process.exit(1);
}

process.chdir(join(import.meta.dirname, ".."));

const readPackages = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, "utf8")).packages : {});

/** Whether the database's native library for this platform is installed. Some npm settings leave it out. */
function hasDatabase() {
  try {
    return Boolean(createRequire(import.meta.url)("libsql"));
  } catch {
    return false;
  }
}

/** Installs the packages if one of them is missing or has the wrong version. */
export function installPackages() {
  const present = readPackages("node_modules/.package-lock.json");
  const wanted = Object.entries(readPackages("package-lock.json"));
  if (
    wanted.every(
      ([path, { version, optional }]) => !path || optional || present[path]?.version === version,
    ) &&
    hasDatabase()
  )
    return;
  console.log("Installing packages ...");
  // Use a shell, because Windows can't start npm without one.
  const { status } = spawnSync("npm ci --include=dev --include=optional --no-audit --no-fund", {
    stdio: "inherit",
    shell: true,
  });
  if (status !== 0) process.exit(status ?? 1);
  if (process.platform === "win32" && !hasDatabase()) {
    console.error(
      "The database library does not load, because the Visual C++ Redistributable is missing. Install it from https://aka.ms/vs/17/release/vc_redist.x64.exe and start again.",
    );
    process.exit(1);
  }
}
