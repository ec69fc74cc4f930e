import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { CrossoverPart } from "#scripts/game_data/rules/crossover_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import "./crossover_settings";
import { Linkage86Manager, VISITOR_VIEW } from "./gamedata_linkage86";

/** The button in the hall that opens the crossover event. */
@component("linkage86_entrance")
export class Linkage86Entrance extends BaseComponent {
  readonly opens = "linkage86_window";
  @ncg("inner:but.redpoint") redpoint: Node;

  init() {
    this.initParse();
    showBadge(this.redpoint, RedDotKey.Linkage86);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    this.refresh();
  }

  @ccg("inner:but")
  onClickBtn() {
    openWindow(this.opens);
  }

  private refresh() {
    this.node.active = Boolean(SystemInfo.linkage86) && SystemLock.isUnlock(SystemTargetType.Cooperate);
    // Load the visitor early, because it hides on the first screen that the player may open.
    if (this.node.active && Linkage86Manager.bActivityOpen(CrossoverPart.Hunt)) preloadScreen(VISITOR_VIEW);
  }
}
