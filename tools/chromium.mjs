import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
const usual = [
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe",
  // Installed with every version of Windows.
  "C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe",
];

/** Returns the path of the browser for tests: the one named by CHROMIUM, or one that is installed. */
export function findChromium() {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const places = [...folders.flatMap((folder) => names.map((name) => join(folder, name))), ...usual];
  return process.env.CHROMIUM ?? places.find((place) => existsSync(place));
}

export const BROWSER_ADVICE = "Install Chromium or Chrome, or set CHROMIUM to its path.";

/**
 * Returns the path of the browser for tests. Throws an error with advice if there is none. Call this before
 * starting a server, which would otherwise keep running.
 */
export function requireChromium() {
  const path = findChromium();
  if (path && existsSync(path)) return path;
  throw new Error(`No browser found${path ? ` at ${path}` : ""}. ${BROWSER_ADVICE}`);
}

/** Installs a browser from the system's packages, if there is none and the user may do so. */
export function installChromium() {
  if (findChromium()) return;
  const apt = (...args) =>
    // Wait if another installation is running.
    spawnSync("apt-get", ["-o", "DPkg::Lock::Timeout=120", ...args], {
      stdio: ["ignore", "ignore", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    }).status === 0;
  if (process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) {
    console.log("Installing Chromium ...");
    apt("update", "-q");
    apt("install", "-y", "-q", "--no-install-recommends", "chromium");
  }
}
