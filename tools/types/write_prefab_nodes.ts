import { readFileSync } from "node:fs";
import { join } from "node:path";
import { build, type Rolldown } from "vite";
import {
  type AddedComponent,
  type ComponentClass,
  getComponentClasses,
  getNodesKey,
  projectFolder,
} from "./component_classes.ts";
import { writeTypes } from "./write_types.ts";

/** Writes the paths of the nodes that classes can bind. */
export async function writePrefabNodes() {
  // Bundle the prefabs, because loading them file by file takes several times as long.
  const { output } = (await build({
    configFile: false,
    root: projectFolder,
    publicDir: false,
    logLevel: "silent",
    build: {
      ssr: join(import.meta.dirname, "prefab_nodes.ts"),
      write: false,
      minify: false,
      rolldownOptions: { output: { codeSplitting: false } },
    },
  })) as Rolldown.RolldownOutput;
  const { prefabNodes }: typeof import("./prefab_nodes.ts") = await import(
    `data:text/javascript,${encodeURIComponent(output[0].code)}`
  );
  const classes = getComponentClasses(["assets/scripts"]);
  classes.find(({ name }) => name === "hall_main_view")?.addedComponents.push(...readHallIcons());
  const lines = [
    'import "#scripts/client_core/binding/bound_types";',
    'declare module "#scripts/client_core/binding/bound_types" {',
    "  interface PrefabNodes {",
    ...[...findNodesOfClasses(prefabNodes, classes)]
      .filter(([, paths]) => paths.size > 0)
      .map(([key, paths]) => `    "${key}": ${[...paths].map((path) => `"${path}"`).join(" | ")};`),
    "  }",
    "}\n",
  ];
  writeTypes("prefab_nodes.d.ts", lines.join("\n"));
}

/** Returns the components that the hall adds to its icons. */
function readHallIcons() {
  const code = readFileSync(join(projectFolder, "assets/scripts/hall/hall_entrances.ts"), "utf8");
  return [...code.matchAll(/\["([^"]+)", "(\w+)"\]/g)].map(([, path, name]): AddedComponent => [path, name]);
}

/** Returns the nodes of all classes by `getNodesKey`. `nodes` has those that are named by a prefab. */
function findNodesOfClasses(nodes: Map<string, Set<string>>, classes: ComponentClass[]) {
  const getPaths = (each: ComponentClass): Set<string> => {
    const key = getNodesKey(each);
    const known = nodes.get(key);
    if (known) return known;
    const paths = new Set<string>();
    // Store this first, because two classes may depend on each other.
    nodes.set(key, paths);
    for (const other of classes) {
      // A parent class has the nodes of the classes that extend it.
      if (other.parentName === each.className) for (const path of getPaths(other)) paths.add(path);
      // An added component has the nodes below the one that it is added to.
      for (const [path, component] of other.addedComponents)
        if (component === each.name || component === each.className)
          for (const below of getPathsBelow(path, getPaths(other))) paths.add(below);
    }
    return paths;
  };
  return new Map(classes.map((each) => [getNodesKey(each), getPaths(each)]));
}

function getPathsBelow(path: string, paths: ReadonlySet<string>) {
  // Take the first node of a list such as "row[1-3]".
  const start = path && `${path.replace(/\[(\w+).*?\]/, "$1")}.`;
  return [...paths].filter((each) => each.startsWith(start)).map((each) => each.slice(start.length));
}
