import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { PopUp } from "#scripts/global/windows/pop_up";
import type { PendingGift } from "./gamedata_push_gift";
import { ShopGiftItem } from "./shop_gift_item";

/** A pack in `push_gift_window`. */
@component("push_gift_item")
export class PushGiftItem extends ShopGiftItem {}

/** Maximum number of packs that are visible without scrolling. */
const MAX_VISIBLE_GIFTS = 2;
const GIFT_HEIGHT = 442;
const FRAME_PADDING = 84;

/** Offers packs that have just become available for purchase. */
@component("push_gift_window")
export class PushGiftWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/push_gift/push_gift_window";
  static override readonly values = ["itemPre"];

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg("window.list") list: Node;
  @ncg("window.list.view") view: Node;
  @ncg("window.list.view.content") content: Node;
  declare itemPre: Prefab;

  override onShow(gifts: PendingGift[]) {
    for (const [index, gift] of gifts.entries()) {
      const node = this.content.children[index] ?? this.content.addChild(UIUtils.instantiate(this.itemPre));
      node.active = true;
      (node.getComponent(PushGiftItem) ?? node.addComponent(PushGiftItem)).initUI(gift);
    }
    for (const spare of this.content.children.slice(gifts.length)) spare.active = false;
    const height = Math.min(gifts.length, MAX_VISIBLE_GIFTS) * GIFT_HEIGHT;
    for (const node of [this.list, this.view]) node.height = height;
    (this.windowNode as Node).height = height + FRAME_PADDING;
  }

  override onClose() {
    Notifier.trigger(GameEventType.PUSH_GIFT_CLOSE);
  }
}
