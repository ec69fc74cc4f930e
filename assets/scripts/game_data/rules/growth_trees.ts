import type { ConfigData } from "../tables/config_data";
import type { TreeNode } from "../tables/config_tree_data";

/** Whether a node's parents have reached the required stages. The parent of a root doesn't exist. */
export function isNodeOpen(
  table: ConfigData<TreeNode>,
  { ParentIds, ParentLv }: TreeNode,
  getStage: (id: number) => number,
) {
  return ParentIds.every((id, index) => {
    const parent = table.getOne(id);
    const requiredStage = ParentLv[index] > 0 ? ParentLv[index] : parent?.StageCount;
    return !parent || getStage(id) >= (requiredStage ?? 0);
  });
}
