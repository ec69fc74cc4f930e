import { component } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CookieFactoryData } from "./cookie_factory_data";
import { CookieFactoryPage, sortAvailableFirst } from "./cookie_factory_page";
import type { CookieOffer } from "./cookie_factory_store_item";

/** The free pack of the day, and cookies for money. */
@component("cookie_factory_store_view")
export class CookieFactoryStoreView extends CookieFactoryPage {
  static readonly resPath = "prefab/hall/activity/cookie_factory/cookie_factory_store_view";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.COOKIEFACTORY_STORE_LIST, this.onEvtStoreList, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.onEvtDataShop, this);
  }

  protected override refresh() {
    this.initList();
  }

  private initList() {
    const freeOffers = CookieFactoryData.getFreeStoreList()
      .map((cfg): CookieOffer => ({ free: true, cfg }))
      .sort((a, b) => a.cfg.ID - b.cfg.ID);
    const paidOffers = CookieFactoryData.getPayStoreLsit()
      .toSorted((a, b) => a.priority - b.priority)
      .map((cfg): CookieOffer => ({ free: false, cfg }));
    const offers = [...freeOffers, ...paidOffers];
    this.list.createCellListByData(sortAvailableFirst(offers, isAvailable), true);
  }

  private onEvtStoreList() {
    this.initList();
  }

  private onEvtDataShop() {
    this.initList();
  }
}

const isAvailable = (offer: CookieOffer) =>
  offer.free
    ? CookieFactoryData.hasFreeCount(offer.cfg.ID)
    : CookieFactoryData.hasPayCount(offer.cfg.productId);
