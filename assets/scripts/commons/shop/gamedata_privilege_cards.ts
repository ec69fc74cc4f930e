import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { NEVER_EXPIRES } from "#scripts/game_data/rules/shop_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { findGift, type Gift, isGiftLeft } from "./gifts";
import { ShopData } from "./shop_data";

export type PrivilegeCard = TableRow<"PrivilegeConfigData">;

@regSysConfig("GameDataPrivilegeCards")
class PrivilegeCardPageSettings {
  /** Milliseconds for which a second tap on the buy button is ignored. */
  privilegeCardBuyInterval = 1000;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PrivilegeCardPageSettings {
    /** Whether the privilege cards and their page are disabled. */
    iosInAppPurchseCard: boolean;
  }
}

/** IDs of the cards on the privilege page, in tab order: lifetime, month and week. */
export const WelfaresPrivilegeCards = [1, 2, 3];

const TAG = "[PrivilegeCards]";
/** Row of `GlobalConfigData` that enables the cards. */
const ENABLED_ROW = 16;

const notifyUpdate = () => Notifier.trigger(GameEventType.PRIVILEGE_UPDATE);

/**
 * Cards with bonuses and a daily reward while they last. Tables identify a card by ID, the player's record by
 * type.
 */
// biome-ignore lint/complexity/noStaticOnlyClass: the card of the gloop draws inherits from it
export class GameDataPrivilegeCards {
  /** The free gift of the day on the page with the privilege cards. */
  static freeItem: Gift | null = null;
  static readonly systemLock = SystemTargetType.Privilege;

  static init() {
    register_handler("GamePlayer", "PrivilegeMgr", notifyUpdate);
    // Listen to this field, because a claim may change nothing else.
    register_handler("PrivilegeItem", "NextGetRewardTime", notifyUpdate);
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, notifyUpdate, Cards);
    Notifier.listen(FrameEvent.TIME_HOURLY, notifyUpdate, Cards);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, Cards.onSystemUnLock, Cards);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, Cards.onGamePlayerInit, Cards);
    // Try again once the tables have loaded, because the player's record may load before them.
    Notifier.listen(GameEventType.CONFIG_LOADED, Cards.onGamePlayerInit, Cards);
  }

  static onGamePlayerInit() {
    Cards.freeItem = findGift("privilege") ?? null;
  }

  /** Updates the badge and the page, which may have been unlocked with its daily gift. */
  static onSystemUnLock() {
    Notifier.trigger(GameEventType.PRIVILEGE_RED);
    notifyUpdate();
  }

  static isFunctionOpen() {
    if (SystemInfo.iosInAppPurchseCard || !SystemLock.isUnlock(Cards.systemLock)) return false;
    return ConfigLoad.GlobalConfigData.getInt(ENABLED_ROW) !== 0;
  }

  static getPrivilegeCardCfgById(id: number): PrivilegeCard | undefined {
    return ConfigLoad.PrivilegeConfigData.getOne(id);
  }

  static getPrivilegeCardCfgByType(type: number): PrivilegeCard | null {
    const rows = Object.values(ConfigLoad.PrivilegeConfigData.getAll());
    return rows.find((row) => row.type === type) ?? null;
  }

  /**
   * Returns the player's record of a card. Null if there is no such card; undefined if the player never had
   * it.
   */
  static getPrivilegeCardDataById(id: number) {
    const type = Cards.getPrivilegeCardCfgById(id)?.type;
    const ownedCards = GameDataPlayer.getGamePlayer().PrivilegeMgr;
    return type === undefined || !ownedCards ? null : ownedCards.get(type);
  }

  static getPrivilegeCardStatus(id: number): PrivilegeCardStatus {
    const ownedCard = Cards.getPrivilegeCardDataById(id);
    if (!ownedCard) return getShopStatus(id);
    const now = ServerTime.getServerTime();
    if (ownedCard.ExpirtionTime !== NEVER_EXPIRES && ownedCard.ExpirtionTime < now)
      return PrivilegeCardStatus.canBuy;
    return !ownedCard.NextGetRewardTime || ownedCard.NextGetRewardTime < now
      ? PrivilegeCardStatus.canTake
      : PrivilegeCardStatus.hasTaken;
  }

  static hasPrivilegeCard(id: number) {
    return [PrivilegeCardStatus.canTake, PrivilegeCardStatus.hasTaken].includes(
      Cards.getPrivilegeCardStatus(id),
    );
  }

  // Badges

  static isCardRedByIdx(index: number) {
    return Cards.getPrivilegeCardStatus(WelfaresPrivilegeCards[index]) === PrivilegeCardStatus.canTake;
  }

  static isFreeItemRed() {
    return isGiftLeft(Cards.freeItem);
  }

  static isWelfaresPrivilegeCardsRed() {
    if (!Cards.isFunctionOpen()) return false;
    return WelfaresPrivilegeCards.some((_id, index) => Cards.isCardRedByIdx(index)) || Cards.isFreeItemRed();
  }
}

const Cards = GameDataPrivilegeCards;

function getShopStatus(id: number) {
  const productId = Cards.getPrivilegeCardCfgById(id)?.productId;
  if (productId === undefined) {
    Log.e(TAG, `there is no card ${id}`);
    return PrivilegeCardStatus.none;
  }
  if (!ShopData.getProductInfo(productId)) Log.e(TAG, `card ${id} has no product ${productId}`);
  if (ShopData.canBuyProduct(productId)) return PrivilegeCardStatus.canBuy;
  Log.e(TAG, `card ${id} is not on sale as ${productId}`);
  return PrivilegeCardStatus.soldOut;
}

bus.setModule("GameDataPrivilegeCards", GameDataPrivilegeCards);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataPrivilegeCards: typeof GameDataPrivilegeCards;
  }
}
