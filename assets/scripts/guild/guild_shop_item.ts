import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { getOfferTerms } from "#scripts/commons/goods/exchange_shop";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { formatDiscount } from "#scripts/global/widgets/short_texts";
import { openWindow } from "#scripts/global/windows/open_window";
import { GUILD_SHOP_ID } from "./exchange_shops";

export interface ShopEntry {
  data: GameShopRecord;
  shopId?: number;
}

/** An item in a shop, with its price. */
@component("guild_shop_item")
export class GuildShopItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg("price_bg") priceNode: Node;
  @ncg("price_bg.price:lab") priceLabel: Label;
  @ncg("price_bg.cost:spr") costIcon: Sprite;
  @ncg("disc") discount: Node;
  @ncg("disc.dis:lab") discountLabel: Label;
  @ncg("sell_out") soldOut: Node;
  @ncg("num:lab") amountLabel: Label;
  @ncg("quota_bg") quota: Node;
  @ncg("quota_bg.layout.quota_num:lab") quotaLabel: Label;
  @ncg({ path: "btn_buy", type: "Button" }) buyButton: Button;
  private stock: GameShopRecord | undefined = undefined;
  private shopId = GUILD_SHOP_ID;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
  }

  init({ data, shopId = GUILD_SHOP_ID }: ShopEntry) {
    this.initParse();
    this.stock = data;
    this.shopId = shopId;
    this.draw();
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    const { given, cost } = this.terms ?? {};
    if (itemId === given?.itemId || itemId === cost?.itemId) this.draw();
  }

  private get terms() {
    return this.stock && getOfferTerms(this.stock);
  }

  private draw() {
    const { stock, terms } = this;
    if (!stock || !terms) return;
    const { given, cost, price, left, maxCount } = terms;
    const isSoldOut = left <= 0;
    GF.setTexture(this.icon, GameDataGoods.getItemIconPath(given.itemId));
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(given.itemId));
    GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    this.priceLabel.text = price;
    this.priceLabel.color = GameDataPlayer.getItemCount(cost.itemId) < price ? palette.lack : palette.white;
    this.discount.active = stock.RandomDiscount < 1;
    this.discountLabel.text = formatDiscount(stock.RandomDiscount);
    this.soldOut.active = isSoldOut;
    this.priceNode.active = !isSoldOut;
    this.buyButton.interactable = !isSoldOut;
    this.quota.active = !isSoldOut && maxCount > 0;
    this.quotaLabel.text = `${left}/${maxCount}`;
    this.amountLabel.text = isSoldOut ? "" : `x${given.count}`;
  }

  @ccg("btn_buy")
  onClickBuy() {
    const { stock, terms, shopId } = this;
    if (!stock || !terms || terms.left <= 0) return;
    if (GameDataPlayer.getItemCount(terms.cost.itemId) < terms.price) return GF.showTip("i18n_917");
    openWindow("guild_buy_window", { shopId, productId: stock.GoodsId });
  }

  @ccg("quality")
  onClickItem() {
    const { given } = this.terms ?? {};
    if (given) getFeature("GameDataManager").clickItemIntroduce(given.itemId, this.quality.node);
  }
}
