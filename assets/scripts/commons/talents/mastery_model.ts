import type { ConfigTreeData, TreeNode } from "#scripts/game_data/tables/config_tree_data";

/** Data about the nodes of a growth tree, for its screen. Talents aren't the only growth trees. */
export interface MasteryModel {
  readonly table: ConfigTreeData<TreeNode>;
  /** Item that pays for the stages, by tree. */
  readonly CostItem: Readonly<Record<number, number | undefined>>;
  /** The selected node, by tree. */
  readonly selectMasteryPointId: Record<number, number>;
  getLayers(type: number): number[][];
  getChildren(type: number): Record<number, number[] | undefined>;
  getRoot(type: number): number;
  getMasteryPointState(id: number): number;
  getMasteryPointStage(id: number): number;
  isLocked(id: number): boolean;
  isUnlockedOrResearching(id: number): boolean;
  /** Whether anything in the tree was bought, so that it can be reset. */
  needReset(type: number): boolean;
  isMasteryTypeRed(type: number): boolean;
  isMasteryPointRed(id: number, type: number): boolean;
}
