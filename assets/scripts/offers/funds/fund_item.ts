import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { claim } from "#scripts/game_data/claim";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import { FundManager, type FundStep, StepState } from "./gamedata_fund";

const REWARD_SCALE = 0.76;

/** A step in a chapter of the Gloop Guide, with its reward. */
@component("fund_item")
export class FundItem extends CommonTableCell {
  @ncg("senior") seniorMark: Node;
  @ncg("current") currentMark: Node;
  @ncg("badge.step:lab") stepNumberLabel: Label;
  @ncg("level:lab") level: Label;
  @ncg("system:lab") system: Label;
  @ncg({ path: "progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("progress.step:lab") progressStepNumberLabel: Label;
  @ncg("reward:but.rewards") rewards: Node;
  @ncg("reward:but.taken") claimedMark: Node;
  @ncg("reward:but.itemLock") itemLock: Node;
  @ncg("reward:but.seniorLock") seniorLock: Node;
  @ncg("reward:but.redpoint") redpoint: Node;
  @ncg("lock") lock: Node;
  private row: FundStep | undefined = undefined;

  override updateView(index: number, row: FundStep) {
    if (row !== this.row) this.showStep(row);
    this.row = row;
    const state = FundManager.getState(row);
    const isReached = state !== StepState.locked;
    this.lock.active = !isReached;
    this.itemLock.active = !isReached;
    this.progress.progress = isReached ? 1 : 0;
    this.currentMark.active = isReached && FundManager.bNextLock(index, row);
    this.claimedMark.active = state === StepState.claimed;
    this.seniorLock.active = Boolean(row.isSenior) && state === StepState.needsPass;
    this.redpoint.active = state === StepState.canTake;
  }

  @ccg("reward:but")
  onClickReward() {
    const { row } = this;
    if (!row) return;
    const state = FundManager.getState(row);
    if (state === StepState.canTake) return void claim("TakeGuide", { Id: row.ID });
    const showsContent = !row.isSenior || state === StepState.claimed || FundManager.bChapterByPass();
    if (showsContent) GF.showItemTips(Number(parseReward(row.content).item), this.rewards);
    else openWindow("fund_pass_window");
  }

  private showStep(row: FundStep) {
    this.stepNumberLabel.text = `${row.taskId}`;
    this.progressStepNumberLabel.text = `${row.taskId}`;
    this.level.text = row.levelDesc;
    this.system.text = row.systemDesc;
    this.system.node.active = row.systemDesc !== "";
    this.seniorMark.active = row.isSenior === 1;
    // Ignore taps on the rewards, because the button around them handles taps.
    showItems(this.rewards, row.content, { scale: REWARD_SCALE, noClick: true });
  }
}
