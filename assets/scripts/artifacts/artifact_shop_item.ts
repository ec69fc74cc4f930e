import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonItemCostView } from "#scripts/commons/goods/common_item_cost_view";
import { createExchange, getOfferTerms } from "#scripts/commons/goods/exchange_shop";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { formatDiscount } from "#scripts/global/widgets/short_texts";
import { openWindow } from "#scripts/global/windows/open_window";

export interface ShopEntry {
  stock: GameShopRecord;
  exchange(goodsId: number, count: number): void;
}

/** Maximum number per purchase, even if more are left. */
const MAX_PER_PURCHASE = 100;

/** An item that the forge's shop sells, mostly for embers, which players get with each draw. */
@component("artifact_shop_item")
export class ArtifactShopItem extends CommonTableCell {
  @ncg("item") item: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limitLabel: Label;
  @ncg("disc") discount: Node;
  @ncg("disc.dis:lab") discountLabel: Label;
  @ncg("sell_out") soldOut: Node;
  @ncg({ path: "btn_buy", type: "Button" }) buyButton: Button;
  @ncg({ path: "btn_buy.face.line", comp: CommonItemCostView, type: CommonItemCostView })
  costView: CommonItemCostView;
  private entry: ShopEntry | undefined = undefined;

  override updateView(_index: number, entry: ShopEntry) {
    const isNew = entry.stock.GoodsId !== this.entry?.stock.GoodsId;
    this.entry = entry;
    const { stock } = entry;
    const { terms } = this;
    if (!terms) return;
    const { given, cost, price, left, maxCount } = terms;
    if (isNew) {
      this.nameLabel.text = ConfigLoad.ItemConfigData.getItemInfo(given.itemId)?.name ?? "";
      showItems(this.item, given);
    }
    this.limitLabel.text = formatLimit(maxCount - stock.CircleBuyCount, maxCount);
    this.discount.active = stock.RandomDiscount < 1;
    this.discountLabel.text = formatDiscount(stock.RandomDiscount);
    this.costView.initParams({ itemId: cost.itemId, costCount: price });
    this.soldOut.active = left <= 0;
    this.buyButton.node.active = left > 0;
    GF.setNodeGray(this.buyButton.node, GameDataPlayer.getItemCount(cost.itemId) < price);
  }

  @ccg("btn_buy")
  onClickBuy() {
    const { entry, terms } = this;
    if (!entry || !terms) return;
    const { cost, price } = terms;
    if (GameDataPlayer.getItemCount(cost.itemId) < price) return GF.showObtainWay(cost.itemId);
    const { GoodsId } = entry.stock;
    const exchange = createExchange(terms, MAX_PER_PURCHASE, (count) => entry.exchange(GoodsId, count));
    openWindow("common_exchange_window", exchange);
  }

  private get terms() {
    return this.entry && getOfferTerms(this.entry.stock);
  }
}
