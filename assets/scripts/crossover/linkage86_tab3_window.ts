import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { getHubOffers } from "./hub_offers";

/** The gift page of the crossover event. */
@component("linkage86_tab3_window")
export class Linkage86Tab3Window extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab3_window";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onGiftTaken, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.refresh, this);
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  private onGiftTaken() {
    this.refresh();
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  private refresh() {
    if (this.node.activeInHierarchy) this.list.createCellListByData(getHubOffers(), true);
  }
}
