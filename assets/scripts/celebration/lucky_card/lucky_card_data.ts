import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { register_handler } from "#scripts/entity/watchers";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LUCKY_CARD_STORE_ID } from "#scripts/game_data/rules/shop_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import type { CelebrationView } from "../celebration_config";
import { CelebrationData } from "../celebration_data";

/** The first two types of cards. At certain times, the event has more. */
export enum LuckyCardType {
  Gold = 1,
  Silver = 2,
}

/** Cards that players buy once, and that then give rewards every day. The server counts the days. */
export class LuckyCardDataClass extends CelebrationData {
  override readonly actType = "BlessingCard";
  override readonly viewConfig: CelebrationView = {
    comp: "lucky_card_main_view",
    showShop: false,
    showTime: true,
    redKey: RedDotKey.CeleLuckyCard,
    help: "BlessingCard",
  };
  private cardTypes: number[] | undefined = undefined;
  /** Position of each item in the preview, by card type and item ID. */
  private ranksByCard: Map<number, Map<number, number>> | undefined = undefined;

  override initData() {
    register_handler("GameGoodLuckMgr", "GoodLuckItems", () => this.updateGoodLuck());
    register_handler("GameGoodLuckMgr", "Version", () => this.updateVersion());
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  private updateGoodLuck() {
    Notifier.trigger(GameEventType.LUCKY_DATA_CHANGE);
    Notifier.trigger(GameEventType.LUCKY_DATA_RED_POINT);
  }

  /** Reads the types of cards again, because the event may have other ones now. */
  private updateVersion() {
    if (!this.inOpenTime() || !this.isUnlock()) return;
    this.initCardTypeList();
    this.updateGoodLuck();
  }

  override onUnlockChange() {
    super.onUnlockChange();
    Notifier.trigger(GameEventType.LUCKY_DATA_RED_POINT);
  }

  override onTimeHourly() {
    super.onTimeHourly();
    Notifier.trigger(GameEventType.LUCKY_DATA_RED_POINT);
  }

  // Tables

  getConfigs() {
    const period = this.getCurrConfigAct()?.ID;
    return ConfigLoad.GoodLuckConfigData.getArray().filter(({ subActId }) => subActId === period);
  }

  initCardTypeList() {
    this.cardTypes = [...new Set(this.getConfigs().map(({ cardType }) => cardType))];
    return this.cardTypes;
  }

  getCardTypeList(): readonly number[] {
    return this.cardTypes ?? this.initCardTypeList();
  }

  getCardTypeMaxIdx() {
    return this.getCardTypeList().at(-1) ?? LuckyCardType.Gold;
  }

  getOrderConfig(type: number) {
    this.ranksByCard ??= createRanksByCard();
    return this.ranksByCard.get(type);
  }

  /** Returns the table rows of a card, one for each day. */
  getConfigRewardsByType(type: number) {
    return this.getConfigs().filter(({ cardType }) => cardType === type);
  }

  transformRewards(content: string) {
    return parseItems(content);
  }

  // Products

  getStoreConfigByType(type: number) {
    return ShopData.StoreConfigData.getProductsByStoreId(LUCKY_CARD_STORE_ID).find(
      ({ cardType }) => cardType === type,
    );
  }

  getProductInfo(type: number) {
    return ShopData.getProductInfo(this.getStoreConfigByType(type)?.productId ?? "");
  }

  isProductBuy(type: number) {
    return ShopData.canBuyProduct(this.getStoreConfigByType(type)?.productId ?? "");
  }

  buyProduct(type: number) {
    const product = this.getProductInfo(type);
    if (product) GF.gamePay(product);
  }

  /** Shows the purchased rewards without the first item, which is the card itself. */
  private onPurchase(purchase: Purchase) {
    const cards = ShopData.StoreConfigData.getProductsByStoreId(LUCKY_CARD_STORE_ID);
    if (!cards.some(({ productId }) => productId === purchase.ProductId)) return;
    const rewards = ShopData.getProductInfo(purchase.ProductId)?.content.slice(1).map(parseReward) ?? [];
    purchase.show = () => rewards.length > 0 && openWindow("reward_show_window", { rewards });
  }

  // The player's cards

  getManager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.GoodLuckMgr;
  }

  getLuckItem(type: number) {
    return this.getManager().GoodLuckItems.get(type);
  }

  /** Number of days that can be claimed. */
  getCanReceiveCount(type: number) {
    return this.getLuckItem(type)?.CanReceiveCount ?? 0;
  }

  /** Number of days that were claimed. */
  getReceiveCount(type: number) {
    return this.getLuckItem(type)?.ReceiveCount ?? 0;
  }

  override isRed() {
    if (!this.inOpenTime() || !this.isUnlock()) return false;
    return this.getCardTypeList().some((type) => this.getCanReceiveCount(type) > 0);
  }

  getRewards(typeId: number) {
    return claim("Get_GoodLuck_Rewards", { typeId });
  }
}

function createRanksByCard() {
  const ranks = new Map<number, Map<number, number>>();
  for (const { cardType, itemID, rank } of ConfigLoad.GoodLuckOrderConfigData.getArray())
    ranks.set(cardType, (ranks.get(cardType) ?? new Map()).set(itemID, rank));
  return ranks;
}

export const LuckyCardData = new LuckyCardDataClass();

bus.setModule("LuckyCardData", LuckyCardData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    LuckyCardData: LuckyCardDataClass;
  }
}
