import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { sortClaimableTasksFirst, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { type ActivityRow, GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { SevenWelfarePro } from "./seven_welfare_pro";
import SevenWelfareData from "./sevenWelfare_data";
import { WelfareDays } from "./welfare_days";

/** Points needed for the first box. */
const FIRST_BOX_POINTS = 10;
/** Points between the first box and the last one. */
const REMAINING_POINTS = 60;

/** The seven-day event: quests for each day, and boxes for completing them. */
@component("seven_welfare_window")
export class SevenWelfareWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/seven_welfare/seven_welfare_window";
  static override readonly values = ["proItem", "welfareItem1", "welfareItem2"];

  override displayType = DisplayType.FullCover;

  @ncg("top.title_bg.title:lab") title: Label;
  @ncg("top.layout.cur_num:lab") points: Label;
  @ncg("top.layout.max_num:lab") goalLabel: Label;
  @ncg("top.left_time:lab") leftTime: Label;
  @ncg("top.pro_view") boxes: Node;
  @ncg("top.all_task:pro") bar: ProgressBar;
  @ncg({ path: "middle.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "bottom.btn_receive", type: Button }) claimButton: Button;
  @ncg({ path: "middle.toggleGroup", type: WelfareDays, comp: WelfareDays }) days: WelfareDays;
  declare proItem: Prefab;
  declare welfareItem1: Prefab;
  declare welfareItem2: Prefab;
  private edition = 0;
  private quests: TaskRow[] = [];

  override onLoad() {
    super.onLoad();
    const { TASK_COUNT_UPDATE, TASK_FINISH_UPDATE, TASK_GETREWARD_UPDATE } = GameEventType;
    for (const event of [TASK_COUNT_UPDATE, TASK_FINISH_UPDATE, TASK_GETREWARD_UPDATE])
      Notifier.listen(event, this.onQuestChange, this);
    Notifier.listen(GameEventType.SEVEN_TASK_COUNT_UPDATE, this.showPoints, this);
    this.schedule(this.checkTime, 1);
  }

  override onShow({ ID, Name }: ActivityRow) {
    this.title.text = Name;
    this.edition = ID;
    this.list.setCellItemPrefab(SystemInfo.sevenWelfareType2 ? this.welfareItem2 : this.welfareItem1);
    this.showBoxes();
    this.showPoints();
    this.days.init(ID);
    this.showQuests();
    this.checkTime();
  }

  @ccg(WelfareDays.allDays.map((day) => ({ node: `middle.toggleGroup.toggle${day}`, customEventData: day })))
  onToggleClick(_event: unknown, day: number) {
    this.days.select(day);
    this.showQuests();
  }

  @ccg("bottom.btn_receive")
  onClickReceive() {
    const ids = this.claimableIds;
    if (ids.length > 0) void claim("TasksGetReward", { TaskIds: ids.join(",") });
  }

  @ccg("bottom.btn_close")
  onClickClose() {
    this.close();
  }

  private get claimableIds() {
    return this.quests.map(({ ID }) => ID).filter((id) => GameDataTask.isClaimable(id));
  }

  private showBoxes() {
    for (let index = 0; index < WELCOME_DAYS; index++) {
      const node = this.boxes.children[index] ?? this.boxes.addChild(GF.instantiate(this.proItem));
      GF.addScriptComponent(node, SevenWelfarePro).init(this.edition, index);
    }
    this.boxes.getComponent(Layout)?.updateLayout();
  }

  private showPoints() {
    const points = SevenWelfareData.getMgrById(this.edition)?.Count ?? 0;
    this.goalLabel.text = `/${ConfigLoad.SevenTaskConfigData.getField(WELCOME_DAYS, "taskCount") ?? 0}`;
    this.points.text = `${points}`;
    this.bar.progress = this.getBarProgress(points);
  }

  /** Filled share of the bar. The first box is near its start, the others divide the rest evenly. */
  private getBarProgress(points: number) {
    const { totalLength } = this.bar;
    const firstLength = totalLength - this.boxes.width + (this.boxes.children[0]?.width ?? 0);
    const length =
      points <= FIRST_BOX_POINTS
        ? (firstLength * points) / FIRST_BOX_POINTS
        : firstLength + ((totalLength - firstLength) * (points - FIRST_BOX_POINTS)) / REMAINING_POINTS;
    return Math.min(1, length / totalLength);
  }

  /** Shows the selected day's quests. A day without quests leaves the list as it is. */
  private showQuests() {
    const quests = SevenWelfareData.getTaskCfgsByIdx(this.edition, this.days.selectedDay);
    if (quests.length === 0) return;
    this.quests = sortClaimableTasksFirst(quests);
    this.list.createCellListByData(this.quests);
    this.claimButton.interactable = this.claimableIds.length > 0;
  }

  private onQuestChange({ ID }: GameSimpleTask) {
    const isDone = GameDataTask.isTaskReceived(ID) || GameDataTask.isTaskCompleted(ID);
    if (!isDone || !ConfigLoad.TaskConfigData.isSevenWelfareTask(ID)) return;
    this.scheduleOnce(this.refresh);
    const index = this.quests.findIndex((quest) => quest.ID === ID);
    if (index < 0) return;
    const [quest] = this.quests.splice(index, 1);
    if (GameDataTask.isTaskReceived(ID)) this.quests.push(quest);
    else this.quests.unshift(quest);
  }

  /** Called once for all quests that change at the same time. */
  private refresh() {
    this.days.showBadges();
    this.list.refreshCells();
    this.claimButton.interactable = this.claimableIds.length > 0;
  }

  private checkTime() {
    const { startTs, endTs = 0 } = SevenWelfareData.getActTimeData(this.edition) ?? {};
    if (endTs <= ServerTime.getServerTime()) {
      this.leftTime.text = "";
      closeEventWindows("seven_welfare_window");
      return;
    }
    const time = { timeType: ActTimeType.SEVEN_DAY, startTs, endTs };
    this.leftTime.text = GetTimeCmpInfoWithActTime(time).leftTimeStr;
    this.days.updateToday();
  }
}
