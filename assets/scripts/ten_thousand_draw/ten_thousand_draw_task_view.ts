import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { isOffered, SHARE_TASK, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { AppConst } from "#scripts/protocol/app_const";
import { TenThousandDraw } from "./ten_thousand_draw_manager";

const { Completed, Activated, Received } = TaskConst.TaskState;
const stateOrder: number[] = [Completed, Activated, Received];

const toShareFlag = ({ typeId }: TaskRow) => Number(typeId === SHARE_TASK);

/** The tasks: those to claim first, then the open ones, then those that were claimed. */
@component("ten_thousand_draw_task_view")
export class TenThousandDrawTaskView extends BaseView {
  static readonly resPath = "prefab/ten_thousand_draw/ten_thousand_draw_task_view";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "time", type: "common_countdown" }) countdown: CommonCountdown;
  @ncg("time.time:lab") time: Label;
  @ncg("time.tip:lab") tip: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.onClaimed, this);
  }

  override onEnable() {
    super.onEnable();
    this.list.createCellListByData(this.getTasks());
    const end = TenThousandDraw.activityEndTime;
    if (end <= 0) return;
    this.tip.text = "i18n_8000410";
    this.countdown.init(end, (secondsLeft) => {
      this.time.text = TimeUtils.getFormatTime5(Math.max(0, secondsLeft));
      if (secondsLeft <= 0) closeEventWindows("ten_thousand_draw_window");
    });
  }

  override onDisable() {
    super.onDisable();
    this.countdown.stop();
  }

  private getTasks(): TaskRow[] {
    const isOpen = TenThousandDraw.isOpen();
    const getStateIndex = ({ ID }: TaskRow) => stateOrder.indexOf(TenThousandDraw.getTaskState(ID));
    return TenThousandDraw.getTaskList()
      .filter((task) => isOffered(task) && getStateIndex(task) >= 0 && (isOpen || !task.actId))
      .sort((a, b) => {
        const stateIndex = getStateIndex(a);
        // Sharing takes only a moment, so it comes first among the open tasks.
        const shareOrder = stateOrder[stateIndex] === Activated ? toShareFlag(b) - toShareFlag(a) : 0;
        return stateIndex - getStateIndex(b) || shareOrder || a.ID - b.ID;
      });
  }

  private onClaimed({ ID }: GameSimpleTask) {
    const isOwn = TenThousandDraw.getTaskType(ID) === AppConst.TaskType.TenThousandDraw;
    if (isOwn && this.node.activeInHierarchy) this.list.createCellListByData(this.getTasks(), true);
  }
}
