import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GameGoods } from "#scripts/entity/roster_records";
import type { TrackedObject } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { ConfigLoad } from "./config_load";
import { GameDataConst } from "./gamedata_const";
import { ShardRules } from "./rules/shard_rules";
import type { LoadedTables, TableRow } from "./tables/table_rows";

@regSysConfig("GameDataGoods")
class GoodsSettings {
  /** Whether the number of copies for a level depends on the item's kind and quality. */
  useNewShardConfig = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends GoodsSettings {}
}

/** Data about an item from the table of its kind. */
export interface GoodsInfo {
  ID: number;
  MaxShard?: number;
  /** Property that owning the item raises, and its curve: see `calAddByLevel`. */
  OwnAttribute?: string;
}

export interface OwnBonus {
  add: number;
  prop?: string;
}

/** "itemId:count", or an entry of a reward list. */
type Reward = string | { item: number | string } | { itemId: number | string };

/** The rewards that the player has chosen from boxes that offer a choice, in the order of the boxes. */
export interface BoxChoices {
  /** Positions in the box, from 0. */
  selectIdx: number[];
  selectItemId: number[];
}

/** Value of `SelectType` that tells the server that choices are sent as positions in their boxes, from 0. */
export const SELECT_BY_INDEX = 2;

interface BoxChoice {
  index: number;
  itemId: number;
  /** False if the player closed the box. */
  sure: boolean;
}

/** Numbers of copies for each level, shared by all kinds of goods. */
let shardRules = new ShardRules();
let isWatching = false;

/**
 * Manager of goods, which are items upgraded with copies of themselves: equipment, skill books and pets. Each
 * kind has its own subclass, which overrides the methods that depend on the kind.
 */
export class GoodsManager {
  /**
   * Number of spare copies with which an item at its highest level can be merged into the next better item.
   */
  readonly maxLevelSyn = 5;

