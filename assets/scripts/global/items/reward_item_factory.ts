import type { ComponentClass } from "#engine/component";
import { Node } from "#engine/node";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { GF } from "#scripts/global/definitions/global_functions";
import { PoolManager } from "#scripts/global/lists/pool_manager";
import type { SimplePool } from "#scripts/global/lists/simple_pool";
import { GoodsItem } from "./goods_item";
import { getItemRow } from "./item_rows";
import { ItemType } from "./item_type";
import { type CellOptions, DEFAULT_CELL_OPTIONS, type RewardBase } from "./reward_base";
import { parseReward, type RewardSource } from "./reward_entry";
import { RewardItem } from "./reward_item";
import { WingItem } from "./wing_item";

const TAG = "RewardItemFactory";

const cellClasses = {
  reward_item: RewardItem,
  goods_item: GoodsItem,
  wing_item: WingItem,
} satisfies Record<string, ComponentClass<RewardBase> & { resPath: string }>;

type CellName = keyof typeof cellClasses;

const cellNamesByItemType: Partial<Record<number, CellName>> = {
  [ItemType.equip]: "goods_item",
  [ItemType.partner]: "goods_item",
  [ItemType.skill]: "goods_item",
  [ItemType.Wing]: "wing_item",
};

let pools: Record<CellName, SimplePool> | undefined;
/** Type of the cell on each node. */
const cellNamesByNode = new WeakMap<Node, CellName>();
/** Placeholders of cells that are still loading. */
const placeholders = new WeakSet<Node>();

const createPool = (name: CellName) => PoolManager.createPoolByName(name, cellClasses[name].resPath, 1);

function getPool(name: CellName) {
  pools ??= {
    reward_item: createPool("reward_item"),
    goods_item: createPool("goods_item"),
    wing_item: createPool("wing_item"),
  };
  return pools[name];
}

function loadCell(name: CellName, options: CellOptions) {
  // Add a placeholder that keeps the cell's position among the others. If the container is cleared in the
  // meantime, the placeholder is removed, too.
  const placeholder = new Node("loading");
  placeholder.active = false;
  placeholders.add(placeholder);
  options.parent.addChild(placeholder);
  AssetsLoader.loadPrefab(cellClasses[name].resPath, (error, prefab) => {
    const isWanted = placeholder.isValid && placeholder.parent === options.parent;
    const index = placeholder.siblingIndex;
    placeholder.destroy();
    if (!prefab) return Log.w(TAG, "no prefab for", name, error);
    if (!isWanted) return options.callback?.();
    AssetsLoader.retainAssetRef(prefab);
    const node = GF.instantiate(prefab);
    node.name = name;
    attachCell(node, name, options, index);
  });
}

function attachCell(node: Node, name: CellName, options: CellOptions, index?: number) {
  const cell = GF.addScriptComponent<RewardBase>(node, name);
  cellNamesByNode.set(node, name);
  options.parent.addChild(node, index);
  node.setPosition(0, 0);
  cell.init({ ...DEFAULT_CELL_OPTIONS, ...options });
  options.callback?.(cell);
}

/** Creates the cells that show rewards, and reuses them for the next screen. */
export const RewardItemFactory = {
  /** Creates one cell per entry, in the same order. */
  createItems(
    entries: RewardSource | readonly RewardSource[],
    options: Omit<CellOptions, "data">,
    byType = false,
  ) {
    for (const entry of [entries].flat() as RewardSource[])
      RewardItemFactory.createItem({ ...options, data: parseReward(entry) }, byType);
  },

  /**
   * Creates a cell, or reuses one. With `byType`, equipment, pets, skills and wings get cells of their own.
   */
  createItem(options: CellOptions, byType = false) {
    if (!options.parent?.isValid) return options.callback?.();
    const name = byType ? RewardItemFactory.getComNameByItem(Number(options.data?.item)) : "reward_item";
    const node = options.isPool === false ? undefined : getPool(name).get();
    if (node) attachCell(node, name, options);
    else loadCell(name, options);
  },

  /**
   * Removes the cells from a container, and keeps them for reuse. Other children stay, unless `destroyOthers`
   * is true.
   */
  putFromParent(parent: Node | undefined, destroyOthers = false) {
    if (!parent?.isValid) return Log.w(TAG, "putFromParent: parent is not valid");
    for (const child of [...parent.children]) {
      const name = cellNamesByNode.get(child);
      if (name) getPool(name).put(child);
      else if (destroyOthers || placeholders.has(child)) child.destroy();
    }
  },

  getComNameByItem(itemId: number): CellName {
    const row = getItemRow(itemId);
    return row ? (cellNamesByItemType[row.itemType] ?? "reward_item") : "goods_item";
  },

  destroy() {
    for (const name of Object.keys(cellClasses)) PoolManager.delPoolByName(name);
    pools = undefined;
  },
};
