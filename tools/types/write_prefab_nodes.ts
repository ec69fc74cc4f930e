import { join } from "node:path";
import { build, type Rolldown } from "vite";
import { findComponentClasses, projectFolder } from "./component_classes.ts";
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
  const keys = new Set(findComponentClasses(["assets/scripts"]).map(({ resPath, name }) => resPath ?? name));
  const entries = [...prefabNodes]
    .filter(([key]) => keys.has(key))
    .map(([key, paths]) => `    "${key}": ${[...paths].map((path) => `"${path}"`).join(" | ") || "never"};`);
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
