import { type NodeData, Prefab } from "../prefab";

type Source = NodeData | (() => NodeData);

/** Creates the prefab of a module, which exports the data or a function that returns it. */
export function createPrefab(path: string, module: unknown): Prefab {
  const source = (module as { default?: Source }).default;
  const data = typeof source === "function" ? source() : source;
  if (!data?.name) throw new Error(`the module of "${path}" exports no prefab`);
  return new Prefab(data, path);
}

/** Yields all strings in a prefab, or in a list. Those of a prefab include the paths of its images. */
export function* findStrings(value: unknown): Generator<string> {
  if (typeof value === "string") yield value;
  else if (value instanceof Prefab) yield* findStrings(value.data);
  else if (Array.isArray(value)) for (const item of value) yield* findStrings(item);
  else if (typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype)
    for (const item of Object.values(value)) yield* findStrings(item);
}
