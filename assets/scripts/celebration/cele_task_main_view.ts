import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { fitBoard } from "./board_height";
import { CeleTaskData } from "./cele_task_data";
import { CelebrationViewBase } from "./celebration_view_base";

/** Part of the panel's height that the list doesn't use. */
const LIST_MARGINS = 100;
/**
 * Minimum number of seconds between two rebuilds of the list, so that several quick claims cause only one.
 */
const REDRAW_DELAY_SECONDS = 0.5;

/** The tasks of the celebration. */
@component("cele_task_main_view")
export class CeleTaskMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/cele_task/cele_task_main_view";

  @ncg("bg") board: Node;
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "refresh_time", type: CommonCountdown }) countdown: CommonCountdown;
  @ncg("refresh_time.time:lab") time: Label;
  @ncg({ path: "testBtn", type: "Node" }) testButton: Node;
  private isRebuildPending = false;

  override onLoad() {
    super.onLoad();
    fitBoard(this.node, this.board, this.list, LIST_MARGINS);
    this.testButton.active = DEBUG_MODEL;
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.onClaim, this);
  }

  override initComplete() {
    this.createTableView();
  }

  override onShow() {
    this.createTableView();
  }

  createTableView() {
    this.isRebuildPending = false;
    this.list.createCellListByData(CeleTaskData.getTaskList());
    this.showRefresh();
  }

  showRefresh() {
    this.countdown.init(CeleTaskData.getTaskRefreshTime(this.data.BeginTime), (secondsLeft) => {
      const time = TimeUtils.getTimeHMS(Math.max(0, secondsLeft));
      this.time.text = core.I18N.getCfgString(`i18n_840(${time})`);
      // Wait a second, because the next tasks aren't available yet when the countdown ends.
      if (secondsLeft <= 0) this.scheduleOnce(this.onShow, 1);
    });
  }

  /** Lets testers refresh the list. */
  @ccg("testBtn")
  onClickTest() {
    this.scheduleOnce(this.onShow, 1);
  }

  private onClaim({ ID }: GameSimpleTask) {
    const isOwn = ConfigLoad.TaskConfigData.isCelebrationTaskItem(ID);
    if (!isOwn || this.isRebuildPending || !this.node.activeInHierarchy) return;
    this.createTableView();
    this.isRebuildPending = true;
    this.scheduleOnce(this.allowRebuild, REDRAW_DELAY_SECONDS);
  }

  private allowRebuild() {
    this.isRebuildPending = false;
  }
}
