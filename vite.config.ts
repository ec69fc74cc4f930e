import { availableParallelism, totalmem } from "node:os";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { builtTests } from "./tools/built_tests.ts";
import { componentNames } from "./tools/component_names.mjs";
import { resources } from "./tools/resources/plugin.ts";
import { updateWorker } from "./tools/update_worker.ts";

/** Each script costs a way to the server and back, so those that are needed together come as one. */
const scriptGroups = [
  { name: "libraries", tags: ["$initial" as const], test: /node_modules/ },
  // Scenes need these, and the page's own script waits for the first scene: it must not be among them.
  {
    name: "start",
    tags: ["$initial" as const],
    test: (id: string) => !/assets.main\.ts$|index\.html/.test(id),
  },
  { name: "kit", test: /assets.kit/ },
  // With all that it imports.
  { name: "game", test: /load_list/ },
  { name: "hall_screens", test: /hall_screens/ },
];

/** Ad blockers go by names: a script that calls itself an ad never comes. */
const scriptName = ({ name }: { name: string }) => `assets/${name.replace(/(?<=^|_)ad_/g, "")}-[hash].js`;

/** In the head, where the build puts it, the style sheet would keep the page white until it has come. */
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

/** What each core may take of half the memory, in megabytes. A container may have less than its machine. */
const memoryOfCore =
  Math.min(totalmem(), process.constrainedMemory() || totalmem()) / 2 ** 21 / availableParallelism();

// Vite reads this file and what it imports with Node itself, which wants file endings.
export default defineConfig({
  // Any folder of any host can serve the built client.
  base: "./",
  plugins: [resources(), componentNames(), updateWorker(), styleSheetLast, builtTests()],
  build: {
    target: ["es2022", "safari16"],
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: { output: { codeSplitting: { groups: scriptGroups }, chunkFileNames: scriptName } },
  },
  test: {
    environment: "node",
    // Days begin at an hour of the machine's time zone, and tests count on it.
    env: { TZ: "UTC" },
    // Many tests play the whole game, and a busy machine takes its time.
    testTimeout: 40_000,
    hookTimeout: 60_000,
    // Processes that never collect their garbage take a gigabyte and more each. None needs 500 megabytes.
    execArgv: [`--max-old-space-size=${Math.max(500, Math.round(memoryOfCore))}`],
    include: ["tests/**/*.test.ts"],
    exclude: ["tests/browser/**"],
    globalSetup: "tools/resources/test_setup.ts",
    server: { deps: { external: [/fresh_modules/] } },
  },
});
