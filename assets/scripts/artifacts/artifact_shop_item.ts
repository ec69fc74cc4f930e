import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Possessions } from "#scripts/commons/goods/possessions";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/facts/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { discountText } from "#scripts/global/widgets/signs";
import { openWindow } from "#scripts/global/windows/open_window";

export interface ShopGoods {
  stock: GameShopRecord;
  exchange(goodsId: number, count: number): void;
}

/** Of goods without a limit nobody needs more at once. */
const MOST = 100;

/** Something that the forge gives for embers. */
@component("artifact_shop_item")
export class ArtifactShopItem extends CommonTableCell {
  @ncg("item") item: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limit: Label;
  @ncg("disc") discount: Node;
  @ncg("disc.dis:lab") discountLabel: Label;
  @ncg("sell_out") soldOut: Node;
  @ncg({ path: "btn_buy", type: "Button" }) buyButton: Button;
  @ncg("btn_buy.face.line.icon:spr") costIcon: Sprite;
  @ncg("btn_buy.face.line.label:lab") price: Label;
  private goods: ShopGoods | undefined = undefined;

  override updateView(_index: number, goods: ShopGoods) {
    const isNew = goods.stock.GoodsId !== this.goods?.stock.GoodsId;
    this.goods = goods;
    const { stock, given, cost, left } = this;
    if (!given || !cost) return;
    if (isNew) {
      this.nameLabel.text = ConfigLoad.ItemConfigData.getItemInfo(given.itemId)?.name ?? "";
      showItems(this.item, { item: given.itemId, count: given.count });
      GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    }
    const remaining = Math.max(0, this.most - stock.CircleBuyCount);
    this.limit.text = this.most > 0 ? `i18n_644 ${remaining}/${this.most}` : "i18n_766";
    this.discount.active = stock.RandomDiscount < 1;
    this.discountLabel.text = discountText(stock.RandomDiscount);
    this.price.text = this.onePrice;
    this.soldOut.active = left <= 0;
    this.buyButton.node.active = left > 0;
    GF.setNodeGray(this.buyButton.node, GameDataPlayer.getItemCount(cost.itemId) < this.onePrice, true);
  }

  @ccg("btn_buy")
  onClickBuy() {
    const { goods, given, cost } = this;
    if (!goods || !given || !cost) return;
    if (GameDataPlayer.getItemCount(cost.itemId) < this.onePrice) return GF.showObtainWay(cost.itemId);
    const { GoodsId } = goods.stock;
    openWindow("common_exchange_window", {
      costItemId: cost.itemId,
      costItemCount: this.onePrice,
      exchangeItemId: given.itemId,
      exchangeItemCount: given.count,
      exchangeMaxCount: this.left,
      callback: (count: number) => goods.exchange(GoodsId, count),
    });
  }

  private get stock() {
    return (this.goods as ShopGoods).stock;
  }

  private get given() {
    return ConfigLoad.ExchangeGoodsConfigData.getFirstExchangeItem(this.stock.GoodsId);
  }

  private get cost() {
    return ConfigLoad.ExchangeGoodsConfigData.getCostItem(this.stock.GoodsId);
  }

  private get onePrice() {
    return ConfigLoad.ExchangeGoodsConfigData.getPrice(this.stock.GoodsId, this.stock.RandomDiscount);
  }

  /** Per refresh; 0 or less is without a limit. */
  private get most() {
    return ConfigLoad.ExchangeGoodsConfigData.getOne(this.stock.GoodsId)?.limitCount ?? 0;
  }

  private get left() {
    const { GoodsId, CircleBuyCount } = this.stock;
    return Math.min(Possessions.leftOf(GoodsId, CircleBuyCount), MOST);
  }
}
