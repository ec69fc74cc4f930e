import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { CookieFactoryData } from "./cookie_factory_data";
import type { CookieGoods } from "./cookie_factory_exchange_item";
import { CookieFactoryPage, sortAvailableFirst } from "./cookie_factory_page";

/** The items that players can get for cookies. */
@component("cookie_factory_exchange_view")
export class CookieFactoryExchangeView extends CookieFactoryPage {
  static readonly resPath = "prefab/hall/activity/cookie_factory/cookie_factory_exchange_view";

  @ncg({ path: "TOP.limit:but", type: "Node" }) limitButton: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.COOKIEFACTORY_EXCHANGE_LIST, this.onEvtExchangeList, this);
    // Refresh after a login, because only the server knows of exchanges made just before the connection was
    // lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.refresh, this);
  }

  protected override refresh() {
    void this.getShowData();
  }

  async getShowData() {
    const hasLoaded = await CookieFactoryData.requestGoods();
    if (hasLoaded && this.isAlive) this.initList();
  }

  private initList() {
    const shopId = CookieFactoryData.exchangeStoreId;
    const goods: CookieGoods[] = CookieFactoryData.getExchangeGameShopRecordMap()
      .values()
      .sort((a, b) => a.GoodsId - b.GoodsId)
      .map((gameShopRecord) => ({ shopId, gameShopRecord }));
    const isAvailable = ({ gameShopRecord }: CookieGoods) =>
      CookieFactoryData.hasExchangeCount(gameShopRecord.GoodsId);
    this.list.createCellListByData(sortAvailableFirst(goods, isAvailable), true);
  }

  /**
   * Moves a sold-out item to the end after an exchange. Without a `goodsId` the exchange was refused, so the
   * outdated list is reloaded.
   */
  private onEvtExchangeList(goodsId?: number) {
    if (goodsId === undefined) this.refresh();
    else if (CookieFactoryData.hasExchangeCount(goodsId)) this.list.refreshCellList();
    else this.initList();
  }

  @ccg("TOP.limit:but")
  onClickLimit() {
    openWindow("cookie_factory_limit_window", { pos: this.limitButton.worldPosition });
  }

  @ccg("TOP.help_btn")
  onClickHelp() {
    openWindow("welfares_help_window", { title: "i18n_281", name: "CookieFactory" });
  }
}
