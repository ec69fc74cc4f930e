import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import type { TreasuryBarType, TreasuryReward } from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { CelebrationViewBase } from "../celebration_view_base";
import { TreasuryData } from "./treasury_data";
import { TreasuryRewardItem } from "./treasury_reward_item";

/** A reward's id, and whether it is to be marked. */
export type TreasuryResult = readonly [id: number, flash: unknown];

const TAG = "TreasuryMainView";
const SLOTS = 6;
const START = { x: 150, y: 20 };
enum Speed {
  Idle = 0.6,
  Draw = 5,
}
/** Before it stops, the belt has gone on for so many slots. */
const ROUNDS = 5;
/** Seconds for which it stands still at what was won. */
const PAUSE = 1;

interface Belt {
  slots: TreasuryRewardItem[];
  /** Place of the last reward that was handed out. */
  reward: number;
  /** The slot that was started last. */
  play: number;
}

/** The belts of both treasuries. Only that of the open one moves, and stops at what was drawn. */
export abstract class TreasuryBelt extends CelebrationViewBase {
  static override readonly values = ["rewardPrefab"];

  declare rewardPrefab: Prefab;
  protected curBarType: TreasuryBarType = 1;
  /** Draws, as far as the player has seen them. */
  protected drawCount = 0;
  protected results: readonly TreasuryResult[] = [];
  protected resultIndex = 0;
  private readonly belts = new Map<TreasuryBarType, Belt>();
  /** The reward that the belt is to stop at, 0 for none. */
  private target = 0;
  private crossings = 0;
  /** Whose turn it was when the belt stopped; nothing while it moves. */
  private pausedBefore: TreasuryBarType | undefined = undefined;

  /** Shows what the player has seen until now. */
  protected abstract refreshBarType(): void;
  protected abstract playChangeAni(barType: TreasuryBarType, then: () => void): void;
  /** All results have been shown. */
  protected abstract endDraw(): void;

  // The belt

  protected createRewardContent(area: Node, pool: TreasuryBarType) {
    const belt: Belt = { slots: [], reward: -1, play: 0 };
    this.belts.set(pool, belt);
    for (let i = 0; i < SLOTS; i++) {
      const slot = GF.addScriptComponent(GF.instantiate(this.rewardPrefab), TreasuryRewardItem);
      area.addChild(slot.node);
      slot.node.setPosition(START.x, START.y);
      slot.setCenterEvent(() => this.onCenter(slot, pool));
      slot.setHideEvent(() => pool === this.curBarType && this.updateOneAniReward(slot, pool));
      if (i === 0 && pool === this.curBarType) slot.animation.play();
      slot.animation.speed = Speed.Idle;
      belt.slots.push(slot);
      this.updateOneAniReward(slot, pool);
    }
  }

  /** Hands a slot the next reward that can still be won. */
  protected updateOneAniReward(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    const offer = this.offerOf(pool);
    if (!belt || offer.length === 0) return;
    belt.reward = (belt.reward + 1) % offer.length;
    slot.updateView(belt.reward, offer[belt.reward]);
  }

  private offerOf(pool: TreasuryBarType): TreasuryReward[] {
    const offer = TreasuryData.getRemainReward(pool);
    const { target } = this;
    if (!target || offer.some(({ ID }) => ID === target)) return offer;
    const text = `not find reward ID=>${target}，${this.drawCount + 1}draw!，Please open the log contact technology to see`;
    Log.e(TAG, text);
    if (DEBUG_MODEL) GF.showTip(text);
    const missing = TreasuryData.getRewardConfigByID(target);
    return missing ? [...offer, missing] : offer;
  }

  protected startNextAni(pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    if (!belt) return;
    belt.play = (belt.play + 1) % SLOTS;
    belt.slots[belt.play].animation.play();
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

  // What was drawn

  /** Looks for the next result. Nobody waits for a reward that the table lacks. */
  protected startRewardAni() {
    const next = this.results.findIndex(
      ([id], i) => i >= this.resultIndex && TreasuryData.getRewardConfigByID(id),
    );
    if (next < 0) {
      this.drawCount += this.results.length - this.resultIndex;
      return this.endDraw();
    }
    this.drawCount += next - this.resultIndex;
    this.resultIndex = next + 1;
    this.target = this.results[next][0];
    this.crossings = 0;
    this.setAniSpeed(Speed.Draw);
    // The hub lets go of the player before long, unless it hears that there is more.
    Notifier.trigger(GameEventType.CELE_SHOW_MASK, true);
  }

  private onCenter(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    if (!this.isAlive || pool !== this.curBarType) return;
    this.crossings++;
    if (this.target && slot.getDataID() === this.target && this.crossings >= ROUNDS) this.stopAt(slot);
    else this.startNextAni(pool);
  }

  private stopAt(slot: TreasuryRewardItem) {
    this.pauseAni();
    slot.node.setPosition(0, 0);
    slot.playRewardAni();
    TreasuryData.setLocalHistory(this.target);
    this.target = 0;
    this.drawCount++;
    const before = this.curBarType;
    this.refreshBarType();
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
    this.pausedBefore = before;
    this.scheduleOnce(this.endPause, PAUSE);
  }

  private endPause() {
    const before = this.pausedBefore;
    this.pausedBefore = undefined;
    if (before === this.curBarType) this.continueRewardAni();
    else this.playChangeAni(this.curBarType, () => this.continueRewardAni());
  }

  protected continueRewardAni() {
    this.resumeAni();
    Log.d(TAG, "开始下一个动画", this.curBarType);
    this.startNextAni(this.curBarType);
    this.startRewardAni();
  }

  /** The belt goes on as if nothing had been drawn. */
  protected calmDown() {
    if (this.pausedBefore !== undefined) {
      // The treasuries have not changed places yet.
      this.curBarType = this.pausedBefore;
      this.startNextAni(this.curBarType);
    }
    this.pausedBefore = undefined;
    this.target = 0;
    this.unschedule(this.endPause);
    this.resumeAni();
    this.setAniSpeed(Speed.Idle);
  }
}
