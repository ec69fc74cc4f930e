import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BaseComponent } from "#scripts/client_core/base_component";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { Notifier } from "#scripts/client_core/notifier";
import { SystemInfo } from "#scripts/client_core/system_info";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameEventType } from "#scripts/global/game_event";
import { GF } from "#scripts/global/global_functions";
import { openWindow } from "#scripts/global/open_window";
import { isAlwaysBlessed } from "./blessing_data";

/** The hall's way to blessings that never end, for those whom no ad can win any more. */
@component("auto_blessing_entrance")
export class AutoBlessingEntrance extends BaseComponent {
  @ncg("inner:but") icon: Node;

  init() {
    if (!SystemInfo.showShop || SystemInfo.iosCloseGift || isAlwaysBlessed()) return this.hide();
    Notifier.listen(GameEventType.BUY_AUTO_BLESSING, this.hide, this);
    GF.setNodeGray(this.icon, true);
    this.node.active = ButtonEventInterface.bActivitedFreeAD();
    if (!this.node.active) Notifier.listen(GameEventType.BUY_FREE_AD, this.showIcon, this);
  }

  showIcon() {
    Notifier.ignore(GameEventType.BUY_FREE_AD, this.showIcon, this);
    GF.setNodeGray(this.icon, true);
    this.node.active = true;
  }

  @ccg("inner:but")
  onClickBtn() {
    openWindow("auto_blessing_window");
  }

  private hide() {
    this.node.active = false;
  }
}
