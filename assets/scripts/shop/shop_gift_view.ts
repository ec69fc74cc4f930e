import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ShopData, type StoreRow } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { JapanPrivacyEntrance } from "./japan_privacy_entrance";
import { ShopGiftItem } from "./shop_gift_item";

/** Seconds between two cards while the page opens. */
const INTERVAL_SECONDS = 0.1;

/** Packs that can be bought once. */
@component("shop_gift_view")
export class ShopGiftView extends BaseView {
  static readonly resPath = "prefab/hall/shop/gift/shop_gift_view";
  static override readonly values = ["itemPre"];

  @ncg({ path: "list", type: "ScrollView" }) scroll: ScrollView;
  @ncg("list.view") view: Node;
  @ncg("list.view.content") content: Node;
  @ncg("empty") empty: Node;
  @ncg({ path: "banner.japan_law", type: "japan_privacy_entrance" }) legalNotice: JapanPrivacyEntrance;
  declare itemPre: Prefab;
  private gifts: StoreRow[] = [];
  private shownCount = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.onShopChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
  }

  override onEnable() {
    super.onEnable();
    this.legalNotice.init();
    this.restart();
    this.schedule(this.showNextGift, INTERVAL_SECONDS);
  }

  override onDisable() {
    super.onDisable();
    // Add no more cards, because a card on a hidden page isn't initialized and can't show anything.
    this.unschedule(this.showNextGift);
  }

  /** Hides cards outside the view, so that they aren't drawn. */
  override lateUpdate() {
    const { height } = this.view;
    for (const card of this.content.children) {
      const middle = card.y + this.content.y;
      card.opacity = Math.abs(middle) - card.height / 2 < height / 2 ? 255 : 0;
    }
  }

  private restart() {
    this.gifts = ShopData.getCanBuyGiftShops();
    this.shownCount = 0;
    this.empty.active = this.gifts.length === 0;
    for (const card of this.content.children) card.active = false;
  }

  private showNextGift() {
    const gift = this.gifts[this.shownCount];
    if (!gift) return this.unschedule(this.showNextGift);
    const { children } = this.content;
    const node = children[this.shownCount] ?? this.content.addChild(UIUtils.instantiate(this.itemPre));
    node.active = true;
    (node.getComponent(ShopGiftItem) ?? node.addComponent(ShopGiftItem)).initUI(gift);
    this.shownCount++;
  }

  private onShopChanged() {
    if (!this.node.activeInHierarchy) return;
    this.unschedule(this.showNextGift);
    this.restart();
    while (this.shownCount < this.gifts.length) this.showNextGift();
  }

  /**
   * Refills the page if a new stage has unlocked a pack. Otherwise it stays as it is, because the player may
   * be about to buy.
   */
  private onUnlock() {
    if (ShopData.getCanBuyGiftShops().length !== this.gifts.length) this.onShopChanged();
  }
}
