import { type ComponentClass, getComponentClasses, getNodesKey } from "./component_classes.ts";
import { createSourceMap } from "./source_map.ts";
import { writeTypes } from "./write_types.ts";

const FILE = "component_names.d.ts";

const getType = ({ isExtensible, typeParameter, module, className }: ComponentClass) =>
  isExtensible && !typeParameter ? `import("../${module}").${className}` : "Component";

/** Extends a class by the key of its nodes in `PrefabNodes`. */
function extendClass(each: ComponentClass) {
  const type = each.typeParameter ? `${each.className}<${each.typeParameter}>` : each.className;
  return `declare module "../${each.module}" { interface ${type} { [nodesKey]?: NodesOf<"${getNodesKey(each)}", ${type}> } }`;
}

/**
 * Writes the types of all components by their names, and the key by which the compiler finds the nodes of each
 * class. Returns false if nothing has changed.
 */
export function writeComponentNames() {
  const classes = getComponentClasses(["engine", "assets/scripts", "assets/scene", "tests"]);
  const screens = classes.filter(({ isExtensible, module }) => isExtensible && module.startsWith("assets/"));
  // Reverse the list, so that a test that replaces a component of the game doesn't change its type.
  const named = classes.filter(({ name }) => name).toReversed();
  const typesByName = new Map(named.map((each) => [each.name, getType(each)]));
  const start = [
    'import type { NodesOf, nodesKey } from "#scripts/client_core/binding/bound_types";',
    'declare module "#engine/component" {',
    "  interface ComponentNames {",
    ...[...typesByName].map(([name, type]) => `    "${name}": ${type};`).sort(),
    "  }",
    "}",
  ];
  const extensions = screens.map(extendClass);
  // Without this map, "Go to definition" would show the extension of a class as well.
  const mappings = screens.map(({ module, className, line, column }, index) => ({
    generatedLine: start.length + index,
    generatedColumn: extensions[index].indexOf(`interface ${className}`) + "interface ".length,
    source: `../${module}.ts`,
    line,
    column,
  }));
  writeTypes(`${FILE}.map`, createSourceMap(FILE, mappings));
  // Also list what the nodes of some classes depend on, so that a change in it isn't overlooked.
  const relations = classes.map(({ parentName, addedComponents }) => [parentName, addedComponents]);
  const end = [`// ${JSON.stringify(relations)}`, `//# sourceMappingURL=${FILE}.map\n`];
  return writeTypes(FILE, [...start, ...extensions, ...end].join("\n"));
}
