import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { getClaimCount } from "#scripts/commons/shop/gifts";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A product to buy, or the ID of the exchange that gives the daily free pack. */
export type StageOffer = { productId: string } | { freeGift: number };

const LIMIT_TEXT = "i18n_644";
const CLAIM_TEXT = "i18n_201";
const SOLD_OUT_TEXT = "i18n_8000283";

/** Returns how many times the player has taken an offer, the maximum, and whether it is still available. */
export function getPurchaseLimit(offer: StageOffer) {
  if ("productId" in offer) {
    const { productId } = offer;
    return {
      taken: ShopData.getProductBuyCount(productId),
      maxCount: ShopData.getProductMaxBuy(productId),
      isOpen: ShopData.canBuyProduct(productId),
    };
  }
  const taken = getClaimCount(offer.freeGift);
  const giftLimit = GameDataExchange.getExchangeConfig(offer.freeGift)?.num ?? 0;
  return { taken, maxCount: giftLimit, isOpen: taken < giftLimit };
}

/** An offer of the current stage. */
@component("ultimate_adventurer_shop_item")
export class UltimateAdventurerShopItem extends CommonTableCell {
  @ncg("title:lab") title: Label;
  @ncg("limit:lab") limit: Label;
  @ncg("items:scroll") items: ScrollView;
  @ncg("buy:but") button: Button;
  @ncg("buy:but.face.label:lab") price: Label;
  @ncg("buy:but.redpoint") redpoint: Node;
  private offer: StageOffer | undefined = undefined;

  override onDestroy() {
    RewardItemFactory.putFromParent(this.items.content);
    super.onDestroy();
  }

  override updateView(_index: number, offer: StageOffer) {
    this.offer = offer;
    const { taken, maxCount, isOpen } = getPurchaseLimit(offer);
    this.limit.text = `${LIMIT_TEXT} (${taken}/${maxCount})`;
    this.button.interactable = isOpen;
    GF.setNodeGray(this.button.node, !isOpen);
    this.redpoint.active = isOpen && "freeGift" in offer;
    if ("productId" in offer) this.showProduct(offer.productId, isOpen);
    else this.showGift(offer.freeGift);
  }

  @ccg("buy:but")
  onClickBuy() {
    const { offer } = this;
    if (!offer || !getPurchaseLimit(offer).isOpen) return;
    if ("freeGift" in offer) return void GameDataExchange.exchangeIem(offer.freeGift);
    const product = ShopData.getProductInfo(offer.productId);
    if (product) GF.gamePay(product);
  }

  private showProduct(productId: string, isOpen: boolean) {
    const product = ShopData.getProductInfo(productId);
    if (!product) return;
    this.title.text = product.displayName;
    this.price.text = isOpen ? ShopData.getProductShowPrice(product) : SOLD_OUT_TEXT;
    this.showContents(product.content);
  }

  private showGift(id: number) {
    const gift = GameDataExchange.getExchangeConfig(id);
    this.title.text = gift?.name ?? "";
    this.price.text = CLAIM_TEXT;
    this.showContents(gift?.content ?? []);
  }

  private showContents(content: readonly string[]) {
    const parent = this.items.content;
    if (parent) showItems(parent, content, { scale: 0.9 });
  }
}
