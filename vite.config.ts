import { defineConfig } from "vitest/config";
import { builtTests } from "./tools/built_tests.ts";
import { componentNames } from "./tools/component_names.mjs";
import { resources } from "./tools/resources/plugin.ts";
import { updateWorker } from "./tools/update_worker.ts";

// Vite reads this file and what it imports with Node itself, which wants file endings.
export default defineConfig({
  // Any folder of any host can serve the built client.
  base: "./",
  plugins: [resources(), componentNames(), updateWorker(), builtTests()],
  build: { target: "es2022", assetsInlineLimit: 0, chunkSizeWarningLimit: 1000 },
  test: {
    environment: "node",
    // Days begin at an hour of the machine's time zone, and tests count on it.
    env: { TZ: "UTC" },
    // Many tests play the whole game, and a busy machine takes its time.
    testTimeout: 40_000,
    hookTimeout: 60_000,
    include: ["tests/**/*.test.ts"],
    exclude: ["tests/browser/**"],
    globalSetup: "tools/resources/test_setup.ts",
    server: { deps: { external: [/built_tests_/] } },
  },
});
