import { changedNodes } from "../../engine/node";
import { instantiate, type NodeData } from "../../engine/prefab";
import { printRatio } from "../ratio";
import "../../engine/widgets/label";
import "../../engine/widgets/sprite";

const createRow = (i: number): NodeData => ({
  name: `row${i}`,
  y: -80 * i,
  width: 600,
  height: 72,
  components: [{ type: "Sprite", values: { frame: "images/kit/row", mode: "sliced" } }],
  children: ["icon", "name", "count"].map((name, x) => ({
    name,
    x: 100 * x,
    components: [
      name === "icon"
        ? { type: "Sprite", values: { frame: "images/item/item_11011001" } }
        : { type: "Label", values: { text: name } },
    ],
  })),
});
const screen: NodeData = { name: "screen", children: Array.from({ length: 50 }, (_, i) => createRow(i)) };

/** Copies plain data. `structuredClone` is slower, and would make our own result look better. */
function copy<T>(value: T): T {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map(copy) as T;
  const twin: Record<string, unknown> = {};
  for (const key in value) twin[key] = copy(value[key]);
  return twin as T;
}

printRatio(
  "instantiating a prefab of 200 nodes, relative to copying its data",
  () => {
    instantiate(screen);
    // Clear the list, as the renderer does in every frame. Otherwise no node would ever be released.
    changedNodes.length = 0;
  },
  () => copy(screen),
  3,
);
