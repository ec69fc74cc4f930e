import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { createExchange, getOfferTerms } from "#scripts/commons/goods/exchange_shop";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { claim } from "#scripts/game_data/claim";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { MAX_PER_PURCHASE } from "#scripts/game_data/rules/shop_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow } from "#scripts/global/items/item_rows";
import { formatDiscount } from "#scripts/global/widgets/short_texts";
import { openWindow } from "#scripts/global/windows/open_window";

const PAYABLE_COLOR = "#ffffff";
const TOO_EXPENSIVE_COLOR = "#ff8a7d";

export interface ShopEntry {
  data: GameShopRecord;
  shopId: number;
}

/** An item in the farm shop, with today's price. */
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
  private entry: ShopEntry;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showPrice, this);
  }

  initData(entry: ShopEntry) {
    this.entry = entry;
    const { terms } = this;
    if (!terms) return;
    const { given, cost, left, maxCount } = terms;
    showItems(this.reward, given);
    this.nameLabel.text = getItemRow(given.itemId)?.name ?? "";
    GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    const { RandomDiscount } = entry.data;
    this.discount.active = RandomDiscount < 1;
    this.discountLabel.text = formatDiscount(RandomDiscount);
    this.limitLabel.text = formatLimit(left, maxCount);
    this.soldOut.active = left <= 0;
    this.buyButton.active = left > 0;
    this.showPrice();
  }

  @ccg("buy")
  onClickBuy() {
    const { terms } = this;
    if (!terms) return;
    const { cost, price } = terms;
    if (GameDataPlayer.getItemCount(cost.itemId) < price) return GF.showObtainWay(cost.itemId);
    const exchange = createExchange(terms, MAX_PER_PURCHASE, (count) => this.exchange(count));
    openWindow("common_exchange_window", exchange);
  }

  private async exchange(ExcahngeCount: number) {
    const { data, shopId } = this.entry;
    const response = await claim("ShopExchange", { ShopId: shopId, GoodsId: data.GoodsId, ExcahngeCount });
    Notifier.trigger(GameEventType.GUILD_SHOP_UPDATE, response?.GoodsData);
  }

  private get terms() {
    return getOfferTerms(this.entry.data);
  }

  private showPrice() {
    const { terms } = this;
    if (!terms) return;
    const { cost, price } = terms;
    this.priceLabel.text = price;
    const isPayable = GameDataPlayer.getItemCount(cost.itemId) >= price;
    this.priceLabel.color = isPayable ? PAYABLE_COLOR : TOO_EXPENSIVE_COLOR;
  }
}
