import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { getPlayerProp, getPropAreas } from "#scripts/entity/player_props";
import { handleDirtys } from "#scripts/entity/watchers";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { ConfigLoad } from "./config_load";
import { PlayerItems } from "./player_items";

/** The player's fight properties, and their levels, which cost coins. */
export class PlayerProperties extends PlayerItems {
  getGamePlayerProp(name: string) {
    return getPlayerProp(this.getGamePlayer(), name);
  }

  getGamePlayerPropValue(name: string) {
    const prop = this.getGamePlayerProp(name);
    if (!prop) Log.e("[GameDataPlayer]", "不存在此属性！", name);
    return prop?.Value ?? 0;
  }

  getGamePlayerPropLevel(name: string) {
    return this.getGamePlayerProp(name)?.Level ?? 0;
  }

  getPropMaxLevel(name: string) {
    return ConfigLoad.MainPlayerData.getPropMaxLevel(name);
  }

  /** Returns the price of the next level. */
  getPropCost(name: string, level: number) {
    return ConfigLoad.MainPlayerData.getPropExpend(name, level);
  }

  /** Returns the coins left after buying the next level; negative if there aren't enough. */
  getEnoughExpend(name: string, level: number) {
    return Math.floor(this.getCoinShowItemCount() - this.getPropCost(name, level));
  }

  /** Returns the property's value at a level, calculated as on the server. Not rounded. */
  calLocalPropValue(name: string, level: number) {
    const areas = getPropAreas(this.getGamePlayer(), name)?.values() ?? [];
    const isMultiplied = AppConst.MultiplyProp.includes(name);
    let value = ConfigLoad.MainPlayerData.getPropValue(name, level);
    for (const bonus of areas) value = isMultiplied ? value * (1 + bonus) : value + bonus;
    value += this.getGamePlayerProp(name)?.Delta ?? 0;
    return name === "CritDmgProp" ? value * Math.max(1, this.getGamePlayerPropValue("CritExtProp")) : value;
  }

  /**
   * Sets a property's level. Only works until the player has entered the game. After that, the server sends
   * all levels.
   */
  setGamePlayerProp(name: string, level: number) {
    const prop = this.getGamePlayerProp(name);
    if (UserInfo.gameEnter || !prop) return;
    prop.Level = level;
    prop.Value = this.calLocalPropValue(name, level);
    handleDirtys(this.getGamePlayer());
  }

  /** Buys levels of a property, and reports the coins won since the last time to the server. */
  async upgradeOneProp(name: string, count: number) {
    // The coins can't be reported now, so keep them for the next time. Nothing was spent.
    if (!core.TCP.isOpened()) {
      this.useCoinCount = 0;
      Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
      return { Code: CONNECTION_LOST };
    }
    const CoinTotal = this.addCoinCount;
    this.syncAllCoinCount();
    return sendRequest("PropUpgrade", { UserId: UserInfo.playerId, PropName: name, Count: count, CoinTotal });
  }
}
