import { availableParallelism, totalmem } from "node:os";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { builtTests } from "./tools/built_tests.ts";
import { resources } from "./tools/resources/plugin.ts";
import { generatedTypes } from "./tools/types/plugin.ts";
import { updateWorker } from "./tools/update_worker.ts";

/** Scripts that are needed together are bundled, because each one costs a round trip to the server. */
const scriptGroups = [
  { name: "libraries", tags: ["$initial" as const], test: /node_modules/ },
  // Scripts that scenes need. The page's own script must not be in this group, because it waits for the first
  // scene.
  {
    name: "start",
    tags: ["$initial" as const],
    test: (id: string) => !/assets.main\.ts$|index\.html/.test(id),
  },
  { name: "kit", test: /assets.kit/ },
  // A script for `load_list`, with everything that it imports.
  { name: "game", test: /load_list/ },
  { name: "hall_screens", test: /hall_screens/ },
];

/** Returns the file name of a script. Ad blockers block scripts by name, so none may be named after an ad. */
const getScriptName = ({ name }: { name: string }) => `assets/${name.replace(/(?<=^|_)ad_/g, "")}-[hash].js`;

/** Moves the style sheet out of the head, where it would keep the page white until it has loaded. */
const styleSheetLast: Plugin = {
  name: "style-sheet-last",
  apply: "build",
  transformIndexHtml: {
    order: "post",
    handler(page) {
      const [link = ""] = page.match(/ *<link rel="stylesheet".*\n/) ?? [];
      return page.replace(link, "").replace("</body>", `${link.trim()}</body>`);
    },
  },
};

/** Each core's share of half the memory, in megabytes. A container may have less memory than its machine. */
const memoryPerCoreMB =
  Math.min(totalmem(), process.constrainedMemory() || totalmem()) / 2 ** 21 / availableParallelism();

// Vite loads this file and its imports with Node itself, which requires file extensions.
export default defineConfig({
  // Use relative paths, so that any folder of any host can serve the built client.
  base: "./",
  plugins: [resources(), generatedTypes(), updateWorker(), styleSheetLast, builtTests()],
  build: {
    target: ["es2022", "safari16"],
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: { output: { codeSplitting: { groups: scriptGroups }, chunkFileNames: getScriptName } },
  },
  test: {
    environment: "node",
    // Fix the time zone, because the game's days begin at a certain hour of the local time, and tests rely on
    // that.
    env: { TZ: "UTC" },
    // Allow more time, because many tests play the whole game, which takes long on a busy machine.
    testTimeout: 40_000,
    hookTimeout: 60_000,
    // Limit the memory of each process. Without a limit, they don't collect their garbage and take a gigabyte
    // or more. None needs 500 MB.
    execArgv: [`--max-old-space-size=${Math.max(500, Math.round(memoryPerCoreMB))}`],
    include: ["tests/**/*.test.ts"],
    exclude: ["tests/browser/**"],
    globalSetup: "tools/resources/test_setup.ts",
    server: { deps: { external: [/fresh_modules/] } },
  },
});
