import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";

const project = join(import.meta.dirname, "..");
const cache = join(project, ".cache");
const list = join(cache, "component_names.d.ts");

/** Returns the names under which the classes in these folders are registered. */
export function findComponentNames(folders) {
  const names = new Set();
  for (const folder of folders)
    for (const file of readdirSync(join(project, folder), { recursive: true, encoding: "utf8" })) {
      if (!file.endsWith(".ts")) continue;
      const code = readFileSync(join(project, folder, file), "utf8");
      for (const [, name] of code.matchAll(/\bcomponent\("([^"]+)"\)/g)) names.add(name);
    }
  return [...names].sort();
}

/** Writes the types of all component names, so that the editor reports a misspelled one. */
export function writeComponentNames() {
  const text = `import "#engine/component";

declare module "#engine/component" {
  interface ComponentNames {
${findComponentNames(["engine", "assets/scripts", "assets/scene", "tests"])
  .map((name) => `    "${name}": true;\n`)
  .join("")}  }
}
`;
  if (existsSync(list) && readFileSync(list, "utf8") === text) return;
  mkdirSync(cache, { recursive: true });
  // Write a draft and rename it, so that other processes never read half of the file.
  const draft = `${list}.${process.pid}`;
  writeFileSync(draft, text);
  renameSync(draft, list);
}

/** Vite plugin that updates the list with each build and test run, and during development. */
export function componentNames() {
  return {
    name: "component-names",
    configResolved: writeComponentNames,
    configureServer({ watcher }) {
      let waiting;
      watcher.on("all", (_event, file) => {
        if (!file.endsWith(".ts")) return;
        clearTimeout(waiting);
        waiting = setTimeout(writeComponentNames, 100);
      });
    },
  };
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) writeComponentNames();
