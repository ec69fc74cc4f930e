import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/**
 * Tells a player who refused the terms that the game requires them. The window that asks for consent stays
 * open below.
 */
@component("children_privacy_second")
export class ChildrenPrivacySecond extends BaseWindow {
  static readonly resPath = "prefab/hall/set_up/children_privacy_second";

  override displayType = DisplayType.FullCover;

  @ncg({ path: "window.agree:but", type: "Node" }) agree: Node;
  @ncg({ path: "window.exit:but", type: "Node" }) exit: Node;

  override onShow() {
    this.exit.active = Boolean(SystemInfo.callExitGame);
    if (!this.exit.active) this.agree.x = 0;
  }

  @ccg("window.agree:but")
  onClickAgree() {
    this.close();
  }

  @ccg("window.exit:but")
  onClickExit() {
    GALog.ga(GAEvent.c_privacy, { stage: "exit_game" });
    this.scheduleOnce(() => core.Device.exitGameProgram(), 0.1);
  }
}
