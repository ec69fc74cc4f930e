import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { claimTask } from "#scripts/commons/rewards/task_claims";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { type BattlePassTask, GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardBase } from "#scripts/global/items/reward_base";
import { parseRewards } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { addRays } from "#scripts/global/widgets/rays";
import { AppConst } from "#scripts/protocol/app_const";
import { BattlePassData } from "./battlepass_data";

const FINISH_PATH = "status.finish";
const { WeekTask } = AppConst.BPTaskPoolID;

/** A task of the pass: daily, or weekly for players who have bought a pass. */
@component("battlepass_task_cell")
export class BattlepassTaskCell extends CommonTableCell {
  @ncg("title_name:lab") title: Label;
  @ncg("task_name:lab") task: Label;
  @ncg("pb_bg") barHolder: Node;
  @ncg("pb_bg.pb_bar:pro") bar: ProgressBar;
  @ncg("task_pro:lab") progress: Label;
  @ncg("time:lab") time: Label;
  @ncg("reward") rewardHolder: Node;
  @ncg(FINISH_PATH) finish: Node;
  @ncg(`${FINISH_PATH}.claim`) claim: Node;
  @ncg(`${FINISH_PATH}.claim.glow`) glowHolder: Node;
  @ncg({ path: `${FINISH_PATH}.claim.reward.item_icon`, type: "Sprite" }) claimIcon: Sprite;
  @ncg(`${FINISH_PATH}.claim.reward.count:lab`) claimCountLabel: Label;
  @ncg(`${FINISH_PATH}.claimed`) claimed: Node;
  @ncg("status.lock") lock: Node;
  private shownTask: BattlePassTask | undefined = undefined;
  private rewardCell: RewardBase | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.schedule(this.showTime, 1);
  }

  override updateView(_index: number, task: BattlePassTask) {
    this.shownTask = task;
    this.redraw();
  }

  @ccg("click:but")
  async onClick() {
    const { shownTask } = this;
    if (!shownTask || this.isLocked || !GameDataTask.isClaimable(shownTask.taskId)) return;
    const start = this.claimIcon.node.worldPosition;
    const response = await claimTask(shownTask.taskId);
    const [wonReward] = parseRewards(response?.Rewards);
    if (wonReward)
      Notifier.trigger(GameEventType.FlyItem, {
        flyType: FlyAnimType.Concrete,
        itemId: BattlePassData.getSeasonItem(Number(wonReward.item)),
        itemNum: wonReward.count ?? 1,
        startWorldPosOrNode: start,
      });
    if (this.isAlive) this.redraw();
  }

  private get isWeekly() {
    return this.shownTask?.poolId === WeekTask;
  }

  private get isLocked() {
    return this.isWeekly && !BattlePassData.isBuyBattlePass();
  }

  // Drawing

  private redraw() {
    const { shownTask } = this;
    const row = shownTask && GameDataTask.getTaskConfigData().getOne(shownTask.taskId);
    if (!row) return;
    this.title.text = this.isWeekly ? "i18n_762" : "i18n_189";
    this.task.text = GameDataTask.getTaskDesc(row.ID);
    this.showProgress(row.ID, row.count);
    const [itemId, count] = row.rewards;
    this.showReward(BattlePassData.getSeasonItem(itemId), count);
    this.showStatus(row.ID);
    this.showTime();
  }

  private showProgress(id: number, requiredCount: number) {
    const count = GameDataTask.getTaskCnt(id);
    this.barHolder.active = this.progress.node.active = requiredCount > 0;
    this.bar.progress = Math.min(1, count / requiredCount);
    this.progress.text = `${count}/${requiredCount}`;
  }

  private showReward(item: number, count: number) {
    GF.setTexture(this.claimIcon, GF.getLocalItemPath(item));
    this.claimCountLabel.text = `x${count}`;
    if (this.rewardCell) return this.rewardCell.init({ data: { item, count } });
    RewardItemFactory.putFromParent(this.rewardHolder);
    RewardItemFactory.createItem({
      parent: this.rewardHolder,
      data: { item, count },
      isPool: false,
      callback: (reward) => {
        this.rewardCell = reward;
      },
    });
  }

  private showStatus(id: number) {
    const isReceived = GameDataTask.isTaskReceived(id);
    this.finish.active = isReceived || GameDataTask.isTaskCompleted(id);
    this.claim.active = !isReceived;
    this.claimed.active = isReceived;
    this.lock.active = this.isLocked;
    if (this.finish.active) addRays(this.glowHolder);
  }

  /** Shows the time until the tasks reset. */
  private showTime() {
    const { battlePassWeekTaskTime, battlePassDayTaskTime } = GameDataPlayer.getGamePlayer().timeManger;
    const end = this.isWeekly ? battlePassWeekTaskTime : battlePassDayTaskTime;
    const secondsLeft = Math.floor(end - ServerTime.getServerTime());
    this.time.text = secondsLeft > 0 ? TimeUtils.getFormatTime4(secondsLeft) : "";
  }
}

export { BattlepassTaskCell as default };
