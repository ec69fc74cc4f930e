import type { NodeData } from "#engine/prefab";
import { type NodeOptions, node, part, sprite } from "./build";

/** Scenery of a fight: the name of its folder in `images/fighting_bg/`. */
export type SceneryName = "arena" | "worldboss" | "grass" | "mine" | "palace" | "valley";

/** Size of the scenery: three images side by side, so that it fills any window. */
const SCENERY_SIZE = { width: 3 * 1440, height: 560 };

/** The scenery of a fight, by default the arena: sky, objects and ground. */
export const fightScenery = (options: NodeOptions = {}, name: SceneryName = "arena") =>
  node(
    "grounds",
    { ...SCENERY_SIZE, ...options },
    ["bg0", "bg1", "bg3"].map((layer) =>
      sprite(layer, `images/fighting_bg/${name}/${layer}`, { ...SCENERY_SIZE, mode: "tiled" }),
    ),
  );

/** A section of the scenery with rounded corners, behind `children`. */
export const framedScenery = (
  size: { width: number; height: number; top: number },
  children: NodeData[],
  name?: SceneryName,
) =>
  node("stage", size, [
    node("view", { ...size, top: undefined, components: [part("Mask", { shape: "rounded", radius: 22 })] }, [
      fightScenery({ y: 10, scale: 0.62 }, name),
    ]),
    ...children,
  ]);
