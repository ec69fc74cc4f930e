import type { ConfigTreeData, TreeNode } from "#scripts/game_data/tables/config_tree_data";

/** What the screen of a growth tree asks about the nodes; the trees of talents are not the only ones. */
export interface MasteryModel {
  readonly table: ConfigTreeData<TreeNode>;
  /** By tree, what its stages are paid with. */
  readonly CostItem: Readonly<Record<number, number | undefined>>;
  /** By tree, the node that is selected. */
  readonly selectMasteryPointId: Record<number, number>;
  getLayers(type: number): number[][];
  getChildren(type: number): Record<number, number[] | undefined>;
  getRoot(type: number): number;
  getMasteryPointState(id: number): number;
  getMasteryPointStage(id: number): number;
  isLocked(id: number): boolean;
  isUnlockedOrResearching(id: number): boolean;
  /** Something of the tree is bought, and could be given back. */
  needReset(type: number): boolean;
  isMasteryTypeRed(type: number): boolean;
  isMasteryPointRed(id: number, type: number): boolean;
}
