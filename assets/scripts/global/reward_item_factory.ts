import type { ComponentClass } from "#engine/component";
import { Node } from "#engine/node";
import { AssetsLoader } from "#scripts/client_core/assets_loader";
import { Log } from "#scripts/client_core/log";
import { GF } from "./global_functions";
import { GoodsItem } from "./goods_item";
import { ItemKind, itemRow } from "./item_rows";
import { PoolManager } from "./pool_manager";
import { type CellOptions, type RewardBase, usualCell } from "./reward_base";
import { type RewardSource, readReward } from "./reward_entry";
import { RewardItem } from "./reward_item";
import type { SimplePool } from "./simple_pool";
import { WingItem } from "./wing_item";

type CellClass = ComponentClass<RewardBase> & { resPath: string };

const cellClasses = {
  reward_item: RewardItem,
  goods_item: GoodsItem,
  wing_item: WingItem,
} satisfies Record<string, CellClass>;

type CellName = keyof typeof cellClasses;

const cellsByKind: Partial<Record<number, CellName>> = {
  [ItemKind.Equip]: "goods_item",
  [ItemKind.Pet]: "goods_item",
  [ItemKind.SkillBook]: "goods_item",
  [ItemKind.Wing]: "wing_item",
};

/** Makes the small pictures in which rewards are shown, and takes them back for the next screen. */
export class RewardItemFactory {
  private static pools: Record<CellName, SimplePool> | undefined;
  /** What each node was made as. */
  private static readonly names = new WeakMap<Node, CellName>();
  /** The places of cells that still load. */
  private static readonly seats = new WeakSet<Node>();

  /** One cell for each entry, in their order. */
  static createItems(
    entries: RewardSource | readonly RewardSource[],
    options: Omit<CellOptions, "data">,
    byType = false,
  ) {
    const list = Array.isArray(entries) ? entries : [entries];
    for (const entry of list as RewardSource[])
      RewardItemFactory.createItem({ ...options, data: readReward(entry) }, byType);
  }

  /** With `byType`, goods and wings get cells of their own. */
  static createItem(options: CellOptions, byType = false) {
    const name = byType ? RewardItemFactory.getComNameByItem(Number(options.data?.item)) : "reward_item";
    const node = options.isPool === false ? undefined : RewardItemFactory.getPool(name).get();
    if (node) RewardItemFactory.place(node, name, options);
    else RewardItemFactory.load(name, options);
  }

  /** Clears a container for its next cells. */
  static putFromParent(parent: Node | undefined, destroyOthers = false) {
    if (!parent?.isValid) return Log.w("RewardItemFactory", "putFromParent: parent is not valid");
    for (const child of [...parent.children]) {
      const name = RewardItemFactory.names.get(child);
      if (name) RewardItemFactory.getPool(name).put(child);
      else if (destroyOthers || RewardItemFactory.seats.has(child)) child.destroy();
    }
  }

  static getComNameByItem(itemId: number): CellName {
    const row = itemRow(itemId);
    return row ? (cellsByKind[row.itemType] ?? "reward_item") : "goods_item";
  }

  static destroy() {
    for (const name of Object.keys(cellClasses)) PoolManager.delPoolByName(name);
    RewardItemFactory.pools = undefined;
  }

  private static getPool(name: CellName) {
    RewardItemFactory.pools ??= {
      reward_item: newPool("reward_item"),
      goods_item: newPool("goods_item"),
      wing_item: newPool("wing_item"),
    };
    return RewardItemFactory.pools[name];
  }

  private static load(name: CellName, options: CellOptions) {
    // Keeps the cell's place among the others. Whoever clears the container meanwhile takes it away.
    const seat = new Node("loading");
    seat.active = false;
    RewardItemFactory.seats.add(seat);
    options.parent.addChild(seat);
    AssetsLoader.loadPrefab(cellClasses[name].resPath, (error, prefab) => {
      const isWanted = seat.isValid && seat.parent === options.parent;
      const place = isWanted ? seat.siblingIndex : -1;
      seat.destroy();
      if (!prefab) return Log.w("RewardItemFactory", "no prefab for", name, error);
      if (!isWanted) return options.callback?.();
      AssetsLoader.retainAssetRef(prefab);
      const node = GF.instantiate(prefab);
      node.name = name;
      RewardItemFactory.place(node, name, options, place);
    });
  }

  private static place(node: Node, name: CellName, options: CellOptions, index?: number) {
    const cell = GF.addScriptComponent<RewardBase>(node, name);
    RewardItemFactory.names.set(node, name);
    options.parent.addChild(node, index);
    node.setPosition(0, 0);
    cell.init({ ...usualCell, ...options });
    options.callback?.(cell);
  }
}

const newPool = (name: CellName) => PoolManager.createPoolByName(name, cellClasses[name].resPath, 1);
