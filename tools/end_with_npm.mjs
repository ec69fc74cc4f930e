import { spawnSync } from "node:child_process";

/**
 * Ends this process when npm has ended. npm doesn't always notify the processes that it started, so the
 * server would keep running, and keep the players' files open.
 */
export function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return;
  const npm = findNpmProcessId();
  const check = () => {
    if (!isAlive(npm)) process.kill(process.pid, "SIGTERM");
  };
  setInterval(check, 500).unref();
}

/** Returns the ID of npm's process. There may be a shell in between, which outlives npm. */
function findNpmProcessId() {
  const { stdout } = spawnSync("ps", ["-o", "ppid=,args=", "-p", String(process.ppid)], { encoding: "utf8" });
  const [, behindShell] = /^\s*(\d+) .*start\.mjs/.exec(stdout ?? "") ?? [];
  return Number(behindShell ?? process.ppid);
}

function isAlive(id) {
  try {
    return process.kill(id, 0);
  } catch (error) {
    return error.code === "EPERM";
  }
}
