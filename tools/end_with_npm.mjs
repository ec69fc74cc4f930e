import { spawnSync } from "node:child_process";

/**
 * npm that is ended does not always tell what it started, which would go on serving, with the players' files in
 * its hands. So we look after it, and end as if told to.
 */
export function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return;
  const npm = starter();
  const look = () => {
    if (!isAlive(npm)) process.kill(process.pid, "SIGTERM");
  };
  setInterval(look, 500).unref();
}

/** npm may have put a shell between itself and us, which outlives it. */
function starter() {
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
