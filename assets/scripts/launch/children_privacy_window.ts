import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { openWindow } from "#scripts/global/windows/open_window";

const logStage = (stage: string) => GALog.ga(GAEvent.c_privacy, { stage });

/** Asks a new player to accept the terms, which is the only way to close the window. */
@component("children_privacy_window")
export class ChildrenPrivacyWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/set_up/children_privacy_window";

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;

  override onLoad() {
    super.onLoad();
    logStage("show_window");
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => logStage("stat_show"), this, true);
    Notifier.listen(FrameEvent.FRAME_ON_HIDE, () => logStage("stat_hide"), this, true);
  }

  @ccg("window.agree:but")
  onClickAgree() {
    logStage("click_confirm");
    core.Storage.setItem("local_privacy", 1);
    // All callers set `ignoreProtocol`. Without it, the window would stay open.
    const { ignoreProtocol, callback } = this.showParam ?? {};
    if (!ignoreProtocol) return;
    callback?.();
    this.close();
  }

  @ccg("window.refuse:but")
  onClickRefuse() {
    logStage("click_cancel");
    openWindow("children_privacy_second");
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    children_privacy_window: { ignoreProtocol?: boolean; callback?(): void } | undefined;
  }
}
