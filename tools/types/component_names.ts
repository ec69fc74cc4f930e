import { type ComponentClass, findComponentClasses, getNodesKey } from "./component_classes.ts";
import { createSourceMap } from "./source_map.ts";
import { writeTypes } from "./write_types.ts";

const FILE = "component_names.d.ts";

const getType = ({ isExported, module, className }: ComponentClass) =>
  isExported ? `import("../${module}").${className}` : "Component";

/** Extends a class by the key of its nodes in `PrefabNodes`. */
const extendClass = (each: ComponentClass) =>
  `declare module "../${each.module}" { interface ${each.className} { [nodesKey]?: NodesOf<"${getNodesKey(each)}"> } }`;

/**
 * Writes the types of all components by their names, and the key by which the compiler finds the nodes of each
 * class. Returns false if nothing has changed.
 */
export function writeComponentNames() {
  const classes = findComponentClasses(["engine", "assets/scripts", "assets/scene", "tests"]);
  const screens = classes.filter(({ isExported, module }) => isExported && module.startsWith("assets/"));
  const names = classes.filter(({ name }) => name).map((each) => `    "${each.name}": ${getType(each)};`);
  const start = [
    'import type { NodesOf, nodesKey } from "#scripts/client_core/binding/bound_types";',
    'declare module "#engine/component" {',
    "  interface ComponentNames {",
    ...names.sort(),
    "  }",
    "}",
  ];
  const extensions = screens.map(extendClass);
  // Without this map, "Go to definition" would show the extension of a class as well.
  const mappings = screens.map(({ module, className, line, column }, index) => ({
    generatedLine: start.length + index,
    generatedColumn: extensions[index].indexOf(` ${className} {`) + 1,
    source: `../${module}.ts`,
    line,
    column,
  }));
  writeTypes(`${FILE}.map`, createSourceMap(FILE, mappings));
  return writeTypes(FILE, [...start, ...extensions, `//# sourceMappingURL=${FILE}.map\n`].join("\n"));
}
