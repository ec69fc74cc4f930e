import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type Tween, tween } from "#engine/tween";
import { type Label, textStyle } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TaskFlyAnim } from "#scripts/commons/rewards/task_fly_anim";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { requestRewards } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { showRewards } from "#scripts/game_data/show_rewards";
import { TaskConst } from "#scripts/game_data/task_const";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump } from "#scripts/global/definitions/jump";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";

const { TaskState } = TaskConst;

/** Row of `GlobalConfigData` with the number in the title above the quest. 0 hides the title. */
const TITLE_ROW_ID = 90001;
const CLAIM_TEXT = "i18n_267";
/** Width of the description. Longer texts are scaled down to fit. */
const DESCRIPTION_WIDTH = 210;
/** Seconds for the glow to fade out, and to fade in again. */
const FADE_SECONDS = 0.5;

const taskColors = {
  open: { name: "#e2e2e2", text: "#ffffff", outline: "#000000" },
  done: { name: "#ffea7e", text: "#ffea7e", outline: "#473323" },
};

/**
 * The player's next main quest, shown in the main line. A tap leads to its destination, or claims its reward.
 */
@component("main_task")
export class MainTask extends BaseComponent {
  @ncg({ path: "inner:but", type: "Node" }) innerBtn: Node;
  @ncg("task_title") taskTitle: Node;
  @ncg("task_title.layout.lbl2:lab") titleNum: Label;
  @ncg("inner:but.task_light") light: Node;
  @ncg("inner:but.name:lab") nameLbl: Label;
  @ncg("inner:but.content:lab") contentLbl: Label;
  @ncg("inner:but.reward") rewardNode: Node;
  @ncg("inner:but.reward.item:spr") itemSpr: Sprite;
  @ncg("inner:but.reward.num:lab") itemNum: Label;
  @ncg({ path: "inner:but.redpoint", comp: BreatheAnim, type: BreatheAnim }) redpoint: BreatheAnim;
  @ncg({ path: "inner:but.fly_anim", comp: TaskFlyAnim, type: TaskFlyAnim }) flyAnim: TaskFlyAnim;
  private flyAnimParent: Node | undefined = undefined;
  private diamondIcon: Node | undefined = undefined;
  private taskNodeActive = true;
  /** Whether a change still has to be drawn, because the quest was hidden. */
  private updateTaskOnActive = false;
  private glow: Tween | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.contentLbl.overflow = "shrink";
    this.contentLbl.node.width = DESCRIPTION_WIDTH;
    Notifier.listen(GameEventType.TASK_MAIN_ACTIVE, this.onActive, this);
  }

  override onDestroy() {
    super.onDestroy();
    this.stopGlow();
  }

  init() {
    if (!SystemInfo.mainTaskOptimize) GameDataTask.updateTaskData();
    GameDataTask.checkInitSubTasks();
    Notifier.listen(GameEventType.TASK_MAIN_UPDATE, this.updateTask, this);
    this.updateTask();
  }

  /** Sets the parent node for flying rewards. */
  setFlyAnimParent(node: Node) {
    this.flyAnimParent = node;
  }

  /** Sets the node where flying diamonds land. */
  setDiamondIconNode(node: Node | undefined) {
    this.diamondIcon = node;
  }

  getGuideTarget() {
    return this.innerBtn;
  }

  @ccg("inner:but")
  onClick() {
    getFeature("GuideManager").sendFinishEvent("click_main_task");
    const task = GameDataTask.mainTask;
    if (!task) return;
    if (getState(task) === TaskState.Completed) return void this.claim(task.ID);
    const target = ConfigLoad.TaskConfigData.getField(task.ID, "todo");
    if (target) Jump.to(target);
  }

  private async claim(TaskId: number) {
    const response = await requestRewards("TaskGetReward", { TaskId });
    if (!response || !this.isAlive) return;
    if (this.diamondIcon) {
      FlyAnimCtr.targetPosMap[GEM_ID] = this.diamondIcon.worldPosition;
    }
    this.flyAnim.onResTaskGetReward(response, this.flyAnimParent, this.itemSpr.node.worldPosition);
    if (isChoiceBox(TaskId)) showRewards(response.Rewards);
    Notifier.trigger(GameEventType.TASK_MAIN_FINISH);
  }

  private onActive(isShown: boolean) {
    if (!SystemInfo.ignoreTaskUpdateOnHide) return;
    this.taskNodeActive = isShown;
    if (isShown && this.updateTaskOnActive) this.updateTask();
  }

  // Drawing

  private updateTask() {
    this.updateTaskOnActive = Boolean(SystemInfo.ignoreTaskUpdateOnHide) && !this.taskNodeActive;
    if (this.updateTaskOnActive) return;
    const task = GameDataTask.mainTask;
    this.innerBtn.active = Boolean(task);
    this.updateTitle(Boolean(task));
    const isDone = task !== undefined && getState(task) === TaskState.Completed;
    this.showDone(isDone);
    if (!task) return;
    this.nameLbl.text = isDone ? CLAIM_TEXT : (ConfigLoad.TaskConfigData.getTaskName(task.ID) ?? "");
    this.contentLbl.text = GameDataTask.getTaskDesc(task.ID);
    this.updateReward(task.ID);
    const { name, text, outline } = isDone ? taskColors.done : taskColors.open;
    setColors(this.nameLbl, name, outline);
    setColors(this.contentLbl, text, outline);
    setColors(this.itemNum, text, outline);
  }

  private updateTitle(hasTask: boolean) {
    const number = ConfigLoad.GlobalConfigData.getInt(TITLE_ROW_ID) || 0;
    this.taskTitle.active = hasTask && number > 0;
    this.titleNum.text = String(number);
  }

  private updateReward(taskId: number) {
    const [itemId, count] = (ConfigLoad.TaskConfigData.getField(taskId, "rewards") ?? []).map(Number);
    this.itemSpr.node.active = Boolean(itemId);
    this.itemNum.text = count || "";
    if (itemId) GF.setTexture(this.itemSpr, GF.getLocalItemPath(itemId));
  }

  private showDone(isDone: boolean) {
    this.stopGlow();
    this.redpoint.stop();
    this.redpoint.node.active = isDone;
    this.light.active = isDone;
    if (!isDone) return;
    this.redpoint.play();
    const fade = tween(this.light).to(FADE_SECONDS, { opacity: 0 }).to(FADE_SECONDS, { opacity: 255 });
    this.glow = tween(this.light).forever(fade).start() as Tween;
  }

  private stopGlow() {
    this.glow?.stop();
    this.glow = undefined;
    this.light.opacity = 255;
  }
}

/** Whether the reward is a box with items to choose from. Its reward window leads to the choice. */
function isChoiceBox(taskId: number) {
  const [itemId] = ConfigLoad.TaskConfigData.getField(taskId, "rewards") ?? [];
  return GameDataGoods.getItemOptionalBox(Number(itemId)) !== undefined;
}

function getState({ ID }: GameSimpleTask) {
  return GameDataTask.getDailyTaskState(ID);
}

function setColors(label: Label, color: string, outline: string) {
  label.style = textStyle({ color, outline }, label.style);
}
