import { createPrefab } from "#engine/assets/prefab_module";
import { type NodeData, Prefab } from "#engine/prefab";

const modules = import.meta.glob<{ default?: unknown }>(
  ["/assets/resources/*/**/*.ts", "/assets/scene/*.ts"],
  { eager: true },
);

/**
 * Paths of the nodes in each prefab, by the prefab's path, and below each component in a prefab, by the
 * component's name. The root of a prefab may have the name of a component that is added later.
 */
export const prefabNodes = new Map<string, Set<string>>();

function addPaths(key: string, node: NodeData, parentPath = "") {
  const paths = prefabNodes.get(key) ?? new Set();
  prefabNodes.set(key, paths);
  for (const child of node.children ?? []) {
    paths.add(parentPath + child.name);
    addPaths(key, child, `${parentPath}${child.name}.`);
  }
}

/** Adds the components in a prefab, and in the prefabs that its components have as values. */
function addComponents(value: unknown) {
  if (value instanceof Prefab) {
    addPaths(value.data.name, value.data);
    addComponents(value.data);
  } else if (Array.isArray(value)) value.forEach(addComponents);
  else if (typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype) {
    const { components } = value as NodeData;
    if (Array.isArray(components)) for (const { type } of components) addPaths(type, value as NodeData);
    Object.values(value).forEach(addComponents);
  }
}

for (const [file, module] of Object.entries(modules)) {
  // Skip files without a default export, which only contain parts for prefabs.
  if (!module.default) continue;
  const path = file.replace(/^\/assets\/\w+\/|\.ts$/g, "");
  const prefab = createPrefab(path, module);
  addPaths(path, prefab.data);
  addComponents(prefab);
}
