import type { ComponentName } from "#engine/component";
import { Prefab } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { textStyles } from "#kit/text";
import { scrollArea } from "#kit/windows";

/** Size of the window's panel, which the view fills. */
export const PANEL_SIZE = { width: 700, height: 1120 };

const DISC_WIDTH = 108;

const stateDisc = (name: string, color: string) =>
  sprite(name, `images/kit/round_${color}`, {
    width: DISC_WIDTH,
    height: DISC_WIDTH,
    active: name === "unlock",
  });

/**
 * A talent. The tree may move the content of its layers to shared nodes, so that all talents are drawn
 * together.
 */
export const masteryPoint = (name: string, options: NodeOptions = {}) =>
  node(name, { width: 116, height: 124, components: [pressable()], ...options }, [
    sprite("select", "images/kit/skill_ring", { width: 146, height: 146, active: false }),
    node("bg", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      stateDisc("unlock", "blue"),
      stateDisc("in_progress", "purple"),
      stateDisc("complete", "yellow"),
    ]),
    node("icon_layer", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      sprite("icon:spr", "", { y: 6, width: 68, height: 68 }),
      sprite("infinite", "images/icon/upgrade", { x: -42, y: 38, width: 38, height: 38, active: false }),
      badge("redpoint", { x: 44, y: 42, width: 34, height: 34, active: false }),
    ]),
    node("label_layer", { width: DISC_WIDTH, height: DISC_WIDTH }, [
      label("stage:lab", "", textStyles.bright, { y: -44, width: 100, height: 34 }),
      label("complete_stage:lab", "", textStyles.gold, { y: -44, width: 100, height: 34, active: false }),
      label("test:lab", "", textStyles.brightTiny, { y: 60, width: 110, height: 28 }),
    ]),
  ]);

interface TreeArea {
  area: { top: number; width: number; height: number };
  /** Names of the nodes with the talents, their images and their labels. */
  layers: [talents: string, icons: string, labels: string];
  /** The component that draws the tree and creates its talents. */
  tree: ComponentName;
  /** The component of each talent. */
  point: ComponentName;
}

/**
 * The scrollable area of a talent tree. Similar nodes of all talents share a layer, so that they are drawn
 * together.
 */
export function treeArea(name: string, { area, layers, tree, point }: TreeArea) {
  const { width, height } = area;
  const layer = (title: string, type?: ComponentName) =>
    node(title, { width, height, anchorY: 1, components: type ? [part(type)] : [] });
  const pointPrefab = new Prefab(masteryPoint(point));
  return scrollArea(name, { ...area, components: [part(tree, { pointPrefab })] }, [
    layer("lines", "Graphics"),
    ...layers.map((title) => layer(title)),
    sprite("up_ani", "images/kit/rays", { width: 220, height: 220, active: false }),
  ]);
}
