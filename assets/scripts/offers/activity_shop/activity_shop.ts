import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { ActivityShopData } from "./activity_shop_data";

interface WindowParams {
  actId: number;
  itemId: number;
}

/** Offers ways to get an event's currency: purchases or daily quests. */
@component("activity_shop")
export class ActivityShop extends BaseWindow {
  static readonly resPath = "prefab/hall/shop/activity/activity_shop";

  override mask = 200;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("winNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "winNode.table", type: "common_table_view" }) list: CommonTableView;
  @ncg("winNode.icon:spr") icon: Sprite;
  @ncg("winNode.count:lab") count: Label;
  private itemId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.showProducts, this);
  }

  override onShow({ actId, itemId }: WindowParams) {
    this.itemId = itemId;
    ActivityShopData.setActId(actId);
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.showCount();
    this.showProducts();
  }

  @ccg("winNode.btn_close")
  onClickClose() {
    this.close();
  }

  @ccg("winNode.jump_btn")
  onClickJump() {
    openWindow("daily_handbook_window");
    this.close();
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === this.itemId) this.showCount();
  }

  private showCount() {
    const isCoin = this.itemId === COIN_ID;
    const count = isCoin ? GameDataPlayer.getCoinShowItemCount() : GameDataPlayer.getItemCount(this.itemId);
    this.count.text = `x${Util.formatNumber(count, ABBREVIATE_FROM)}`;
  }

  private showProducts() {
    const products = ActivityShopData.getCurCanBuyProductId().flatMap(
      (id) => ShopData.getProductInfo(id) ?? [],
    );
    this.list.createCellListByData(products, true);
  }
}
