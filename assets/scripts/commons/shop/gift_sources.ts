import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { getFeature } from "#scripts/client_core/modules/business";
import { GF } from "#scripts/global/definitions/global_functions";
import { ShopData } from "./shop_data";

/** Methods that fill the shop's cards for packs. */
interface GiftCard {
  initData(param: object, itemId?: number): void;
  initUI(param: object): void;
}

const MAX_REWARDS_ON_SMALL_CARD = 4;

/**
 * Functions that show the card for a pack, by kind of source. They return false if the pack isn't available
 * now.
 */
const showGiftByKind: Record<string, ((value: string, itemId: number, list: Node) => boolean) | undefined> = {
  // Daily offers
  1: (value, itemId, list) => {
    const ids = value.split("|").filter((id) => ShopData.canBuyProduct(id));
    const products = ids.flatMap((id) => ShopData.getProductInfo(id) ?? []);
    const last = products.at(-1);
    if (!last) return false;
    const isSmall = last.content.length <= MAX_REWARDS_ON_SMALL_CARD;
    return addCard(list, isSmall ? "shop_day_item4" : "shop_day_item5", (card) =>
      card.initData({ itemData: products, type: isSmall ? 2 : 3 }, itemId),
    );
  },
  2: (productId, _itemId, list) =>
    Boolean(ShopData.canBuyProduct(productId)) &&
    addCard(list, "shop_gift_item", (card) => card.initUI({ productId })),
  3: (productId, _itemId, list) => {
    const gift = getFeature("gamedata_time_limit").getLimitGift(productId);
    if (!gift) return false;
    GF.addView("time_limit_item", list, gift);
    return true;
  },
};

function addCard(list: Node, name: ComponentName, show: (card: GiftCard) => void) {
  GF.addView(name, list, undefined, (node) => show(node.getComponent(name) as unknown as GiftCard));
  return true;
}

/**
 * Shows the first available pack that contains an item. A source is "1:product|product", "2:product" or
 * "3:gift". Returns false if no pack is available.
 */
export function showFirstGift(sources: readonly string[], itemId: number, list: Node) {
  return sources.some((source) => {
    const [kind, ...value] = source.split(":");
    return showGiftByKind[kind]?.(value.join(":"), itemId, list) ?? false;
  });
}
