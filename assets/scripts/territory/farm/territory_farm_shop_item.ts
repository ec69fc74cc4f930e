import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Possessions } from "#scripts/commons/goods/possessions";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { itemRow } from "#scripts/global/items/item_rows";
import { discountText } from "#scripts/global/widgets/signs";
import { openWindow } from "#scripts/global/windows/open_window";

/** Of goods without a limit. */
const MOST = 100_000;
const [PAYABLE, TOO_DEAR] = ["#ffffff", "#ff8a7d"];

export interface ShopGoods {
  data: GameShopRecord;
  shopId: number;
}

/** Goods of the farm shop, and what they cost today. */
@component("territory_farm_shop_item")
export class TerritoryFarmShopItem extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_shop_item";

  @ncg("reward") reward: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limitLabel: Label;
  @ncg("sold_out") soldOut: Node;
  @ncg("disc") discount: Node;
  @ncg("disc.dis:lab") discountLabel: Label;
  @ncg("buy") buyButton: Node;
  @ncg({ path: "buy.face.price.icon", type: "Sprite" }) costIcon: Sprite;
  @ncg("buy.face.price.count:lab") priceLabel: Label;
  private goods: ShopGoods;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showPrice, this);
  }

  initData(goods: ShopGoods) {
    this.goods = goods;
    const { cost, given } = this.terms;
    showItems(this.reward, given ?? []);
    this.nameLabel.text = itemRow(given?.itemId ?? 0)?.name ?? "";
    if (cost) GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    const { RandomDiscount } = goods.data;
    this.discount.active = RandomDiscount < 1;
    this.discountLabel.text = discountText(RandomDiscount);
    const { limit, left } = this.stock;
    this.limitLabel.text = limit > 0 ? `i18n_644 ${left}/${limit}` : "i18n_766";
    this.soldOut.active = left <= 0;
    this.buyButton.active = left > 0;
    this.showPrice();
  }

  @ccg("buy")
  onClickBuy() {
    const { cost, given, price } = this.terms;
    if (!cost || !given) return;
    if (GameDataPlayer.getItemCount(cost.itemId) < price) return GF.showObtainWay(cost.itemId);
    openWindow("common_exchange_window", {
      costItemId: cost.itemId,
      costItemCount: price,
      exchangeItemId: given.itemId,
      exchangeItemCount: given.count,
      exchangeMaxCount: this.stock.left,
      callback: (count: number) => this.exchange(count),
    });
  }

  private async exchange(ExcahngeCount: number) {
    const { data, shopId } = this.goods;
    const answer = await claim("ShopExchange", { ShopId: shopId, GoodsId: data.GoodsId, ExcahngeCount });
    Notifier.trigger(GameEventType.GUILD_SHOP_UPDATE, answer?.GoodsData);
  }

  private get terms() {
    const { GoodsId, RandomDiscount } = this.goods.data;
    const table = ConfigLoad.ExchangeGoodsConfigData;
    return {
      cost: table.getCostItem(GoodsId),
      price: table.getPrice(GoodsId, RandomDiscount),
      given: table.getExchangeItems(GoodsId)[0],
    };
  }

  private get stock() {
    const { GoodsId, CircleBuyCount } = this.goods.data;
    const limit = ConfigLoad.ExchangeGoodsConfigData.getOne(GoodsId)?.limitCount ?? 0;
    return { limit, left: Math.min(Possessions.leftOf(GoodsId, CircleBuyCount), MOST) };
  }

  private showPrice() {
    const { cost, price } = this.terms;
    this.priceLabel.text = price;
    const isPayable = cost && GameDataPlayer.getItemCount(cost.itemId) >= price;
    this.priceLabel.color = isPayable ? PAYABLE : TOO_DEAR;
  }
}
