import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { isGuiding } from "#scripts/commons/guide/is_guiding";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import {
  areMet,
  type Condition,
  type ConditionList,
  parseConditions,
} from "#scripts/commons/shop/conditions";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import "#scripts/commons/shop/offer_switches";
import { ShopData } from "#scripts/commons/shop/shop_data";

const WINDOW_NAME = "push_gift_window";

/** A pack that the game offers once its conditions are met. */
export interface PendingGift extends ConditionList {
  /** ID of the pack's row in `StoreConfigData`. */
  id: number;
  productId: string;
}

const conditionByKind: Record<string, ((value: string) => boolean) | undefined> = {
  1: (stage) => GameDataPlayer.getGamePlayer().MaxProgress >= Number(stage),
  2: (productId) => ShopData.getProductBuyCount(productId) > 0,
  3: (task) => GameDataTask.isMainTaskUnlock(Number(task)),
};

const isMet = ({ kind, value }: Condition) => conditionByKind[kind]?.(value) ?? false;

const getStorageKey = (id: number) => `ShowGift_${id}_${GameDataPlayer.getGamePlayer().PlayerUid}`;
const isWindowOpen = () => ViewFactory.findView(WINDOW_NAME).length > 0;

/** Offers each pack once, as soon as the player's progress meets its conditions. */
export class GameDataPushGiftClass {
  private pendingGifts = new Map<number, PendingGift>();
  /** Packs that became available while others were on the screen. */
  private queue: PendingGift[][] = [];
  private isListening = false;

  /** Called whenever the hall opens. */
  init() {
    if (!SystemInfo.showShop) return;
    this.parseShowData();
    if (this.pendingGifts.size > 0) this.startListening();
  }

  parseShowData() {
    const rows = ShopData.getAllPushGiftShops().filter(({ ID }) => !core.Storage.getItem(getStorageKey(ID)));
    this.pendingGifts = new Map(
      rows.map(({ ID: id, productId, popcondition }) => [
        id,
        { ...parseConditions(popcondition), id, productId },
      ]),
    );
  }

  checkPushGifts(condList: Condition[], sgList: string[]) {
    return areMet({ condList, sgList }, isMet);
  }

  /** Called when the player has made progress, because some packs may be available now. */
  infoUpdate() {
    const batch: PendingGift[] = [];
    for (const gift of [...this.pendingGifts.values()]) {
      if (!this.checkPushGifts(gift.condList, gift.sgList)) continue;
      this.pendingGifts.delete(gift.id);
      if (ShopData.canBuyProduct(gift.productId, true)) batch.push(gift);
    }
    if (batch.length > 0) {
      if (isWindowOpen()) this.queue.push(batch);
      else this.show(batch, (open) => GameDataPopWinds.queueOffer(open));
    }
    if (this.pendingGifts.size === 0) this.stopListening();
  }

  /** Called when the window has closed, so that the next packs can be shown. */
  checkShowList() {
    const batch = this.queue.shift();
    if (batch) this.show(batch, (open) => queuePopup("question", open));
  }

  /**
   * Offers several packs in one window. Packs that become available during the tutorial are skipped and never
   * offered again.
   */
  private show(batch: PendingGift[], offer: (open: () => void) => void) {
    for (const { id } of batch) this.pendingGifts.delete(id);
    const markShown = () => {
      for (const { id } of batch) core.Storage.setItem(getStorageKey(id), 1);
    };
    if (isGuiding()) return markShown();
    offer(() => {
      markShown();
      openWindow(WINDOW_NAME, batch);
    });
  }

  private get triggerEvents() {
    const { UPDATE_MAX_PROGRESS, TASK_MAIN_FINISH, GAME_DATA_SHOP } = GameEventType;
    return [UPDATE_MAX_PROGRESS, TASK_MAIN_FINISH, GAME_DATA_SHOP];
  }

  private startListening() {
    if (this.isListening) return;
    this.isListening = true;
    for (const event of this.triggerEvents) Notifier.listen(event, this.infoUpdate, this);
    Notifier.ignore(GameEventType.PUSH_GIFT_CLOSE, this.checkShowList, this);
    Notifier.listen(GameEventType.PUSH_GIFT_CLOSE, this.checkShowList, this);
  }

  /** Keeps the listener of `PUSH_GIFT_CLOSE`, because packs may still wait in the queue. */
  private stopListening() {
    this.isListening = false;
    for (const event of this.triggerEvents) Notifier.ignore(event, this.infoUpdate, this);
  }
}

export const GameDataPushGift = new GameDataPushGiftClass();

bus.setModule("GameDataPushGift", GameDataPushGift);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataPushGift: GameDataPushGiftClass;
  }
}
