import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { HubGift, Linkage86Manager } from "./gamedata_linkage86";
import { shareForGift } from "./hub_offers";

/** Introduces the visitors. Sharing the event earns a gift. */
@component("linkage86_tab1_window")
export class Linkage86Tab1Window extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab1_window";

  /** Text about the platform's club. Only shown if `bWxPlatform()` returns true. */
  @ncg("share.gift.club") club: Node;
  @ncg("share.gift.box.done") done: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onGiftTaken, this);
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  @ccg("share.gift.box")
  onClickShare() {
    if (!Linkage86Manager.isGiftTaken(HubGift.GroupShare)) shareForGift(HubGift.GroupShare);
  }

  private onGiftTaken(id: number) {
    if (id !== HubGift.GroupShare) return;
    this.refresh();
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  private refresh() {
    this.club.active = Linkage86Manager.bWxPlatform();
    this.done.active = Linkage86Manager.isGiftTaken(HubGift.GroupShare);
  }
}
