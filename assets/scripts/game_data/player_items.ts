import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGoods, GameItem } from "#scripts/entity/roster_records";
import { handleDirtys } from "#scripts/entity/watchers";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { ConfigLoad } from "./config_load";
import { ItemType } from "./tables/item_config_data";

/** The player's record, and the items in it. */
export class PlayerItems {
  /**
   * Coins from the main line that the server doesn't know about yet. Added by the code that shows the fight.
   */
  addCoinCount = 0;
  /**
   * Coins spent on levels that the server hasn't confirmed yet, as a negative number. Set by the screen that
   * sells levels.
   */
  useCoinCount = 0;

  /** The player's record. Never replaced, because the fights and all managers keep references to it. */
  private readonly player = new GameEntity.GamePlayer();

  getGamePlayer() {
    return this.player;
  }

  /** Returns an owned item. Mounts are stored in a map of their own, not in the bag. */
  getItem(itemId: number): GameItem | GameGoods | undefined {
    const { MountMgr, BagManager } = this.player;
    return getItemType(itemId) === ItemType.Mount ? MountMgr.MountSkins.get(itemId) : BagManager.get(itemId);
  }

  getItemCount(itemId: number) {
    return this.getItem(itemId)?.Count ?? 0;
  }

  /** Sets the count of an item until the server sends a new one. */
  setItemCount(itemId: number, count: number) {
    const { BagManager } = this.player;
    const ownedItem = this.getItem(itemId);
    if (ownedItem) {
      ownedItem.Count = count;
    } else {
      BagManager.add(itemId, Object.assign(new GameEntity.GameItem(), { ItemId: itemId, Count: count }));
      // Don't report a new item before the server sends it.
      delete BagManager._dirty_mark[itemId];
    }
    handleDirtys(BagManager);
  }

  addItemCount(itemId: number, amount: number) {
    this.setItemCount(itemId, this.getItemCount(itemId) + amount);
  }

  /** Returns the number of coins, including those won and spent since the last update from the server. */
  getCoinShowItemCount() {
    return this.getItemCount(COIN_ID) + this.useCoinCount + this.addCoinCount;
  }

  syncAllCoinCount() {
    const coinCount = this.getCoinShowItemCount();
    this.addCoinCount = 0;
    this.useCoinCount = 0;
    this.setItemCount(COIN_ID, coinCount);
  }

  /** Moves the won coins to the bag and returns their number. */
  syncAddCoinCount() {
    const wonCoins = this.addCoinCount;
    this.addCoinCount = 0;
    this.addItemCount(COIN_ID, wonCoins);
    return wonCoins;
  }
}

/** Returns the type of an item. 0 for an unknown item, and until the tables have loaded. */
export const getItemType = (itemId: number) => ConfigLoad.ItemConfigData?.getItemType(itemId) ?? 0;
