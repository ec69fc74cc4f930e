import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type ClaimResponse, TaskFlyAnim } from "#scripts/commons/rewards/task_fly_anim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { DayCountdown } from "./day_countdown";

/** The tasks for inviting friends. */
@component("task_share_window")
export class TaskShareWindow extends PopUp {
  static readonly resPath = "prefab/hall/task/task_share_window";

  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "window.refresh", comp: DayCountdown, type: DayCountdown }) refresh: DayCountdown;
  @ncg("window.refresh.time:lab") time: Label;
  @ncg({ path: "fly_anim", comp: TaskFlyAnim, type: TaskFlyAnim }) flyAnim: TaskFlyAnim;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_DAILY_REWARD, this.onReward, this);
  }

  override onShow() {
    const rows = Object.keys(GameDataTask.shareTasks).map((id) => ConfigLoad.TaskConfigData.getOne(id));
    this.list.createCellListByData(rows);
    this.refresh.follow(this.time);
  }

  private onReward(response: ClaimResponse, worldPos: Point) {
    this.flyAnim.onResTaskGetReward(response, this.flyAnim.node, worldPos);
  }
}
