import type { ConfigData } from "../tables/config_data";

interface TreeNode {
  ParentIds: number[];
  /** The stage that each parent must have; nothing or 0 stands for all its stages. */
  ParentLv: number[];
  StageCount: number;
}

/** Whether the parents of a node are far enough. The parent of a root does not exist. */
export function isNodeOpen(
  table: ConfigData<TreeNode>,
  { ParentIds, ParentLv }: TreeNode,
  stageOf: (id: number) => number,
) {
  return ParentIds.every((id, place) => {
    const parent = table.getOne(id);
    const needed = ParentLv[place] > 0 ? ParentLv[place] : parent?.StageCount;
    return !parent || stageOf(id) >= (needed ?? 0);
  });
}
