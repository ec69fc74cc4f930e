import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

/** The tasks for the current day of the season. */
@component("ultimate_adventurer_task_window")
export class UltimateAdventurerTaskWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_task_window";

  override mask = 150;
  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.time.time:lab") time: Label;

  /** Day of the season that the list belongs to. */
  private day = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.onClaimed, this);
  }

  override onShow() {
    this.showTasks(false);
    this.setTimer(1, this.showTime);
  }

  private onClaimed() {
    const isOwn = UltimateAdventurerData.onClickDailyTask;
    UltimateAdventurerData.onClickDailyTask = false;
    if (isOwn) this.showTasks(true);
  }

  private showTasks(keepsScrollPosition: boolean) {
    this.day = UltimateAdventurerData.getActDay();
    this.list.createCellListByData(UltimateAdventurerData.getDailyTasks(), keepsScrollPosition);
  }

  private showTime() {
    if (UltimateAdventurerData.getActDay() !== this.day) this.showTasks(false);
    const secondsLeft = ServerTime.getCurDayEndTime().sec - ServerTime.getServerTime();
    this.time.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
  }
}
