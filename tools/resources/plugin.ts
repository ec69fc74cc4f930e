import type { Plugin } from "vite";
import { compressTexts } from "../compress.ts";
import { buildResources, markOf, publicFolder, resourcesSource } from "./build.ts";

/** Keeps the built resources up to date with their folder: for the build, and while somebody works on them. */
export function resources(): Plugin {
  /** Where the build writes; nothing while somebody works or tests. */
  let output: string | undefined;
  let mark = "";
  return {
    name: "resources",
    config: () => ({ publicDir: publicFolder }),
    async configResolved({ command, build }) {
      if (process.env.VITEST) return;
      mark = markOf(JSON.stringify(buildResources()));
      if (command !== "build") return;
      output = build.outDir;
      await compressTexts(publicFolder);
    },
    // They change no script, and whoever has the page open is to see that it is old.
    transformIndexHtml: (page) => page.replace("<html", `$& data-resources="${mark}"`),
    configureServer({ watcher, ws }) {
      let waiting: NodeJS.Timeout | undefined;
      const refresh = () => {
        try {
          buildResources();
          ws.send({ type: "full-reload" });
        } catch (error) {
          // A file that is half written, or wrong: its next change comes here again.
          console.error(String(error));
        }
      };
      watcher.add(resourcesSource);
      watcher.on("all", (_event, file) => {
        if (!file.startsWith(resourcesSource) || file.endsWith(".ts")) return;
        clearTimeout(waiting);
        waiting = setTimeout(refresh, 100);
      });
    },
    async closeBundle() {
      if (output) await compressTexts(output);
    },
  };
}
