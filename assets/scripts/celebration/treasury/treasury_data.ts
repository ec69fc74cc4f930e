import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  findTreasuryRound,
  getWeight,
  TreasuryBarType,
  type TreasuryReward,
} from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import type { CelebrationView } from "../celebration_config";
import { CelebrationData } from "../celebration_data";

const TAG = "treasury";

/** The treasury. A common and a super treasury take turns, each for a number of draws. */
export class TreasuryDataClass extends CelebrationData {
  override readonly actType = "Baoku";
  override readonly viewConfig: CelebrationView = {
    comp: "treasury_main_view",
    showShop: false,
    showTime: true,
    help: "Baoku",
    redKey: "",
  };
  /** Rewards of each treasury, in table order. */
  private readonly rewardConfig = new Map<TreasuryBarType, TreasuryReward[]>();
  /** Number of times the player has seen each reward being won, by reward ID. */
  private rewardCount: Map<number, number> | undefined = undefined;

  override initData() {
    register_handler("GameBaoKuActManager", "ConsumeItemCnt", this.updateTreasuryCnt);
  }

  private updateTreasuryCnt = () => Notifier.trigger(GameEventType.TREASURY_DATA_REFRESH);

  // The player's record

  getManager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.BaoKuActManager;
  }

  getRewardHistory(id: number): number {
    return this.getManager().RewardHistory.get(id) ?? 0;
  }

  getConsumeItemCnt() {
    return this.getManager().ConsumeItemCnt ?? 0;
  }

  // Results that the player has seen

  /** Replaces the numbers of wins that the player has seen with those in the record. */
  asyncLocalHistory() {
    this.rewardCount = new Map(this.getAllRewardConfig().map(({ ID }) => [ID, this.getRewardHistory(ID)]));
    Log.d(TAG, "asyncLocalHistory", JSON.stringify(Object.fromEntries(this.rewardCount)));
    return this.rewardCount;
  }

  getLocalHistory(id: number) {
    return (this.rewardCount ?? this.asyncLocalHistory()).get(id) ?? 0;
  }

  setLocalHistory(id: number) {
    const count = this.getLocalHistory(id) + 1;
    this.rewardCount?.set(id, count);
    Log.d(TAG, "setLocalHistory", id, count);
  }

  // Pools

  /**
   * Returns the table row of the treasury that is open after a number of draws, and the number of draws since
   * it opened.
   */
  getCurBarType(count: number) {
    const bars = ConfigLoad.BaoKuProgressData.getArray();
    const bar = findTreasuryRound(bars, count);
    if (!bar) Log.e(TAG, "抽奖次数超过配置总次数！请检查");
    return bar ?? { cfg: bars[0], count: 0 };
  }

  getRemainReward(barType: TreasuryBarType) {
    return this.getPool(barType).filter(
      ({ ID, MaxRewardTimes }) => MaxRewardTimes > this.getLocalHistory(ID),
    );
  }

  autoGetRewardConfig(count: number) {
    return this.getRemainReward(this.getCurBarType(count).cfg.barType);
  }

  /** Returns a copy of a treasury's rewards, which the caller may sort. */
  getRewardConfigByType(barType: TreasuryBarType) {
    return [...this.getPool(barType)];
  }

  getAllRewardConfig() {
    return [...ConfigLoad.BaoKuRewardPoolData.getArray()];
  }

  getRewardConfigByID(id: number) {
    return ConfigLoad.BaoKuRewardPoolData.getOne(id);
  }

  isSuperItem(reward: TreasuryReward) {
    return getWeight(TreasuryBarType.super, reward) > 0;
  }

  isCommonItem(reward: TreasuryReward) {
    return getWeight(TreasuryBarType.common, reward) > 0;
  }

  private getPool(barType: TreasuryBarType) {
    let pool = this.rewardConfig.get(barType);
    if (!pool) {
      pool = this.getAllRewardConfig().filter((reward) => getWeight(barType, reward) > 0);
      this.rewardConfig.set(barType, pool);
    }
    return pool;
  }

  /**
   * Requests draws. The page shows the results when its own listener receives the response, because a late
   * response no longer reaches the caller.
   */
  requestPlay(DrawCount: number) {
    return sendRequestOnce("BaoKuDraw", { DrawCount });
  }
}

export const TreasuryData = new TreasuryDataClass();

bus.setModule("TreasuryData", TreasuryData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    TreasuryData: TreasuryDataClass;
  }
}
