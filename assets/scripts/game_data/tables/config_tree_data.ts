import { palette } from "#kit/palette";
import { GameDataConst } from "../gamedata_const";
import { ConfigData, type Keyed } from "./config_data";
import type { TableRow } from "./table_rows";

/** A node that can be bought in stages once its parents have reached the required ones. */
export interface TreeNode {
  ID: number;
  Type: number;
  StageCount: number;
  /** 1: the values are fractions, shown as percentages. 3: they are milliseconds. */
  ShowType: number;
  /** For each property: name, increase per stage, value of the first stage, and area. */
  AttrValues: string;
  Costs: number;
  /** The root has the ID of a parent that doesn't exist. */
  ParentIds: number[];
  /** Required stage of each parent. Undefined or 0: its highest stage. */
  ParentLv: number[];
  /** Version of the tree, because older servers keep the first one. */
  serverType?: number;
}

interface Tree {
  root: number;
  layers: number[][];
  children: Keyed<number[]>;
}

/** Growth trees. `type` selects the tree, `serverType` its version if there are several. */
export class ConfigTreeData<Node extends TreeNode> extends ConfigData<Node> {
  private readonly trees: Keyed<Tree> = Object.create(null);

  /**
   * Returns the layers of a tree, beginning with the root. Each is sorted by ID, which is also the order from
   * left to right.
   */
  getNodeLayers(type: number, serverType?: number): number[][] {
    return this.getTree(type, serverType).layers;
  }

  /** Returns the children of every node; an empty list if a node has none. */
  getNodeChildren(type: number, serverType?: number): Keyed<number[]> {
    return this.getTree(type, serverType).children;
  }

  getFirstNode(type: number, serverType?: number): number {
    return this.getTree(type, serverType).root;
  }

  getFirstNodeById(id: number | string, serverType?: number): number | undefined {
    const type = this.getField(id, "Type");
    return type === undefined ? undefined : this.getFirstNode(type, serverType);
  }

  getAttrName(id: number | string): string {
    return this.getEffects(id, 1)[0]?.property ?? "";
  }

  getDesc(id: number | string, stage: number): string {
    return this.getEffects(id, stage)
      .map(({ name, value }) => `${name} ${value}`)
      .join("\n");
  }

  getColoredDesc(id: number | string, stage: number, isNext: boolean): string {
    const color = isNext ? palette.gain : palette.text;
    return this.getEffects(id, stage)
      .map(({ name, value }) => `${name} <color=${color}>${value}</color>`)
      .join("\n");
  }

  getDescWithoutValue(id: number | string, stage: number): string[] {
    return this.getEffects(id, stage).map(({ name }) => name);
  }

  getDescValue(id: number | string, stage: number): string[] {
    return this.getEffects(id, stage).map(({ value }) => value);
  }

  private getEffects(id: number | string, stage: number) {
    const { AttrValues = "", ShowType = 1 } = this.getOne(id) ?? {};
    return AttrValues.split(",")
      .filter(Boolean)
      .map((entry) => {
        const [property, growth, first] = entry.split(":");
        const value = stage > 0 ? Number(first) + Number(growth) * (stage - 1) : 0;
        return {
          property,
          name: GameDataConst.FightBaseProp[property]?.name ?? property,
          value: `+${formatValue(value, ShowType)}`,
        };
      });
  }

  private getTree(type: number, serverType?: number): Tree {
    const key = `${type}_${serverType}`;
    this.trees[key] ??= buildTree(
      Object.values(this._cfgs).filter((node) => node.Type === type && node.serverType === serverType),
    );
    return this.trees[key];
  }
}

function buildTree(nodes: TreeNode[]): Tree {
  const children: Keyed<number[]> = Object.create(null);
  for (const node of nodes) children[node.ID] = [];
  const roots: number[] = [];
  for (const node of nodes) {
    const parents = node.ParentIds.filter((id) => id in children);
    if (!parents.length) roots.push(node.ID);
    for (const parent of parents) children[parent].push(node.ID);
  }

  const root = roots[0] ?? 0;
  const layers: number[][] = [];
  const seenIds = new Set<number>();
  for (let layer = roots.slice(0, 1); layer.length; ) {
    layers.push(layer);
    for (const id of layer) seenIds.add(id);
    const next = new Set(layer.flatMap((id) => children[id]).filter((id) => !seenIds.has(id)));
    layer = [...next].sort((a, b) => a - b);
  }
  return { root, layers, children };
}

function formatValue(value: number, showType: number) {
  if (showType === 3) return `i18n_746(${value / 1000})`;
  return showType === 1 ? `${Math.round(value * 10_000) / 100}%` : `${value}`;
}

export class ProficiencyConfigData extends ConfigTreeData<TableRow<"ProficiencyConfigData">> {}

export class GuildScieneConfigData extends ConfigTreeData<TableRow<"GuildScieneConfigData">> {}
