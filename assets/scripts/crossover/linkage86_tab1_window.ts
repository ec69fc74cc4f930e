import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/facts/game_event";
import { HubGift, Linkage86Manager } from "./gamedata_linkage86";
import { shareForGift } from "./hub_offers";

/** The visitors introduce themselves. On the platform that it is meant for, telling friends of them brings a gift. */
@component("linkage86_tab1_window")
export class Linkage86Tab1Window extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab1_window";

  @ncg("tour") tour: Node;
  @ncg("share") share: Node;
  @ncg("share.box.done") done: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onGiftTaken, this);
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  @ccg("share.box")
  onClickShare() {
    if (!Linkage86Manager.isGiftTaken(HubGift.GroupShare)) shareForGift(HubGift.GroupShare);
  }

  private onGiftTaken(id: number) {
    if (id !== HubGift.GroupShare) return;
    this.refresh();
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  private refresh() {
    const canShare = Linkage86Manager.bWxPlatform();
    this.share.active = canShare;
    this.tour.active = !canShare;
    this.done.active = Linkage86Manager.isGiftTaken(HubGift.GroupShare);
  }
}
