import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { formatLimit } from "#scripts/commons/goods/limit_text";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { formatDiscount } from "#scripts/global/widgets/short_texts";
import { openWindow } from "#scripts/global/windows/open_window";
import { CookieFactoryData } from "./cookie_factory_data";

export interface CookieGoods {
  shopId: number;
  gameShopRecord: GameShopRecord;
}

const { Cookie } = Const.ITEMS;

/** An item that players can get for cookies. */
@component("cookie_factory_exchange_item")
export class CookieFactoryExchangeItem extends CommonTableCell {
  @ncg("reward") reward: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("limit:lab") limitLabel: Label;
  @ncg("discount") discount: Node;
  @ncg("discount.text:lab") discountLabel: Label;
  @ncg("exchange:but") button: Button;
  @ncg("exchange:but.face.line.price:lab") priceLabel: Label;
  @ncg("sold_out") soldOut: Node;
  private goodsId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showState, this);
  }

  override updateView(_index: number, { gameShopRecord }: CookieGoods) {
    const { GoodsId, RandomDiscount } = gameShopRecord;
    if (GoodsId !== this.goodsId) this.showGoods(GoodsId);
    this.goodsId = GoodsId;
    this.discount.active = RandomDiscount < 1;
    this.discountLabel.text = formatDiscount(RandomDiscount);
    this.showState();
  }

  private showGoods(goodsId: number) {
    const given = ConfigLoad.ExchangeGoodsConfigData.getFirstExchangeItem(goodsId);
    showItems(this.reward, given ?? [], { scale: 0.9 });
    if (given) this.nameLabel.text = ConfigLoad.ItemConfigData.getItemInfo(given.itemId)?.name ?? "";
  }

  private get cost() {
    return getCookiePrice(this.goodsId);
  }

  private showState() {
    const maxCount = ConfigLoad.ExchangeGoodsConfigData.getOne(this.goodsId)?.limitCount ?? 0;
    const remaining = CookieFactoryData.getExchangeCount(this.goodsId);
    this.limitLabel.text = formatLimit(remaining, maxCount);
    this.button.node.active = remaining > 0;
    this.soldOut.active = remaining <= 0;
    this.priceLabel.text = this.cost;
    this.priceLabel.color = this.canPay ? palette.white : palette.brightRed;
  }

  private get canPay() {
    return GameDataPlayer.getItemCount(Cookie) >= this.cost;
  }

  /**
   * Asks how many items to exchange. If the player has too few cookies, opens the tab that sells them
   * instead.
   */
  @ccg("exchange:but")
  onClickExchange() {
    if (this.canPay) openWindow("cookie_factory_exchange_tips_window", { goodsId: this.goodsId });
    else Notifier.trigger(GameEventType.COOKIEFACTORY_SELECT_STORE);
  }
}

/** Price of one exchange, in cookies. */
export function getCookiePrice(goodsId: number) {
  const goods = CookieFactoryData.getExchangeGameShopRecordMap().get(goodsId);
  return ConfigLoad.ExchangeGoodsConfigData.getPrice(goodsId, goods?.RandomDiscount ?? 1);
}
