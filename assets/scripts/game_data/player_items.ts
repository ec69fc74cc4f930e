import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGoods, GameItem } from "#scripts/entity/roster_records";
import { handleDirtys } from "#scripts/entity/watchers";
import { Const } from "#scripts/global/facts/const2";
import { ConfigLoad } from "./config_load";
import { ItemType } from "./tables/item_config_data";

const COIN = Const.ITEMS.item_11011002;

/** The player's record, and what the player owns by it. */
export class PlayerItems {
  /** Coins of the idle fight that the server has not heard of. Whoever shows the fight adds them. */
  addCoinCount = 0;
  /** Coins spent on levels that the server has not heard of, below zero. Whoever sells the levels takes them. */
  useCoinCount = 0;

  /** One for the whole run: the fights and all managers hold on to it. */
  private readonly player = new GameEntity.GamePlayer();

  getGamePlayer() {
    return this.player;
  }

  /** Mounts stand outside of the bag. */
  getItem(itemId: number): GameItem | GameGoods | undefined {
    const { MountMgr, BagManager } = this.player;
    return itemTypeOf(itemId) === ItemType.Mount ? MountMgr.MountSkins.get(itemId) : BagManager.get(itemId);
  }

  getItemCount(itemId: number) {
    return this.getItem(itemId)?.Count ?? 0;
  }

  /** Until the server tells the count itself. */
  setItemCount(itemId: number, count: number) {
    const { BagManager } = this.player;
    const held = this.getItem(itemId);
    if (held) {
      held.Count = count;
    } else {
      BagManager.add(itemId, Object.assign(new GameEntity.GameItem(), { ItemId: itemId, Count: count }));
      // The item is news only when it comes from the server.
      delete BagManager._dirty_mark[itemId];
    }
    handleDirtys(BagManager);
  }

  addItemCount(itemId: number, amount: number) {
    this.setItemCount(itemId, this.getItemCount(itemId) + amount);
  }

  /** With what the player has won and spent since the server last told. */
  getCoinShowItemCount() {
    return this.getItemCount(COIN) + this.useCoinCount + this.addCoinCount;
  }

  syncAllCoinCount() {
    const shown = this.getCoinShowItemCount();
    this.addCoinCount = 0;
    this.useCoinCount = 0;
    this.setItemCount(COIN, shown);
  }

  /** Puts the coins that were won into the bag and tells how many they were. */
  syncAddCoinCount() {
    const won = this.addCoinCount;
    this.addCoinCount = 0;
    this.addItemCount(COIN, won);
    return won;
  }
}

/** 0 for an unknown item, and while there are no tables. */
export const itemTypeOf = (itemId: number) => ConfigLoad.ItemConfigData?.getItemType(itemId) ?? 0;
