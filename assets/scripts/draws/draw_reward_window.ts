import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ShakeAnim } from "#scripts/global/widgets/shake_anim";
import type { MessageName } from "#scripts/protocol/client_protocols";
import "#scripts/protocol/message_events";
import type { DrawButton } from "./draw_button";
import { getDrawButton, initDrawButton } from "./draw_item";
import { DrawMessage } from "./draw_message";
import { DrawRewardItem } from "./draw_reward_item";
import type { DrawReward } from "./draw_rewards";
import { GameDataDraw, getPoolRecord } from "./gamedata_draw";

/** Seconds between two items. */
const ITEM_INTERVAL_SECONDS = 0.01;
/** Additional seconds after a rare item. */
const RARE_ITEM_PAUSE_SECONDS = 0.5;
/** Seconds until disabled buttons are dimmed. Most reveals are over by then, which avoids flicker. */
const DIM_DELAY_SECONDS = 0.6;
/** Items in a row of the list. Each row plays one sound. */
const ITEMS_PER_ROW = 5;
/** Number of items that fit into the list. It scrolls if there are more. */
const MAX_VISIBLE_ITEMS = 35;

/** Shows the drawn items one by one, and offers the next draw. */
@component("draw_reward_window")
export class DrawRewardWindow extends BaseWindow {
  static readonly resPath: string = "prefab/hall/draw/draw_reward_window";
  static override readonly values = ["rewardPrefab"];

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "ScrollView" }) list: ScrollView;
  @ncg("window.list.view.content") content: Node;
  @ncg("window.block") blocker: Node;
  @ncg("window.buttons") buttonRow: Node;
  @ncg("window.buttons.min") minNode: Node;
  @ncg("window.buttons.max") maxNode: Node;
  @ncg("window.buttons.pro") proNode: Node;
  declare rewardPrefab: Prefab;
  protected rewards: readonly DrawReward[] = [];
  private bestReward: DrawReward | undefined = undefined;
  private startIdx = 0;
  private readonly spareCells: Node[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.ANSWER_LOST, this.onResponseLost, this);
  }

  override onShow({ rewards }: { rewards: readonly DrawReward[] }) {
    this.rewards = rewards;
    this.bestReward = GameDataDraw.getBestReward(rewards);
    this.beginReveal();
    const { reqDrawType } = DrawMessage;
    initDrawButton(getDrawButton(this.minNode), reqDrawType, "min");
    initDrawButton(getDrawButton(this.maxNode), reqDrawType, "max");
    initDrawButton(getDrawButton(this.proNode), reqDrawType, "pro");
    const level = getPoolRecord(reqDrawType)?.level ?? 0;
    this.proNode.active = level >= (ConfigLoad.DrawCardConstData.getConst("proUnlockLevel") ?? 0);
  }

  override onClose() {
    this.unscheduleAll();
    this.recycleCells();
  }

  @ccg("window.close")
  onClickClose() {
    this.close();
    Notifier.trigger(GameEventType.GUIDE_CLOSE_DRAWREWARD);
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  /**
   * Closes the window if the response to the next draw is lost. The window shows the previous results, and
   * its buttons would let the player pay again before seeing that the draw counted.
   */
  private onResponseLost(name: MessageName) {
    if (name === "Draw_Card" && this.isShow) this.onClickClose();
  }

  protected onRevealed(_reward: DrawReward) {}

  protected onRevealEnd() {}

  protected beginReveal() {
    this.unschedule(this.revealNextReward);
    this.recycleCells();
    this.lockButtons(true);
    this.startIdx = 0;
    this.revealNextReward();
  }

  private get buttons(): DrawButton[] {
    return [this.minNode, this.maxNode, this.proNode].map(getDrawButton);
  }

  private lockButtons(isLocked: boolean) {
    for (const button of this.buttons) button.setReqLocked(isLocked);
    this.blocker.active = isLocked;
    const { buttonRow } = this;
    tweens.stopTarget(buttonRow);
    buttonRow.opacity = 255;
    if (isLocked) tween(buttonRow).delay(DIM_DELAY_SECONDS).to(0.3, { opacity: 110 }).start();
  }

  private recycleCells() {
    for (const cell of [...this.content.children]) {
      tweens.stopTarget(cell);
      cell.removeFromParent();
      this.spareCells.push(cell);
    }
  }

  private revealNextReward() {
    const reward = this.rewards[this.startIdx];
    if (!reward) {
      this.lockButtons(false);
      this.onRevealEnd();
      return;
    }
    const index = this.startIdx++;
    const cell = this.content.addChild(this.spareCells.pop() ?? this.createCell());
    const isFirst = this.rewards.findIndex(({ itemId }) => itemId === reward.itemId) === index;
    cell.getComponent(DrawRewardItem)?.updateItem(reward, { isFirst, isBest: reward === this.bestReward });
    this.onRevealed(reward);
    const isRare = GameDataDraw.isRareAtCurrentLevel(DrawMessage.reqDrawType, reward.itemId);
    cell.scale = 0.1;
    tween(cell)
      .delay(ITEM_INTERVAL_SECONDS)
      .to(0.1, { scale: 1 }, { easing: "backOut" })
      .call(() => {
        if (index % ITEMS_PER_ROW === 1) this.playRowSound(index);
        if (isRare) this.highlightRareItem(cell);
      })
      .start();
    this.scheduleOnce(
      this.revealNextReward,
      isRare ? ITEM_INTERVAL_SECONDS + RARE_ITEM_PAUSE_SECONDS : ITEM_INTERVAL_SECONDS,
    );
  }

  private playRowSound(index: number) {
    AudioHelper.playEffect("sounds/research_complete");
    if (index >= MAX_VISIBLE_ITEMS) this.list.scrollToFraction({ y: 1 }, 0.1);
  }

  /** Shakes the list and enlarges the cell. The next item waits in the meantime. */
  private highlightRareItem(cell: Node) {
    const shake = this.content.getComponent(ShakeAnim) ?? this.content.addComponent(ShakeAnim);
    shake.play(10, 0.3, 15);
    tween(cell).to(0.14, { scale: 1.35 }).to(0.24, { scale: 1 }, { easing: "backOut" }).start();
  }

  private createCell() {
    const cell = UIUtils.instantiate(this.rewardPrefab);
    cell.addComponent(DrawRewardItem);
    return cell;
  }
}
