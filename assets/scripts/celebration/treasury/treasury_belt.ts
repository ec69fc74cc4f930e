import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import type { TreasuryBarType, TreasuryReward } from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { CelebrationViewBase } from "../celebration_view_base";
import { TreasuryData } from "./treasury_data";
import { TreasuryRewardItem } from "./treasury_reward_item";

export type DrawResponse = ResponseFields<typeof ClientProtocols.BaoKuDraw>;

/** A draw, from the tap until the player has seen all its results. */
interface Draw {
  /** The response and the updated record arrive in any order, and are shown together. */
  response?: DrawResponse;
  isRecordNew?: boolean;
  /** Number of results shown so far; undefined until the response and the record have arrived. */
  shownCount?: number;
  /**
   * ID of the reward at which the belt has to stop, and the number of slots that have crossed the center
   * since the reward was set.
   */
  target?: { id: number; crossings: number };
  /** The open treasury when the belt stopped; undefined while it moves. */
  treasuryAtStop?: TreasuryBarType;
  /** Called after the treasuries have changed places. */
  afterChange?: () => void;
}

const TAG = "TreasuryMainView";
const SLOT_COUNT = 6;
const START_POSITION = { x: 150, y: 20 };
/** Speed of the slots' animation. */
enum Speed {
  Idle = 0.6,
  Draw = 5,
}
/** Minimum number of slots that cross the center before the belt stops. */
const MIN_CROSSINGS = 5;
/** Seconds for which the belt stops at a reward. */
const STOP_SECONDS = 1;

interface Belt {
  slots: TreasuryRewardItem[];
  /** Index of the reward that was assigned last. */
  rewardIndex: number;
  /** Index of the slot that was started last. */
  slotIndex: number;
}

/** The belts of both treasuries. Only the open one's belt moves, and it stops at the drawn rewards. */
export abstract class TreasuryBelt extends CelebrationViewBase {
  static override readonly values = ["rewardPrefab"];

  declare rewardPrefab: Prefab;
  protected currentBarType: TreasuryBarType = 1;
  /** Number of draws whose result the player has seen. */
  protected drawCount = 0;
  protected draw: Draw | undefined = undefined;
  private readonly belts = new Map<TreasuryBarType, Belt>();

  /** Updates the progress to the results that the player has seen so far. */
  protected abstract refreshBarType(): void;
  protected abstract playChangeAni(barType: TreasuryBarType, then: () => void): void;
  /** Called when all results have been shown. */
  protected abstract endDraw(): void;

  // The belt

  protected createRewardContent(area: Node, pool: TreasuryBarType) {
    const belt: Belt = { slots: [], rewardIndex: -1, slotIndex: 0 };
    this.belts.set(pool, belt);
    for (let i = 0; i < SLOT_COUNT; i++) {
      const slot = GF.addScriptComponent(GF.instantiate(this.rewardPrefab), TreasuryRewardItem);
      area.addChild(slot.node);
      slot.node.setPosition(START_POSITION.x, START_POSITION.y);
      slot.setCenterEvent(() => this.onCenter(slot, pool));
      slot.setHideEvent(() => pool === this.currentBarType && this.updateOneAniReward(slot, pool));
      if (i === 0 && pool === this.currentBarType) slot.animation.play();
      slot.animation.speed = Speed.Idle;
      belt.slots.push(slot);
      this.updateOneAniReward(slot, pool);
    }
  }

  /** Assigns a slot the next reward that can still be won. */
  protected updateOneAniReward(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    const rewards = this.getBeltRewards(pool);
    if (!belt || rewards.length === 0) return;
    belt.rewardIndex = (belt.rewardIndex + 1) % rewards.length;
    slot.updateView(belt.rewardIndex, rewards[belt.rewardIndex]);
  }

