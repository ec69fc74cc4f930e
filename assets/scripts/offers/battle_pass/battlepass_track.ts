import { Notifier } from "#scripts/client_core/events/notifier";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { parseReward } from "#scripts/global/items/reward_entry";
import { BattlePassSeason, type PassRow } from "./battlepass_season";

const { UnDone, CanRecevie, HasRecevie } = RewardStatus;

/** A level of the track with the player's progress. */
export interface RewardRowState {
  cfg: PassRow | undefined;
  /** Filled share of the level's part of the progress bar, from 0 to 1. */
  pro: number;
  /**
   * States of the rewards on the free, the advanced and the senior track (the last only if the season has
   * one), regardless of which passes the player owns.
   */
  claims: RewardStatus[];
}

export interface ExtraReward {
  reward: { itemId: number; count: number };
  maxExp: number;
  curExp: number;
  txt: string;
  maxReward: number;
  claimed: number;
}

const compareLevels = (a: PassRow, b: PassRow) => a.Level - b.Level;

/** The season's rewards: a row for each level, and the extra reward after the last one. */
export abstract class BattlePassTrack extends BattlePassSeason {
  titleRewardLevel = 1;
  private rewards: RewardRowState[] = [];
  private claimableCount = 0;

  getBpRewardPageInfo() {
    this.getBpRewardCfgList().sort(compareLevels);
  }

  initBpRewards() {
    const oldCount = this.claimableCount;
    const rows = this.getBpRewardCfgList().toSorted(compareLevels);
    const featured = rows.find(({ Level }) => Level === this.getBpCurCfg()?.isShow);
    if (featured) this.titleRewardLevel = featured.Level;
    this.rewards = rows.map((row) => this.getRewardOneState(row));
    this.claimableCount = this.rewards.reduce((sum, state) => sum + this.countClaimableRewards(state), 0);
    if (this.claimableCount !== oldCount) Notifier.trigger(GameEventType.BATTLEPASS_TASK_UPDATE);
    return this.rewards;
  }

  getBpRewardDataList() {
    return this.rewards.length > 0 ? this.rewards : this.initBpRewards();
  }

  /** `track` is 0 for the free track, 1 for the advanced and 2 for the senior one. */
  isTrackOpen(track: number) {
    return track === 0 || (track === 1 ? this.isBuyAdvance() : this.isBuySenior());
  }

  countClaimableRewards({ claims }: RewardRowState) {
    return claims.filter((claim, track) => claim === CanRecevie && this.isTrackOpen(track)).length;
  }

  getRewardOneState(row: PassRow | undefined): RewardRowState {
    const theme = this.getBpCurCfg();
    const experience = this.getExperience();
    if (!theme || !row || !experience) return { cfg: row, pro: 0, claims: [UnDone, UnDone, UnDone] };
    const { Level: level, Count: count } = experience;
    const tracks = this.isSenorBattlePass() ? 3 : 2;
    // A level's part of the bar runs from halfway through the previous level to halfway through this one.
    const halfExp = theme.Exp / 2;
    if (level < row.Level) {
      const pro = row.Level === level + 1 ? (Math.max(0, count - halfExp) / halfExp) * 0.5 : 0;
      return { cfg: row, pro, claims: Array<RewardStatus>(tracks).fill(UnDone) };
    }
    const isCurrent = row.Level === level && row.Level !== theme.levellimit;
    const { Normal, Advanced, Superior } = this.record.BattlePassItems.get(row.ID) ?? {};
    return {
      cfg: row,
      pro: isCurrent ? 0.5 + 0.5 * Math.min(1, count / halfExp) : 1,
      claims: [Normal, Advanced, Superior]
        .slice(0, tracks)
        .map((isClaimed) => (isClaimed ? HasRecevie : CanRecevie)),
    };
  }

  getRewardClaimStateById(id: number) {
    return this.getRewardOneState(this.getBpRewardCfgList().findLast(({ ID }) => ID === id));
  }

  // After the last level

  getExtraRewardData(): ExtraReward {
    const theme = this.getBpCurCfg();
    const noReward = {
      reward: { itemId: 0, count: 0 },
      maxExp: 0,
      curExp: 0,
      txt: "",
      maxReward: 0,
      claimed: 0,
    };
    if (!theme) return noReward;
    const { advancedReward, advancedCount, ExtraExp, levellimit } = theme;
    const { item, count = 0 } = parseReward(advancedReward);
    const extraReward = {
      ...noReward,
      reward: { itemId: Number(item), count },
      maxExp: ExtraExp,
      maxReward: advancedCount,
    };
    const experience = this.getExperience();
    if (!experience) return extraReward;
    return {
      ...extraReward,
      curExp: experience.Level >= levellimit ? experience.Count : 0,
      claimed: this.record.extraCount,
      txt: `i18n_1012(${levellimit},${ExtraExp},${advancedCount})`,
    };
  }

  isRewardExtra() {
    const { maxReward, claimed, curExp, maxExp } = this.getExtraRewardData();
    return maxReward > claimed && curExp >= maxExp;
  }

  /** Whether any reward on the track can be claimed. */
  isRewardRed() {
    return this.isOpen() && (this.claimableCount > 0 || this.isRewardExtra());
  }
}
