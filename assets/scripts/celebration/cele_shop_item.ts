import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { createExchange, SHOP_CLOSED_CODE } from "#scripts/commons/goods/exchange_shop";
import { Possessions } from "#scripts/commons/goods/possessions";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { MAX_PER_PURCHASE } from "#scripts/game_data/rules/shop_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import type { CeleShopData } from "./cele_shop_data";

/** An item on sale, and the shop that sells it. */
export interface ShopEntry {
  data: GameShopRecord;
  celeShopData: CeleShopData;
}

type ExchangeResponse = NonNullable<Awaited<ReturnType<typeof sendRequestOnce<"ShopExchange">>>>;

/** An item in a shop of the celebration, with its price. */
@component("cele_shop_item")
export class CeleShopItem extends BaseView {
  static readonly resPath = "prefab/hall/celebration/cele_shop/cele_shop_item";

  @ncg("reward") reward: Node;
  @ncg("num:lab") amountLabel: Label;
  @ncg("sell_out") soldOut: Node;
  @ncg("limit_bg") limitNode: Node;
  @ncg("limit_bg.layout.num:lab") remainingLabel: Label;
  @ncg("limit_bg.layout.limit:lab") limitTitleLabel: Label;
  @ncg({ path: "btn_buy", type: "Node" }) buyButton: Node;
  @ncg("btn_buy.face.price_bg.price:lab") priceLabel: Label;
  @ncg("btn_buy.face.price_bg.cost:spr") costIcon: Sprite;
  private goodsId = 0;
  private shop: CeleShopData | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.refreshUI, this);
  }

  initData({ data, celeShopData }: ShopEntry) {
    this.goodsId = data.GoodsId;
    this.shop = celeShopData;
    this.showGoods();
    const { cost } = this;
    if (cost) GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    this.priceLabel.text = cost?.count ?? 0;
    this.limitTitleLabel.text = this.limit > 0 ? "i18n_644" : "i18n_766";
    this.refreshUI();
  }

  private showGoods() {
    const { content } = this;
    showItems(this.reward, content ?? [], { showCount: false });
    if (content) this.amountLabel.text = `X${Util.formatNumber(content.count)}`;
  }

  refreshUI() {
    const { cost, limit, remainingCount } = this;
    if (!cost) return;
    const isSoldOut = remainingCount <= 0;
    this.remainingLabel.text = limit > 0 ? `${remainingCount}/${limit}` : "";
    this.soldOut.active = isSoldOut;
    this.buyButton.active = !isSoldOut;
    this.limitNode.active = !isSoldOut;
    this.priceLabel.color =
      GameDataPlayer.getItemCount(cost.itemId) < cost.count ? palette.lack : palette.white;
  }

  @ccg("btn_buy")
  onClickBuy() {
    const { cost, content, remainingCount: left } = this;
    if (!this.isOpen() || !cost || !content || left <= 0) return;
    const terms = { given: content, cost, price: cost.count, left };
    const exchange = createExchange(terms, MAX_PER_PURCHASE, (count) => this.exchange(count));
    openWindow("common_exchange_window", exchange);
  }

  private async exchange(ExcahngeCount: number) {
    const { shop, goodsId } = this;
    // Stop if the shop has closed while the player was choosing.
    if (!shop || !this.isOpen()) return;
    const fields = { ShopId: shop.shopId, GoodsId: goodsId, ExcahngeCount };
    const response = await sendRequestOnce("ShopExchange", fields);
    if (response?.Code === SHOP_CLOSED_CODE) GF.showTip("i18n_763");
    else if (response) this.onBuySuccess(response);
  }

  onBuySuccess({ Code, ExchangeAwards, GoodsData }: ExchangeResponse) {
    if (Code || !ExchangeAwards) return;
    openWindow("reward_show_window", { rewards: ExchangeAwards });
    if (GoodsData) this.shop?.setGameShopData(GoodsData);
    // Refresh the item, unless its page was replaced when the next run started.
    if (this.isAlive) this.refreshUI();
  }

  private isOpen() {
    const isOpen = Boolean(this.shop?.inOpenTime());
    if (!isOpen) GF.showTip("i18n_763");
    return isOpen;
  }

  private get content() {
    return this.shop?.getCeleGoodsReward(this.goodsId)[0];
  }

  private get cost() {
    return ConfigLoad.ExchangeGoodsConfigData.getCostItem(this.goodsId);
  }

  private get limit() {
    return this.shop?.getCeleGoodsConfig(this.goodsId)?.limitCount ?? 0;
  }

  private get remainingCount() {
    const boughtCount = this.shop?.getGameShopMap().get(this.goodsId)?.CircleBuyCount ?? 0;
    return Possessions.getPurchasesLeft(this.goodsId, boughtCount);
  }
}
