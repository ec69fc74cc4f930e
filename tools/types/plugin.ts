import { type ChildProcess, spawn } from "node:child_process";
import type { Plugin } from "vite";
import { projectFolder } from "./component_classes.ts";
import { writeComponentNames } from "./component_names.ts";

/** Keeps the generated types up to date, with each build and during development. */
export function generatedTypes(): Plugin {
  let writer: ChildProcess | undefined;
  /** Writes all types in a separate process, so that no page waits for them. */
  const writeAll = () => {
    writer?.kill();
    writer = spawn(process.execPath, ["--import", "tsx", "tools/types/main.ts"], {
      cwd: projectFolder,
      stdio: "ignore",
    });
  };
  return {
    name: "generated-types",
    configResolved({ server }) {
      // Neither tests nor tools that start a server without watching files need the types.
      if (!process.env.VITEST && server.watch !== null) writeAll();
    },
    configureServer({ watcher }) {
      let waiting: NodeJS.Timeout | undefined;
      let hasPrefabChanged = false;
      watcher.on("all", (_event, file) => {
        if (!file.endsWith(".ts")) return;
        hasPrefabChanged ||= /[\\/]assets[\\/](kit|resources|scene)[\\/]/.test(file);
        clearTimeout(waiting);
        waiting = setTimeout(() => {
          if (hasPrefabChanged || writeComponentNames()) writeAll();
          hasPrefabChanged = false;
        }, 100);
      });
    },
  };
}
