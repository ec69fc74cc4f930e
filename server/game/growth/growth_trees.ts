import type { GameMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import { isNodeOpen } from "#scripts/game_data/rules/growth_trees";
import type { ConfigTreeData, TreeNode } from "#scripts/game_data/tables/config_tree_data";
import { getOrCreateStack, pay } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { GEM_ID } from "../items";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting } from "../tables";
import { isUnlocked } from "../unlocks";

interface Trees<Node extends TreeNode> {
  table: ConfigTreeData<Node>;
  /** The stages that the player has bought, by node. */
  getStages(record: GamePlayer): GameMap;
  /** By type of tree: the unlock key, and the item that its stages cost. */
  trees: Record<number, { key: string; point: number } | undefined>;
  /** Row of `GlobalConfigData` with the price of a reset in gems. */
  resetPriceRow: number;
  /** Whether a node belongs to the player's version of the tree, if there are several. */
  isAvailable?(record: GamePlayer, node: Node): boolean;
}

/**
 * Growth trees of one kind, such as talents. Players buy each node stage by stage, and can only reset a whole
 * tree.
 */
export class GrowthTrees<Node extends TreeNode> {
  constructor(private readonly kind: Trees<Node>) {}

  private getStage(record: GamePlayer, id: number) {
    return Number(this.kind.getStages(record).get(id) ?? 0);
  }

  /** Returns the nodes with bought stages. */
  private getBoughtNodes(record: GamePlayer) {
    return this.kind
      .getStages(record)
      .keys()
      .flatMap((key) => {
        const row = this.kind.table.getOne(key);
        return row ? [{ row, stage: this.getStage(record, row.ID) }] : [];
      });
  }

  getBonuses(record: GamePlayer): Bonus[] {
    return this.getBoughtNodes(record).flatMap(({ row, stage }) =>
      stage > 0 ? getBonusesAt(row.AttrValues, stage) : [],
    );
  }

  enhance(record: GamePlayer, nodeId: unknown, requestedStage: unknown) {
    const { table, trees, isAvailable, getStages } = this.kind;
    const row = table.getOne(requireInteger(nodeId));
    const tree = row && trees[row.Type];
    if (!tree || isAvailable?.(record, row) === false) throw new RequestError(Code.IllegalParameter);
    if (!isUnlocked(record, tree.key)) throw new RequestError(Code.Locked);
    const targetStage = requireInteger(requestedStage);
    const stage = this.getStage(record, row.ID);
    // Show no error if this stage was already bought: while a button is held, the client sends requests
    // faster than it receives the new stage.
    if (targetStage > 0 && targetStage <= stage) return;
    if (targetStage !== stage + 1) throw new RequestError(Code.IllegalParameter);
    if (stage >= row.StageCount) throw new RequestError(Code.HighestLevel);
    if (!isNodeOpen(table, row, (id) => this.getStage(record, id))) throw new RequestError(Code.Locked);
    pay(record, [{ itemId: tree.point, count: row.Costs }]);
    getStages(record).add(row.ID, targetStage);
  }

  reset(record: GamePlayer, requestedType: unknown) {
    const type = requireInteger(requestedType);
    const tree = this.kind.trees[type];
    const nodes = this.getBoughtNodes(record).filter(({ row }) => row.Type === type);
    const spentPoints = nodes.reduce((sum, { row, stage }) => sum + row.Costs * stage, 0);
    if (!tree) throw new RequestError(Code.IllegalParameter);
    if (spentPoints === 0) throw new RequestError(Code.NotServed);
    pay(record, [{ itemId: GEM_ID, count: getSetting(this.kind.resetPriceRow) }]);
    for (const { row } of nodes) this.kind.getStages(record).remove(row.ID);
    getOrCreateStack(record, tree.point).Count += spentPoints;
  }
}

/**
 * Parses "property:growth:first:area" entries. The value is `first` at stage 1, and rises by `growth` per
 * stage.
 */
function getBonusesAt(effects: string, stage: number) {
  return effects.split(",").flatMap((effect) => {
    const [prop, growth, first, area] = effect.split(":");
    return parseBonuses(`${prop}:${Number(first) + Number(growth) * (stage - 1)}:${area}`);
  });
}
