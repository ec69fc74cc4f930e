/** Writes the types with which the compiler checks names of components and paths of nodes. */
import { writeComponentNames } from "./component_names.ts";
import { writePrefabNodes } from "./write_prefab_nodes.ts";

writeComponentNames();
try {
  await writePrefabNodes();
} catch (error) {
  // Only warn, so that `npm run types` goes on to the compiler, which reports the broken prefab as well.
  console.warn(`The compiler doesn't know the latest nodes, because a prefab fails to load: ${error}`);
}
