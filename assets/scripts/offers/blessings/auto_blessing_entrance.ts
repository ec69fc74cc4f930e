import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { hasPermanentBlessings } from "./blessing_data";

/** Hall icon of the permanent blessings, for players who no longer watch ads. */
@component("auto_blessing_entrance")
export class AutoBlessingEntrance extends BaseComponent {
  readonly opens = "auto_blessing_window";
  @ncg({ path: "inner:but", type: "Node" }) icon: Node;

  init() {
    if (!SystemInfo.showShop || SystemInfo.iosCloseGift || hasPermanentBlessings()) return this.hide();
    Notifier.listen(GameEventType.BUY_AUTO_BLESSING, this.hide, this);
    // Also check the record: the window that reports the purchase may be closed before the purchase arrives.
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.showIcon, this);
    Notifier.listen(GameEventType.BUY_FREE_AD, this.showIcon, this);
    // The icon is always gray, although it can be tapped.
    GF.setNodeGray(this.icon, true);
    this.showIcon();
  }

  showIcon() {
    this.node.active = !hasPermanentBlessings() && ButtonEventInterface.bActivitedFreeAD();
  }

  @ccg("inner:but")
  onClickBtn() {
    openWindow(this.opens);
  }

  private hide() {
    this.node.active = false;
  }
}
