import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import gamedata_time_limit from "./gamedata_time_limit";

/** Hall icon of the limited offers, with the time until the first of them ends. */
@component("TimeLimitEntrance")
export class TimeLimitEntrance extends BaseComponent {
  @ncg("inner:but.name:lab") time: Label;
  private endTime = 0;

  override onLoad() {
    super.onLoad();
    this.schedule(this.updateTime, 1);
  }

  init() {
    // Hide the icon first, because nothing else does if the shop is disabled.
    this.node.active = false;
    gamedata_time_limit.init(this);
  }

  setTime(end: number) {
    this.endTime = end;
    this.time.text = TimeUtils.getFormatTime5(ServerTime.getDisSeconds(end));
  }

  @ccg("inner:but")
  onClickBtn() {
    gamedata_time_limit.popWindow();
  }

  private updateTime() {
    if (!this.endTime || !this.node.activeInHierarchy) return;
    if (ServerTime.getDisSeconds(this.endTime) > 0) {
      this.setTime(this.endTime);
      return;
    }
    this.endTime = 0;
    this.time.text = "";
    // Present the remaining offers again.
    gamedata_time_limit.clearIds();
    gamedata_time_limit.refresh();
  }
}
