import type { Plugin } from "vite";
import { compressTexts } from "../compress.ts";
import { buildResources, getContentHash, publicFolder, resourcesSource } from "./build.ts";

/** Keeps the built resources up to date with `assets/resources`, for builds and during development. */
export function resources(): Plugin {
  /** Output folder of the build; undefined during development and tests. */
  let output: string | undefined;
  let resourcesHash = "";
  return {
    name: "resources",
    config: () => ({ publicDir: publicFolder }),
    async configResolved({ command, build }) {
      if (process.env.VITEST) return;
      resourcesHash = getContentHash(JSON.stringify(buildResources()));
      if (command !== "build") return;
      output = build.outDir;
      await compressTexts(publicFolder);
    },
    // Add an attribute that tells an open page when it is out of date, because new resources change no
    // script.
    transformIndexHtml: (page) => page.replace("<html", `$& data-resources="${resourcesHash}"`),
    configureServer({ watcher, ws }) {
      let waiting: NodeJS.Timeout | undefined;
      const refresh = () => {
        try {
          buildResources();
          ws.send({ type: "full-reload" });
        } catch (error) {
          // Only report the error. The file may be incomplete or invalid, and its next change triggers this
          // again.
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