  init() {
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onConfigLoaded, this);
    this.handGoods();
  }

  onConfigLoaded(tables: LoadedTables) {
    shardRules = new ShardRules(tables);
  }

  // To be overridden for each kind

  /** Returns the part of the player's record that contains these goods. */
  getBagManager(): TrackedObject | undefined {
    return undefined;
  }

  getInfoById(_itemId: number): GoodsInfo | undefined {
    return undefined;
  }

  /** Returns an item from the player's record. Undefined if the player doesn't own it. */
  getBagInfoById(_itemId: number): GameGoods | undefined {
    return undefined;
  }

  /** Whether the item is equipped or in the line-up. */
  isBattleById(_itemId: number) {
    return false;
  }

  /** Returns the items that can't be merged, because there is no better one. */
  getLastItems(): readonly number[] {
    return [];
  }

  initLastItem() {}

  selectItemEquip(_itemId: number) {}

  upgradeItem(_itemId: number, _kind?: unknown) {}

  unloadItem(_itemId: number) {}

  /** Whether any of the player's items can be upgraded now. */
  isBagUpgradeGoods(_kind?: unknown) {
    return false;
  }

  /** Opens the screen where the player can get the item. */
  goToItemGetWay(_itemId: number) {}

  // Levels

  /** Returns the number of copies for the next level. */
  getUpgradeByLevel(itemId: number, level: number): number {
    if (SystemInfo.useNewShardConfig) return this.getNewUpgradeByLevel(itemId, level);
    return shardRules.getUniformCount(level) ?? this.getMaxShard(itemId) ?? 0;
  }

  getNewUpgradeByLevel(itemId: number, level: number): number {
    const item = this.getItemConfig(itemId);
    // There is no level after the highest one, but screens need a number to show the progress of a merge.
    return (item && shardRules.getCopyCount(item, level)) ?? this.getMaxLevel(itemId);
  }

  getMaxLevel(itemId: number) {
    const item = this.getItemConfig(itemId);
    return item ? shardRules.getMaxLevel(item) : 1;
  }

  getMaxShard(itemId: number) {
    return this.getInfoById(itemId)?.MaxShard;
  }

  isReachMaxLevel(goods: GameGoods | undefined) {
    return goods !== undefined && goods.Level >= this.getMaxLevel(goods.ID);
  }

  /** Whether the item can be upgraded or, at its highest level, merged into the next better one. */
  isGoodsCanUpgrade(goods: GameGoods | undefined) {
    if (!goods) return false;
    const spare = goods.Count - this.getUpgradeByLevel(goods.ID, goods.Level);
    if (!this.isReachMaxLevel(goods)) return spare >= 0;
    return !this.getLastItems().includes(goods.ID) && spare >= this.maxLevelSyn;
  }

  // Bonuses for owning an item

  getOwnAddById(itemId: number, level: number): OwnBonus {
    const info = this.getInfoById(itemId);
    if (info) return this.calAddByLevel(level, info.OwnAttribute ?? "");
    Log.e("[GameDataGoods]", `未找到 ${itemId} 的道具配置`);
    return { add: 0 };
  }

  /**
   * Returns the bonus for owning an item at this level. `bonus` is a property and the parameters of its
   * curve: "AttackProp:0.015,0.0749,0.005,0:1".
   */
  calAddByLevel(level: number, bonus: string): OwnBonus {
    const [prop, numbers = ""] = bonus.split(":");
    const [a, b, c, d] = numbers.split(",").map((number) => Number.parseFloat(number) || 0);
    if (b === undefined) return { add: a, prop };
    const addedLevels = level - 1;
    return { add: ((a + addedLevels * (d ?? 0)) * addedLevels + b) / (1 + (c ?? 0) * addedLevels), prop };
  }

  // Boxes

  getBoxConfigData(id: number) {
    return ConfigLoad.BoxConfigData.getOne(id);
  }

  getBoxRewardConfigData(id: number) {
    return ConfigLoad.BoxRewardConfigData.getOne(id);
  }

  /** Returns the box if the item is one from which the player chooses a reward. */
  getItemOptionalBox(itemId: number) {
    const box = this.getBoxConfigData(itemId);
    return box?.type === "optional" ? box : undefined;
  }

  getOptionBoxRewards(itemId: number): number[] {
    const rewards = this.getItemOptionalBox(itemId)?.rewards ?? [];
    return rewards.flatMap((id) => this.getBoxRewardConfigData(id)?.itemId ?? []);
  }

  /**
   * Lets the player choose a reward from each box that offers a choice. `done` isn't called if the player
   * closes one.
   */
  getOptionalBoxIdx(rewards: readonly Reward[], done: (choices: BoxChoices) => void) {
    const boxes = rewards.flatMap((reward) => this.getItemOptionalBox(getItemId(reward)) ?? []);
    askForChoices(boxes, { selectIdx: [], selectItemId: [] }, done);
  }

  // Appearance

  getItemConfig(itemId: number) {
    return ConfigLoad.ItemConfigData?.getItemInfo(itemId);
  }

  getItemIconPath(itemId: number) {
    return GF.getLocalItemPath(itemId);
  }

  getItemQualityPath(itemId: number) {
    return GameDataConst.ItemQualityPath + (this.getItemConfig(itemId)?.quality || 1);
  }

  /** Called by every kind at its start, but only registers once, because they all share the same records. */
  private handGoods() {
    if (isWatching) return;
    isWatching = true;
    const onGoodsDirty = () => Notifier.trigger(GameEventType.GAME_DATA_GOODS);
    register_handler("GameGoods", "Level", onGoodsDirty);
    register_handler("GameGoods", "Count", onGoodsDirty);
  }
}

function getItemId(reward: Reward) {
  if (typeof reward === "string") return Number.parseInt(reward, 10);
  return Number("item" in reward ? reward.item : reward.itemId);
}

function askForChoices(
  [box, ...further]: TableRow<"BoxConfigData">[],
  { selectIdx, selectItemId }: BoxChoices,
  done: (choices: BoxChoices) => void,
) {
  if (!box) return done({ selectIdx, selectItemId });
  const callback = ({ index, itemId, sure }: BoxChoice) => {
    if (!sure) return;
    askForChoices(
      further,
      { selectIdx: [...selectIdx, index], selectItemId: [...selectItemId, itemId] },
      done,
    );
  };
  openWindow("select_reward_window", { boxCfg: box, showGet: true, callback });
}

/** Manager for items of any kind. */
export const GameDataGoods = new GoodsManager();
