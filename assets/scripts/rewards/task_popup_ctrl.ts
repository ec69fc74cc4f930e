import { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { tween, tweens } from "#engine/tween";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import type { TaskPopup, TaskPopupCellCommon } from "#scripts/commons/rewards/task_popup_cell_common";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { mustPopupWait, queuePopup } from "#scripts/global/windows/popup_queue";

const PREFAB_FOLDER = "prefab/hall/task/";
const DEFAULT_CELL = "task_popup_cell";
/** Duration of sliding a pop-up in or out, in seconds. */
const SLIDE_SECONDS = 0.3;
const VISIBLE_SECONDS = 1.8;
/** Distance from the upper edge of the screen. */
const TOP_MARGIN = 190;

/** Shows updates of tasks as pop-ups that slide in from above, one after another. */
class TaskPopupCtrl {
  private pendingPopups: TaskPopup[] = [];
  private isBusy = false;
  private shownPopup: { node: Node; popup: TaskPopup } | undefined = undefined;

  constructor() {
    Notifier.listen(GameEventType.FLY_TASK_POP, this.onPopup, this);
    Notifier.listen(GameEventType.WINDOW_OPEN, this.withdraw, this);
  }

  /** Queues an update of a task, and drops earlier ones of the same task. */
  private onPopup(popup: TaskPopup) {
    if (game.scene.name !== Const.SCENE_NAME.HALL) return;
    this.pendingPopups = [...this.pendingPopups.filter(({ task }) => task.ID !== popup.task.ID), popup];
    if (this.isBusy) return;
    this.isBusy = true;
    this.queueNextPopup();
  }

  /**
   * Waits until no window and no lesson of the tutorial is open, because the pop-up could cover the window's
   * title or the lesson's target.
   */
  private queueNextPopup() {
    queuePopup("quest", () => this.showNextPopup());
  }

  private showNextPopup() {
    // Drop tasks whose rewards the player has claimed in the meantime.
    this.pendingPopups = this.pendingPopups.filter(({ task }) => !task.getReward);
    const popup = this.pendingPopups.shift();
    this.isBusy = popup !== undefined;
    if (!popup) return;
    const { prefabName = DEFAULT_CELL } = popup;
    AssetsLoader.loadPrefab(PREFAB_FOLDER + prefabName, (error, prefab) => {
      if (prefab) this.slideIn(prefab, popup);
      else Log.w("[TaskPopup]", "no prefab", prefabName, error);
      // Use the global scheduler, because the next pop-ups must follow even if this one is destroyed with its
      // scene.
      scheduler.once(this, this.queueNextPopup, prefab ? VISIBLE_SECONDS + 2 * SLIDE_SECONDS : 0);
    });
  }

  private slideIn(prefab: Prefab, popup: TaskPopup) {
    const canvas = GF.getCanvas();
    const layer = canvas?.getChildByName("fly_anim") ?? canvas;
    if (!layer) return;
    const node: Node = GF.instantiate(prefab);
    GF.addScriptComponent<TaskPopupCellCommon>(node, popup.comName).updateTaskByData(popup);
    const shownY = game.visibleSize.height / 2 - TOP_MARGIN;
    const hiddenY = shownY + TOP_MARGIN + node.height;
    node.y = hiddenY;
    layer.addChild(node);
    this.shownPopup = { node, popup };
    tween(node)
      .to(SLIDE_SECONDS, { y: shownY }, { easing: "backOut" })
      .delay(VISIBLE_SECONDS)
      .to(SLIDE_SECONDS, { y: hiddenY }, { easing: "quadIn" })
      .call(() => {
        this.shownPopup = undefined;
        node.destroy();
      })
      .start();
    // Remove the pop-up again if a window was opened or a lesson began while the prefab was loading.
    if (mustPopupWait("quest")) this.withdraw();
  }

  /**
   * Removes the pop-up, because a newly opened window takes precedence. It is shown again later, unless there
   * is a newer update.
   */
  private withdraw() {
    if (!this.shownPopup) return;
    const { node, popup } = this.shownPopup;
    this.shownPopup = undefined;
    // Do nothing if the pop-up was already destroyed with its scene.
    if (!node.isValid) return;
    tweens.stopTarget(node);
    node.destroy();
    if (!this.pendingPopups.some(({ task }) => task.ID === popup.task.ID)) this.pendingPopups.unshift(popup);
  }
}

export const taskPopupCtrl = new TaskPopupCtrl();
