import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ShopData } from "./shop_data";

interface EventShop {
  /** ID of the event's store in the catalog. */
  storeId: number | string;
  /** The event's currency, which the store's packs contain. */
  itemId: number;
  taskTitle: string;
  taskDes: string;
  /** Opens the page where the currency is earned. */
  jumpCallback?(): void;
}

/** Sells the currency of an event, and says how else to get it. */
@component("common_shop_window")
export class CommonShopWindow extends PopUp {
  static readonly resPath = "prefab/common/common_shop_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg({ path: "window.held", type: "common_item_view" }) ownedItemView: CommonItemView;
  @ncg("window.task.title:lab") taskTitle: Label;
  @ncg("window.task.desc:lab") taskText: Label;
  @ncg({ path: "window.board.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.onShopChanged, this);
  }

  override onShow({ storeId, itemId, taskTitle, taskDes }: EventShop) {
    this.ownedItemView.initParams({ itemId });
    this.taskTitle.text = taskTitle;
    this.taskText.text = taskDes;
    this.list.createCellListByData(ShopData.getCanBuyShopsByStoreId(storeId));
  }

  @ccg("window.task.go:but")
  onClickGo() {
    const { jumpCallback } = this.showParam as EventShop;
    this.close();
    jumpCallback?.();
  }

  private onShopChanged() {
    if (this.list.isItemInitCompleted()) this.list.refreshCells();
  }
}
