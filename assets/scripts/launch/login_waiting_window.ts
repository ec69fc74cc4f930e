import { clock } from "#engine/clock";
import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Shows a player in the login queue the time until the next attempt. */
@component("login_waiting_window")
export class LoginWaitingWindow extends PopUp {
  static readonly resPath = "prefab/launch/login_waiting_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.wait.time:lab") time: Label;
  private endTime = 0;

  override onShow(seconds: number) {
    this.endTime = clock.steady() + seconds * 1000;
    this.setTimer(1, this.tick);
  }

  @ccg("window.leave:but")
  onClickLeave() {
    core.Device.exitGameProgram();
  }

  private tick() {
    const secondsLeft = Math.max(0, Math.ceil((this.endTime - clock.steady()) / 1000));
    this.time.text =
      secondsLeft < TIME_ONE_HOUR_SEC
        ? TimeUtils.getFormatTime2(secondsLeft)
        : TimeUtils.getFormatTime(secondsLeft);
    // Close the window by the clock, because the queue's own timer doesn't run while the phone is locked.
    if (secondsLeft === 0) this.close();
  }
}
