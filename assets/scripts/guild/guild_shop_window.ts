import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ExchangeShops, GUILD_SHOP_ID } from "./exchange_shops";
import type { ShopEntry } from "./guild_shop_item";

const ITEMS_PER_ROW = 3;
/** Seconds between two requests while the server hasn't restocked the shop yet. */
const RESTOCK_POLL_SECONDS = 10;

interface ShopOpening {
  /** ID of a row of `ExchangeStoreConfigData`; the guild shop by default. */
  shopId?: number;
  /** Item that the shop takes as payment; by default the one that its first item costs. */
  costId?: number;
}

/**
 * A shop that exchanges items for items: the guild's, and those of other features, such as mounts and events.
 */
@component("guild_shop_window")
export class GuildShopWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_shop_window";

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.held") ownedItem: Node;
  @ncg("window.held.icon:spr") ownedItemIcon: Sprite;
  @ncg("window.held.count:lab") ownedCountLabel: Label;
  @ncg("window.refresh") refresh: Node;
  @ncg("window.refresh.time:lab") refreshTimeLabel: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  private shopId = GUILD_SHOP_ID;
  private costId = 0;
  private requestedAt = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.EXCHANGE_SHOP_STOCK, this.onStockChanged, this);
    // Load the stock again after a login, because the player may have bought something on another device.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.requestStock, this);
    this.schedule(this.showTime, 1);
  }

  override onShow({ shopId = GUILD_SHOP_ID, costId }: ShopOpening = {}) {
    const store = ConfigLoad.ExchangeStoreConfigData.getOne(shopId);
    this.shopId = shopId;
    this.costId =
      costId ?? ConfigLoad.ExchangeGoodsConfigData.getCostItem(store?.goodsID[0] ?? 0)?.itemId ?? 0;
    this.title.text = store?.name ?? "";
    GF.setTexture(this.ownedItemIcon, GF.getLocalItemPath(this.costId));
    this.showOwnedItem();
    this.showItems();
    this.requestStock();
  }

  private requestStock() {
    this.requestedAt = ServerTime.getServerTime();
    void ExchangeShops.load(this.shopId);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === this.costId) this.showOwnedItem();
  }

  private onStockChanged(shopId: number) {
    if (shopId === this.shopId) this.showItems();
  }

  private showOwnedItem() {
    this.ownedCountLabel.text = Util.formatNumber(GameDataPlayer.getItemCount(this.costId));
  }

  private showItems() {
    const { shopId } = this;
    const items: ShopEntry[] = (ExchangeShops.getStock(shopId)?.items ?? []).map((data) => ({
      data,
      shopId,
    }));
    const rows = Array.from({ length: Math.ceil(items.length / ITEMS_PER_ROW) }, (_, row) =>
      items.slice(row * ITEMS_PER_ROW, (row + 1) * ITEMS_PER_ROW),
    );
    this.list.createCellListByData(rows, true);
    this.showTime();
  }

  private showTime() {
    const nextRefresh = ExchangeShops.getStock(this.shopId)?.nextRefresh ?? 0;
    const now = ServerTime.getServerTime();
    const refreshAt = nextRefresh / TIME_ONE_SEC;
    const secondsLeft = refreshAt - now;
    this.refresh.active = nextRefresh > 0;
    this.refreshTimeLabel.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    const isStockOld = this.requestedAt < refreshAt || now - this.requestedAt >= RESTOCK_POLL_SECONDS;
    if (nextRefresh > 0 && secondsLeft <= 0 && isStockOld) this.requestStock();
  }

  @ccg("window.held")
  onClickOwnedItem() {
    getFeature("GameDataManager").clickItemIntroduce(this.costId, this.ownedItem);
  }
}