  /**
   * Returns the remaining rewards of a treasury. Always includes the reward at which the belt has to stop,
   * because it would never stop otherwise.
   */
  private getBeltRewards(pool: TreasuryBarType): TreasuryReward[] {
    const rewards = TreasuryData.getRemainReward(pool);
    const target = this.draw?.target?.id;
    if (!target || rewards.some(({ ID }) => ID === target)) return rewards;
    const text = `not find reward ID=>${target}，${this.drawCount + 1}draw!，Please open the log contact technology to see`;
    Log.e(TAG, text);
    if (DEBUG_MODEL) GF.showTip(text);
    const missing = TreasuryData.getRewardConfigByID(target);
    return missing ? [...rewards, missing] : rewards;
  }

  protected startNextAni(pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    if (!belt) return;
    belt.slotIndex = (belt.slotIndex + 1) % SLOT_COUNT;
    belt.slots[belt.slotIndex].animation.play();
  }

  private get animations() {
    return [...this.belts.values()].flatMap(({ slots }) => slots.map(({ animation }) => animation));
  }

  protected pauseAni() {
    for (const animation of this.animations) animation.pause();
  }

  protected resumeAni() {
    for (const animation of this.animations) animation.resume();
  }

  protected setAniSpeed(speed: number) {
    for (const animation of this.animations) animation.speed = speed;
  }

  // Results

  /** Makes the belt stop at the next result. Skips rewards that are missing in the table. */
  protected startRewardAni() {
    const { draw } = this;
    if (!draw) return;
    const { response, shownCount = 0 } = draw;
    const results = response?.Data ?? [];
    const nextIndex = results.findIndex(([id], i) => i >= shownCount && TreasuryData.getRewardConfigByID(id));
    if (nextIndex < 0) {
      this.drawCount += results.length - shownCount;
      return this.endDraw();
    }
    this.drawCount += nextIndex - shownCount;
    draw.shownCount = nextIndex + 1;
    draw.target = { id: results[nextIndex][0], crossings: 0 };
    this.setAniSpeed(Speed.Draw);
    // Block the input again, because the celebration's main window unblocks it after a while.
    Notifier.trigger(GameEventType.CELE_SHOW_MASK, true);
  }

  private onCenter(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    if (!this.isAlive || pool !== this.currentBarType) return;
    const { draw } = this;
    const target = draw?.target;
    if (target && ++target.crossings >= MIN_CROSSINGS && slot.getDataID() === target.id)
      this.stopAt(slot, target.id, draw);
    else this.startNextAni(pool);
  }

  private stopAt(slot: TreasuryRewardItem, id: number, draw: Draw) {
    Log.d(TAG, "stopped at reward", id);
    this.pauseAni();
    slot.node.setPosition(0, 0);
    slot.playRewardAni();
    TreasuryData.setLocalHistory(id);
    draw.target = undefined;
    draw.treasuryAtStop = this.currentBarType;
    this.drawCount++;
    this.refreshBarType();
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
    this.scheduleOnce(this.resumeAfterStop, STOP_SECONDS);
  }

  private resumeAfterStop() {
    const { draw, currentBarType } = this;
    if (!draw) return;
    const needsSwap = draw.treasuryAtStop !== currentBarType;
    draw.treasuryAtStop = undefined;
    if (needsSwap) this.playChangeAni(currentBarType, () => this.continueRewardAni());
    else this.continueRewardAni();
  }

  protected continueRewardAni() {
    this.resumeAni();
    Log.d(TAG, "开始下一个动画", this.currentBarType);
    this.startNextAni(this.currentBarType);
    this.startRewardAni();
  }

  /** Makes the belt move on as if nothing had been drawn. */
  protected resetDraw() {
    const { draw } = this;
    if (draw?.treasuryAtStop !== undefined) {
      // Go back to the treasury that was open, because the treasuries haven't changed places yet.
      this.currentBarType = draw.treasuryAtStop;
      this.startNextAni(this.currentBarType);
      draw.treasuryAtStop = undefined;
    }
    if (draw) draw.target = undefined;
    this.unschedule(this.resumeAfterStop);
    this.resumeAni();
    this.setAniSpeed(Speed.Idle);
  }
}
