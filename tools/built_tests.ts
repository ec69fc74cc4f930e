import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { pathToFileURL } from "node:url";
import { build, normalizePath, type Plugin } from "vite";
import type {} from "vitest/config";

/** Path of the project, with "/" on every system, because Vite names modules like that. */
const projectFolder = normalizePath(join(import.meta.dirname, ".."));
const testsFolder = `${projectFolder}/tests`;
const cacheFolder = join(projectFolder, ".cache");
const freshModulesPath = join(import.meta.dirname, "fresh_modules.mjs");
const requireFromVitest = createRequire(createRequire(import.meta.url).resolve("vitest"));
/** Vitest's mocks, which are built like a test, so that each test file gets its own. */
const MOCKS_NAME = "vitest_mocks";

/**
 * Builds all tests and the game once per run, and lets test files share processes. Loading the game file by
 * file, in a process for each test file, takes several times as much processor time as the tests themselves.
 */
export function builtTests(): Plugin {
  let builtFolder: string | undefined;
  let builtFiles: string[] = [];
  return {
    name: "built-tests",
    async configureVitest({ vitest, project: { config } }) {
      // Build nothing in watch mode, where only changed files are loaded again.
      if (vitest.config.watch) return;
      const testFiles = readdirSync(testsFolder, { recursive: true, encoding: "utf8" })
        .filter((file) => file.endsWith(".test.ts") && !file.startsWith("browser"))
        .map((file) => normalizePath(join(testsFolder, file)));
      const namedFiles = testFiles.filter((file) =>
        process.argv.slice(2).some((argument) => isNamed(file, argument)),
      );
      builtFiles = (namedFiles.length > 0 ? namedFiles : testFiles).filter(
        (file) => !needsSeparateModules(file),
      );
      if (builtFiles.length === 0) return;
      mkdirSync(cacheFolder, { recursive: true });
      const folder = mkdtempSync(join(cacheFolder, "built_tests_"));
      process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
      try {
        await buildAll(builtFiles, folder);
        builtFolder = folder;
        config.isolate = false;
      } catch (error) {
        // Only warn, because one broken file must not prevent the tests that don't need it.
        vitest.logger.warn(`Bundling the tests failed, so they load file by file, which is slower: ${error}`);
      }
    },
    load(id) {
      if (!builtFolder || !id.endsWith(".test.ts")) return;
      const run = builtFiles.includes(id)
        ? `runAnew(${JSON.stringify(getBuiltPath(builtFolder, id))}, ${JSON.stringify(join(builtFolder, `${MOCKS_NAME}.cjs`))})`
        : `await import(${JSON.stringify(`${id}?anew`)})`;
      return `import { undoTestFile, runAnew } from ${JSON.stringify(freshModulesPath)}; undoTestFile(); ${run}`;
    },
  };
}

/** Whether a test needs separate modules, as Vitest loads them. */
const needsSeparateModules = (file: string) => readFileSync(file, "utf8").includes("vi.resetModules()");

/** Whether a test is named on the command line. If some are, the others aren't built. */
const isNamed = (file: string, argument: string) =>
  argument.startsWith("tests/") && file.startsWith(`${projectFolder}/${argument}`);

const getEntryName = (file: string) => file.slice(testsFolder.length + 1).replace(/\.ts$/, "");
const getBuiltPath = (folder: string, file: string) => join(folder, `${getEntryName(file)}.cjs`);

async function buildAll(files: string[], outDir: string) {
  const mocks = normalizePath(requireFromVitest.resolve("@vitest/spy"));
  await build({
    configFile: false,
    logLevel: "error",
    publicDir: false,
    plugins: [keepSourcePaths()],
    build: {
      ssr: true,
      target: "node20",
      outDir,
      sourcemap: true,
      rolldownOptions: {
        input: {
          ...Object.fromEntries(files.map((file) => [getEntryName(file), file])),
          [MOCKS_NAME]: mocks,
        },
        output: {
          format: "cjs",
          entryFileNames: "[name].cjs",
          chunkFileNames: "chunks/[name].cjs",
          // Run only the modules that a test imports, although one file contains the whole game.
          strictExecutionOrder: true,
          codeSplitting: {
            groups: [{ name: "game", test: (id: string) => id !== mocks && !files.includes(id) }],
          },
        },
      },
    },
  });
}

/** Lets built modules still find the files next to their source. */
export function keepSourcePaths(): Plugin {
  return {
    name: "own-places",
    transform(code, id) {
      if (!/\.m?[tj]s$/.test(id) || !/import\.meta\.(url|dirname)/.test(code)) return;
      const sourcePaths = { url: pathToFileURL(id).href, dirname: dirname(id) };
      return {
        code: code.replace(/import\.meta\.(url|dirname)/g, (_, property: keyof typeof sourcePaths) =>
          JSON.stringify(sourcePaths[property]),
        ),
        map: null,
      };
    },
  };
}
