import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Timer } from "#scripts/client_core/time/timer";
import { PopUp } from "#scripts/global/windows/pop_up";
import { clearNativeHotUpdate } from "./update_folder";

/** Seconds before the restart, while files are still being deleted. */
const RESTART_DELAY_SECONDS = 2;
/** Maximum number of seconds for which the loading window is shown, even if the restart fails. */
const LOADING_SECONDS = 7;

const restart = () => core.Device.restartMiniProgram();

/** Offers to restart with the files that came with the app. */
@component("native_repair_window")
export class NativeRepairWindow extends PopUp {
  static readonly resPath = "prefab/hall/native/native_repair_window";

  override mask = 150;

  @ccg("window.left:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.right:but")
  onClickRepair() {
    Notifier.trigger(FrameEvent.VIEW_EVENT, {
      action: "show",
      name: "loading_window",
      param: { text: "i18n_375", delay: 0.1, showWifi: true },
      uiProps: { hideTime: LOADING_SECONDS, touchEnabled: true },
    });
    void clearNativeHotUpdate();
    Timer.setTimer(NativeRepairWindow, restart, RESTART_DELAY_SECONDS, 0);
  }
}
