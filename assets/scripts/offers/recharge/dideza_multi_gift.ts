import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { gamedata_first_multi_recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { FirstRechargeProduct } from "./gamedata_first_recharge";

/**
 * Switch for the packs that follow the first recharge. Registered under another feature's name, because
 * operators know it by that name.
 */
@regSysConfig("GameDataContract")
class MultiGiftSettings {
  DidezaMultiGift = 1;
}

const STORE_ID = 31;
/** Seconds until the next pack is offered after the player has closed the rewards of a purchase. */
const NEXT_GIFT_DELAY_SECONDS = 1;

/** Packs offered after the first recharge. Each requires that the one before it was bought. */
export class DidezaMultiGiftClass {
  /**
   * Product ID of the pack that the window showed last. It is kept when a purchase closes the window, but not
   * when the player closes it.
   */
  private expectedProductId = "";

  constructor() {
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  getCanBuyGift() {
    return ShopData.getCanBuyShopsByStoreId(STORE_ID, false);
  }

  /** Whether the player has used up their first-recharge offer. */
  isFinishedTwoFirstRecharge() {
    const tiers = gamedata_first_multi_recharge;
    if (!tiers.isMultiRechargeOpen()) return !ShopData.canBuyProduct(FirstRechargeProduct);
    return tiers.isAllProductsBuyed() && !tiers.canShowEntrance();
  }

  isOpen() {
    return Boolean(
      SystemInfo.DidezaMultiGift && this.getCanBuyGift().length > 0 && this.isFinishedTwoFirstRecharge(),
    );
  }

  checkNextAfterBuy() {
    if (this.getCanBuyGift().length > 0) {
      scheduler.once(this, () => queuePopup("question", this.openNextPack), NEXT_GIFT_DELAY_SECONDS);
    }
  }

  /** Sets the pack whose purchase is handled next. The window passes "" when the player closes it. */
  expectPurchaseOf(productId: string) {
    this.expectedProductId = productId;
  }

  private openNextPack() {
    openWindow("dideza_multi_gift_window");
  }

  /**
   * Shows the purchased rewards, then the next pack. The window can't do this, because it closes as soon as
   * the record reports the sale, possibly before this event.
   */
  private onPurchase(purchase: Purchase) {
    const { ProductId, rewards } = purchase;
    if (!this.expectedProductId || ProductId !== this.expectedProductId) return;
    const callback = () => {
      if (!ShopData.canBuyProduct(ProductId)) this.checkNextAfterBuy();
    };
    purchase.show = () => openWindow("reward_show_window", { rewards, callback });
  }
}

export const DidezaMultiGift = new DidezaMultiGiftClass();

bus.setModule("DidezaMultiGift", DidezaMultiGift);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    DidezaMultiGift: DidezaMultiGiftClass;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends MultiGiftSettings {}
}
