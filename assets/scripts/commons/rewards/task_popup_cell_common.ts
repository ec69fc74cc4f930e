import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GF } from "#scripts/global/definitions/global_functions";
import { getRewards, type TaskRow } from "./offered_tasks";

/** A task with new progress, and how to show it. */
export interface TaskPopup {
  task: GameSimpleTask;
  /** Path of the task's image, for popups that have one. */
  taskIcon?: string;
  /** Name of the component that draws the popup. */
  comName: ComponentName;
  prefabName?: string;
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    TaskPopup: TaskPopup;
  }
}

/** Briefly shows the progress of a task. Subclasses add what only their prefab has. */
export class TaskPopupCellCommon extends BaseComponent {
  @ncg("title0:lab") taskNameLab: Label;
  @ncg("title1:lab") taskProLab: Label;
  @ncg("bg") bg: Node;
  @ncg("bg.bg2") completedbg: Node;
  @ncg("pb_bg.pb_bar:pro") completeProgressBar: ProgressBar;
  @ncg("reward") rewardContent: Node;
  taskIcon: Sprite | undefined = undefined;
  /** Label that explains the number of the round. */
  cntDesLab: Label | undefined = undefined;
  data: TaskPopup | undefined = undefined;
  task: GameSimpleTask | undefined = undefined;
  taskcfg: TaskRow | undefined = undefined;

  updateTaskByData(data: TaskPopup) {
    this.data = data;
    this.task = data.task;
    this.taskcfg = ConfigLoad.TaskConfigData.getOne(data.task.ID);
    if (this.taskcfg) this.initView();
  }

  initView() {
    const { taskcfg, task, data } = this;
    if (!taskcfg) return;
    const done = task?.count ?? 0;
    const target = taskcfg.count;
    this.taskNameLab.text = taskcfg.desc;
    this.taskProLab.text = `(${done}/${target})`;
    this.completeProgressBar.progress = target > 0 ? Math.min(done / target, 1) : 1;
    const isComplete = GameDataTask.isTaskCompleted(taskcfg.ID);
    this.completedbg.active = isComplete;
    if (this.taskIcon && data?.taskIcon) GF.setTexture(this.taskIcon, data.taskIcon);
    if (isComplete) showItems(this.rewardContent, getRewards(taskcfg), { noClick: true, scale: 0.75 });
  }
}
