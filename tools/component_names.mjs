import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";

const project = join(import.meta.dirname, "..");
const cache = join(project, ".cache");
const list = join(cache, "component_names.d.ts");

/** The names that classes in these folders are registered under. */
export function namesIn(folders) {
  const names = new Set();
  for (const folder of folders)
    for (const file of readdirSync(join(project, folder), { recursive: true, encoding: "utf8" })) {
      if (!file.endsWith(".ts")) continue;
      const code = readFileSync(join(project, folder, file), "utf8");
      for (const [, name] of code.matchAll(/\bcomponent\("([^"]+)"\)/g)) names.add(name);
    }
  return [...names].sort();
}

/** Tells the types which components there are, so that a misspelt name shows while it is written. */
export function writeComponentNames() {
  const text = `import "#engine/component";

declare module "#engine/component" {
  interface ComponentNames {
${namesIn(["engine", "assets/scripts", "assets/scene", "tests"])
  .map((name) => `    "${name}": true;\n`)
  .join("")}  }
}
`;
  if (existsSync(list) && readFileSync(list, "utf8") === text) return;
  mkdirSync(cache, { recursive: true });
  // A reader beside us sees the old list or the new one, never half of it.
  const draft = `${list}.${process.pid}`;
  writeFileSync(draft, text);
  renameSync(draft, list);
}

/** Keeps the list up to date with each build and test, and while somebody works. */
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
