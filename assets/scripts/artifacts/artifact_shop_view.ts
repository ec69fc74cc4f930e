import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { decodeShopGoods } from "#scripts/commons/goods/exchange_shop";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import type { ShopEntry } from "./artifact_shop_item";

const SHOP_ID = 2;

type ShopResponse = ResponseFields<typeof ClientProtocols.ShopMainInfo>;

/** The shop of the forge. Players pay with embers, which they get with each draw, or with spare hero items. */
@component("artifact_shop_view")
export class ArtifactShopView extends BaseView {
  @ncg("sheet.held.icon:spr") icon: Sprite;
  @ncg("sheet.held.count:lab") ownedLabel: Label;
  @ncg("sheet.refresh.time:lab") refreshTimeLabel: Label;
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  private records: GameShopRecord[] = [];
  /** Time of the next restock, in milliseconds; 0 if there is none. */
  private nextRefreshMs = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    // Reload the shop after a login, because the player may have bought something on another device.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.loadShop, this);
  }

  override onEnable() {
    super.onEnable();
    this.schedule(this.showTime, 1);
    this.loadShop();
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.showTime);
  }

  private loadShop() {
    return this.showResponse(sendRequestOnce("ShopMainInfo", { ShopId: SHOP_ID }));
  }

  private exchange = async (GoodsId: number, ExcahngeCount: number) => {
    const response = await this.showResponse(
      sendRequestOnce("ShopExchange", { ShopId: SHOP_ID, GoodsId, ExcahngeCount }),
    );
    // Reload the shop after an error, because its contents may have changed since the player saw them.
    if (response?.Code) await this.loadShop();
    else if (response?.ExchangeAwards) openWindow("reward_show_window", { rewards: response.ExchangeAwards });
  };

  /**
   * Shows the shop's contents from a response. Responses arrive in the order of the requests, so the latest
   * one is up to date.
   */
  private async showResponse<Result extends ShopResponse>(request: Promise<Result | undefined>) {
    const response = await request;
    if (!response || !this.isAlive || response.Code) return response;
    this.nextRefreshMs = response.NextRefreshTime ?? this.nextRefreshMs;
    if (response.GoodsData)
      this.records = decodeShopGoods(response.GoodsData)
        .values()
        .sort((a, b) => a.GoodsId - b.GoodsId);
    this.showAll();
    return response;
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (this.costIds.includes(itemId) && this.node.activeInHierarchy) this.showAll();
  }

  private get costIds() {
    return this.records.map(({ GoodsId }) => ConfigLoad.ExchangeGoodsConfigData.getCostItem(GoodsId)?.itemId);
  }

  private showAll() {
    const [currencyId] = this.costIds;
    if (currencyId) {
      GF.setTexture(this.icon, GF.getLocalItemPath(currencyId));
      this.ownedLabel.text = Util.formatNumber(GameDataPlayer.getItemCount(currencyId));
    }
    const entries: ShopEntry[] = this.records.map((stock) => ({ stock, exchange: this.exchange }));
    this.list.createCellListByData(entries, true);
    this.showTime();
  }

  private showTime() {
    const secondsLeft = this.nextRefreshMs / TIME_ONE_SEC - ServerTime.getServerTime();
    this.refreshTimeLabel.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    if (this.nextRefreshMs === 0 || secondsLeft > 0) return;
    // Don't request the shop again until a response sets the next restock, or the page is opened again.
    this.nextRefreshMs = 0;
    this.loadShop();
  }
}
