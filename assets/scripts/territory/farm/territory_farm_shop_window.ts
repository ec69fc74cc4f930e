import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { decodeShopGoods, SHOP_CLOSED_CODE } from "#scripts/commons/goods/exchange_shop";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import "./territory_farm_shop_cell";

const SHOP_ID = 5;
/** `refreshType` of a shop that is open for a limited time. */
const TIME_LIMITED_TYPE = 3;
const ITEMS_PER_ROW = 3;
/** Seconds until the next request if the server hasn't restocked the shop yet. */
const RESTOCK_POLL_SECONDS = 5;

enum Page {
  Buy = 0,
  Sell = 1,
}

const TABS = [Page.Buy, Page.Sell].map((page) => ({
  node: `windowNode.toggleGroup.Toggle${page + 1}`,
  customEventData: page,
}));

/** Shop that sells seeds and other items for harvest coins, and buys crops. */
@component("territory_farm_shop_window")
export class TerritoryFarmShopWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_shop_window";

  override mask = 180;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.coin_bg") coinPill: Node;
  @ncg({ path: "windowNode.coin_bg.icon", type: "Sprite" }) coinIcon: Sprite;
  @ncg({ path: "windowNode.coin_bg.g_coin", type: "Label" }) coinLabel: Label;
  @ncg("windowNode.coin_bg_2") gemPill: Node;
  @ncg({ path: "windowNode.coin_bg_2.icon", type: "Sprite" }) gemIcon: Sprite;
  @ncg({ path: "windowNode.coin_bg_2.g_coin", type: "Label" }) gemLabel: Label;
  @ncg("windowNode.timer") timer: Node;
  @ncg({ path: "windowNode.timer.time", type: "Label" }) timeLabel: Label;
  @ncg({ path: "windowNode.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "windowNode.list_sell", type: "common_table_view" }) sellList: CommonTableView;
  @ncg("windowNode.no_sell") nothingToSell: Node;
  private page = Page.Buy;
  private items: GameShopRecord[] = [];
  /** Time at which the shop is restocked next, in milliseconds; 0 for never. */
  private nextRefresh = 0;
  /**
   * Seconds to wait before the next request for new stock. When a restock is due, the first request is
   * immediate. Further ones wait, because the server's clock may be slightly behind.
   */
  private restockDelaySeconds = 0;
  /** Time at which the shop closes, in seconds; 0 for never. */
  private closingTime = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GUILD_SHOP_UPDATE, this.onPurchase, this);
    // Load the stock again after a login, because the player may have bought something on another device.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.askForGoods, this);
  }

  override onShow() {
    const { refreshType, endTime } = ConfigLoad.ExchangeStoreConfigData.getOne(SHOP_ID) ?? {};
    this.closingTime =
      refreshType === TIME_LIMITED_TYPE && endTime ? ServerTime.getTimeStampByDate(endTime) : 0;
    if (this.closingTime <= ServerTime.getServerTime()) this.closingTime = 0;
    this.timer.active = false;
    this.showBalances();
    this.askForGoods();
    this.setTimer(1, this.tick);
  }

  @ccg(TABS)
  onClickTab(_event: unknown, page: Page) {
    if (page === this.page) return;
    this.page = page;
    const isBuying = page === Page.Buy;
    this.timer.active = isBuying && this.nextRefresh > 0;
    this.list.node.active = isBuying;
    this.sellList.node.active = !isBuying;
    this.nothingToSell.active = false;
    if (isBuying) this.showItems();
    else this.showCrops();
  }

  @ccg("windowNode.coin_bg")
  onClickCoins() {
    GF.showItemTips(Const.ITEMS.item_11022037, this.coinPill);
  }

  @ccg("windowNode.coin_bg_2")
  onClickGems() {
    GF.showItemTips(GEM_ID, this.gemPill);
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  private askForGoods = async () => {
    const response = await sendRequestOnce("ShopMainInfo", { ShopId: SHOP_ID });
    if (!response || !this.isAlive) return;
    if (response.Code === SHOP_CLOSED_CODE) return this.closeExpiredShop();
    if (response.Code) return;
    this.nextRefresh = response.NextRefreshTime ?? 0;
    if (this.nextRefresh > ServerTime.getServerTimeMS()) this.restockDelaySeconds = 0;
    this.updateItems(response.GoodsData);
    this.showBalances();
    this.showTime();
  };

  private closeExpiredShop() {
    GF.showTip("i18n_763");
    this.close();
  }

  private tick() {
    if (this.closingTime && ServerTime.getServerTime() >= this.closingTime) return this.closeExpiredShop();
    this.showTime();
  }

  private showTime() {
    const msLeft = this.nextRefresh - ServerTime.getServerTimeMS();
    this.timer.active = this.page === Page.Buy && msLeft > 0;
    this.timeLabel.text = TimeUtils.getFormatTime(Math.max(0, msLeft) / 1000);
    if (this.nextRefresh === 0 || msLeft > 0) return;
    this.nextRefresh = 0;
    this.scheduleOnce(this.askForGoods, this.restockDelaySeconds);
    this.restockDelaySeconds = RESTOCK_POLL_SECONDS;
  }

  /**
   * Shows the stock that was sent with a purchase. After a refusal, requests it, because the shown stock is
   * outdated.
   */
  private onPurchase(snapshot?: SentSnapshot) {
    if (snapshot) this.updateItems(snapshot);
    else void this.askForGoods();
  }

  private updateItems(snapshot?: SentSnapshot) {
    this.items = [...decodeShopGoods(snapshot).values()];
    this.showItems();
  }

  private showItems() {
    const entries = this.items.map((data) => ({ data, shopId: SHOP_ID }));
    this.list.createCellListByData(GF.getTableViewList(entries, ITEMS_PER_ROW), true);
  }

  private showCrops() {
    const crops = Object.values(ConfigLoad.FarmCropConfigData.getAll()).filter(({ price }) => price);
    const ownedCrops = crops
      .map(({ ID }) => ({ itemId: ID, itemNum: GameDataPlayer.getItemCount(ID) }))
      .filter(({ itemNum }) => itemNum > 0);
    this.nothingToSell.active = ownedCrops.length === 0;
    this.sellList.createCellListByData(GF.getTableViewList(ownedCrops, ITEMS_PER_ROW), true);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    this.showBalances();
    if (this.page === Page.Sell && ConfigLoad.FarmCropConfigData.getOne(itemId)) this.showCrops();
  }

  private showBalances() {
    for (const [item, icon, count] of [
      [Const.ITEMS.item_11022037, this.coinIcon, this.coinLabel],
      [GEM_ID, this.gemIcon, this.gemLabel],
    ] as const) {
      GF.setTexture(icon, GF.getLocalItemPath(item));
      count.text = Util.formatNumber(GameDataPlayer.getItemCount(item), ABBREVIATE_FROM);
    }
  }
}
