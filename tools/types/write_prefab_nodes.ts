import { join } from "node:path";
import { build, type Rolldown } from "vite";
import {
  type ComponentClass,
  findComponentClasses,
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
  const classes = findComponentClasses(["assets/scripts"]);
  addBoundComponents(prefabNodes, classes);
  const keys = new Set(classes.map(getNodesKey));
  const entries = [...prefabNodes]
    .filter(([key, paths]) => keys.has(key) && paths.size > 0)
    .map(([key, paths]) => `    "${key}": ${[...paths].map((path) => `"${path}"`).join(" | ")};`);
  const lines = [
    'import "#scripts/client_core/binding/bound_types";',
    'declare module "#scripts/client_core/binding/bound_types" {',
    "  interface PrefabNodes {",
    ...entries,
    "  }",
    "}\n",
  ];
  writeTypes("prefab_nodes.d.ts", lines.join("\n"));
}

/** Adds the nodes below components that no prefab has, because another class adds them to its nodes. */
function addBoundComponents(prefabNodes: Map<string, Set<string>>, classes: ComponentClass[]) {
  const count = prefabNodes.size;
  for (const { boundComponents, ...owner } of classes) {
    const ownerPaths = [...(prefabNodes.get(getNodesKey(owner)) ?? [])];
    for (const [path, type] of boundComponents) {
      const bound = classes.find(({ name, className }) => type === name || type === className);
      // Take the first node of a list such as "row[1-3]".
      const start = `${path.replace(/\[(\w+).*?\]/, "$1")}.`;
      const paths = ownerPaths
        .filter((each) => each.startsWith(start))
        .map((each) => each.slice(start.length));
      if (bound && paths.length > 0 && !prefabNodes.has(getNodesKey(bound)))
        prefabNodes.set(getNodesKey(bound), new Set(paths));
    }
  }
  // Repeat this for components that were found only now, and may add others.
  if (prefabNodes.size > count) addBoundComponents(prefabNodes, classes);
}
