import { game } from "#engine/game";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { register_handler } from "#scripts/entity/watchers";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { findPassTheme } from "#scripts/game_data/rules/pass_themes";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import { ActTimeType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { parseReward } from "#scripts/global/items/reward_entry";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";

type PassTheme = TableRow<"BattlePassBaseConfigData">;
type PassRow = TableRow<"BattlePassRewardConfigData">;

/** A level of the season pass, with the player's progress. */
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

interface ExtraReward {
  reward: { itemId: number; count: number };
  maxExp: number;
  curExp: number;
  txt: string;
  maxReward: number;
  claimed: number;
}

/** Parameters of the window that presents a season's featured reward. */
export interface FeaturedRewardParams {
  /** Track of the reward: 1 for the advanced one, 2 for the senior one. */
  index: number;
  cfg: PassTheme;
  viewname: typeof ROLE_WINDOW;
  itemId: number;
  bg: string;
  spine: string;
}

const {
  BATTLEPASS_TASK_UPDATE,
  BATTLEPASS_LOCK_ITEM_UPDATE,
  BATTLEPASS_REWARD_UPDATE,
  BATTLEPASS_REDDOT_UPDATE,
  BATTLEPASS_NEXTPASS,
  BATTLEPASS_BUY_ITEM,
} = GameEventType;
const { UnDone, CanRecevie, HasRecevie } = RewardStatus;

const TAG = "[BattlePassData]";
const TIME_KEY = "battlepass";
const ROLE_WINDOW = "battlepass_role_pop_window";
const BUY_WINDOW = "battlepass_buy_pop_window";
/**
 * `GlobalConfigData` row with the days of a season on which a pass is offered when the player opens the
 * season pass.
 */
const OFFER_DAYS_ROW = 8000000;

const ownsItem = (itemId: number) => itemId > 0 && GameDataPlayer.getItemCount(itemId) > 0;
const getThemeFolder = (id: number) => `battlepass/themes/theme${id}/`;
const compareLevels = (a: PassRow, b: PassRow) => a.Level - b.Level;

/** The season pass. Derives its state from the player's record and triggers events when it changes. */
export class _BattlePassData extends ActivityData {
  override lock: string = SystemTargetType.BATTLE_PASS;
  private time: ActTimeData | undefined = undefined;
  /** Level whose rewards the season features. */
  titleRewardLevel = 1;
  private rewards: RewardRowState[] = [];
  private claimableCount = 0;

  override init() {
    super.init();
    register_handler("GameBattlePassManager", "Exps", () =>
      this.updateRewards(
        BATTLEPASS_TASK_UPDATE,
        BATTLEPASS_LOCK_ITEM_UPDATE,
        BATTLEPASS_REDDOT_UPDATE,
        BATTLEPASS_NEXTPASS,
      ),
    );
    register_handler("GameBattlePassManager", "BattlePassItems", () =>
      this.updateRewards(BATTLEPASS_TASK_UPDATE, BATTLEPASS_REWARD_UPDATE, BATTLEPASS_REDDOT_UPDATE),
    );
    register_handler("GameBattlePassManager", "BattlePassId", (_pass, _slot, _before, id) => {
      Log.d(TAG, "battle pass", id);
      this.updateSeason();
    });
    // Also update the season when its end time changes, because it may be extended.
    register_handler("GameBattlePassManager", "EndTime", () => this.updateSeason());
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  override initData() {
    this.initActTime();
    this.initBpRewards();
  }

  // Updates from the server

  private updateSeason() {
    this.initActTime();
    this.updateRewards(
      BATTLEPASS_TASK_UPDATE,
      BATTLEPASS_REWARD_UPDATE,
      BATTLEPASS_REDDOT_UPDATE,
      BATTLEPASS_NEXTPASS,
    );
  }

  private updateRewards(...events: EventName[]) {
    this.initBpRewards();
    for (const event of events) Notifier.trigger(event);
  }

  /**
   * Updates the rewards when the player gets the item that stands for a pass, because the pass then counts as
   * bought.
   */
  private onItemChanged({ itemId }: { itemId: number }) {
    const theme = this.getBpCurCfg();
    if (!theme || !itemId || ![theme.advanceItem, theme.SeniorItem].includes(itemId)) return;
    this.updateRewards(BATTLEPASS_TASK_UPDATE, BATTLEPASS_BUY_ITEM, BATTLEPASS_REDDOT_UPDATE);
    // Don't announce earlier purchases. They also arrive here, while the bag loads before the hall opens.
    if (game.scene.name !== Const.SCENE_NAME.HALL) return;
    GF.showTip("i18n_836", false);
    AudioHelper.playEffect(Const.Music.Complete);
  }

  // The season

  private get record() {
    return GameDataPlayer.getGamePlayer().BattlePassMgr;
  }

  getBpCurCfg(): PassTheme | null {
    const id = this.record.BattlePassId;
    if (!id) return null;
    const theme = ConfigLoad.BattlePassBaseConfigData.getOne(id);
    if (!theme) Log.e(TAG, " battlepass config is null  battleid = ", id);
    return theme ?? null;
  }

  /** Updates the one shared time object, so that all its users see the newest season. */
  override initActTime() {
    const { StartTime, EndTime } = this.record;
    this.time = ActTimeData.createWithTime(TIME_KEY, {
      timeType: ActTimeType.BEGIN_END,
      startTs: StartTime / TIME_ONE_SEC,
      endTs: EndTime / TIME_ONE_SEC,
    });
    return this.time;
  }

  override getActTimeData() {
    const { time } = this;
    return time && (time.startTs || time.endTs) ? time : this.initActTime();
  }

  override canShowEntrance() {
    return SystemInfo.closebattlepass === 0 && this.getBpCurCfg() !== null && this.isOpen();
  }

  override onActOpenStateChange() {
    Notifier.trigger(BATTLEPASS_REDDOT_UPDATE);
  }

  /**
   * Whether the player's season has the newest theme, or the last one in the table. If not, the player may
   * move on to the newest season early.
   */
  isLatestPass() {
    const newestTheme = getNewestTheme();
    const { BattlePassId: id } = this.record;
    return !newestTheme || newestTheme.ID === id || !ConfigLoad.BattlePassBaseConfigData.getOne(id + 1);
  }

  /** Moves the player on to the newest season. The screens follow when the record changes. */
  async requestNextPass() {
    Log.d(TAG, "Refresh_Battle_Pass", await sendRequest("Refresh_Battle_Pass"));
  }

  // Images

  /** Path of an image or animation of the theme. */
  getThemePath(name: string) {
    const theme = this.getBpCurCfg();
    return theme && name ? getThemeFolder(theme.ID) + name : "";
  }

  getIconPath() {
    return this.getThemePath(this.getBpCurCfg()?.MainIcon ?? "");
  }

  getNextIconPath() {
    const newestTheme = getNewestTheme();
    return newestTheme ? getThemeFolder(newestTheme.ID) + newestTheme.MainIcon : "";
  }

  // The player's level

  /**
   * The player's level, and the experience towards the next one. At the last level, the experience that
   * hasn't been exchanged for extra rewards yet.
   */
  getExperience() {
    const theme = this.getBpCurCfg();
    return theme ? this.record.Exps.get(theme.lockItem) : undefined;
  }

  getBpLevel() {
    return this.getBpCurCfg() ? (this.getExperience()?.Level ?? 0) : 1;
  }

  /**
   * Replaces the experience item of any season with the current season's, because the task table only names
   * one of them. Returns other items unchanged.
   */
  getSeasonItem(itemId: number) {
    const themes = Object.values(ConfigLoad.BattlePassBaseConfigData.getAll());
    const isExperience = themes.some(({ lockItem }) => lockItem === itemId);
    return isExperience ? (this.getBpCurCfg()?.lockItem ?? itemId) : itemId;
  }

  // Passes

  isSenorBattlePass() {
    return Boolean(this.getBpCurCfg()?.SeniorproductID);
  }

  isBuyAdvance() {
    return ownsItem(this.getBpCurCfg()?.advanceItem ?? 0);
  }

  isBuySenior() {
    return ownsItem(this.getBpCurCfg()?.SeniorItem ?? 0);
  }

  isBuyBattlePass() {
    return this.isBuyAdvance() || (this.isSenorBattlePass() && this.isBuySenior());
  }

  /** Passes that are still for sale, as values of `Pass`. */
  private getPassesForSale(): number[] {
    if (!this.getBpCurCfg()) return [];
    const passes = [];
    if (!this.isBuyAdvance()) passes.push(1);
    if (this.isSenorBattlePass() && !this.isBuySenior()) passes.push(2);
    return passes;
  }

  // Rewards of the levels

  getBpRewardCfgList(): PassRow[] {
    const theme = this.getBpCurCfg();
    return theme ? ConfigLoad.BattlePassRewardConfigData.getDataByPId(theme.ID) : [];
  }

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

  countClaimableRewards({ claims }: RewardRowState) {
    return claims.filter((claim, track) => claim === CanRecevie && this.isTrackOpen(track)).length;
  }

  /** `track` is 0 for the free track, 1 for the advanced and 2 for the senior one. */
  isTrackOpen(track: number) {
    return track === 0 || (track === 1 ? this.isBuyAdvance() : this.isBuySenior());
  }

  /**
   * `slot` is 1 for the free track, 2 for the advanced and 3 for the senior one. `item` is the player's
   * choice from a box, or 0.
   */
  requestClaimReward(slot: number, rowId: number, item: number) {
    return claim("Get_Battle_pass_Rewards", { Type: slot, ID: rowId, ItemId: item });
  }

  // The extra reward after the last level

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

  requestClaimExtraReward() {
    return claim("Get_Battle_pass_Extra_Rewards");
  }

  // Badges

  override isRed() {
    return this.isRewardRed() || this.isTaskRed();
  }

  /** Whether a level's reward or the extra reward can be claimed. */
  isRewardRed() {
    return this.isOpen() && (this.claimableCount > 0 || this.isRewardExtra());
  }

  /** Whether a task's reward can be claimed. Weekly tasks only count for players who have bought a pass. */
  isTaskRed() {
    const { bpDailyRedpoint, bpWeeklyRedpoint } = GameDataTask;
    return Boolean(bpDailyRedpoint || (bpWeeklyRedpoint && this.isBuyBattlePass()));
  }

  getBpTaskRedCount() {
    return this.isTaskRed() ? 1 : 0;
  }

  // Windows that present the season and offer its passes

  /** Opens a window for each pass that is still for sale, the senior one on top. */
  offerPasses() {
    for (const pass of this.getPassesForSale()) openWindow(BUY_WINDOW, pass);
  }

  collectWindow() {
    const isDue = () =>
      Boolean(SystemInfo.showShop) && this.canShowEntrance() && this.getPassesForSale().length > 0;
    registerLoginPopup("battlepass", isDue, () => this.offerPasses());
  }

  /**
   * Presents the season's featured reward when the player opens the season pass for the first time in a
   * season. Later, this may offer a pass instead.
   */
  isNeedPopTitleWindow() {
    const theme = this.getBpCurCfg();
    if (!theme) return;
    const key = this.getStorageKey("isOpenTitleBp", theme);
    if (core.Storage.getItem(key)) return this.isNeedPopBuyWindow();
    core.Storage.setItem(key, 1);
    const featured = this.getThemePopWindData(1);
    if (featured) openWindow(featured.viewname, featured);
  }

  getThemePopWindData(index: number): FeaturedRewardParams | null {
    const currentTheme = this.getBpCurCfg();
    if (!currentTheme || currentTheme.isShow <= 0) return null;
    const row = this.getBpRewardCfgList().find(({ Level }) => Level === currentTheme.isShow);
    if (!row) {
      Log.e(TAG, "no reward at the featured level", currentTheme.ID, currentTheme.isShow);
      return null;
    }
    const itemId = Number(parseReward(index === 1 ? row.advancedReward : row.SeniorReward).item) || 0;
    const [bg, spine] =
      currentTheme.popwindow === ROLE_WINDOW
        ? currentTheme.popExtra.split(",")
        : [`bppopbg${currentTheme.ID}`, `pop_anim_${currentTheme.ID}`];
    return { index, cfg: currentTheme, viewname: ROLE_WINDOW, itemId, bg, spine };
  }

  isNeedPopBuyWindow() {
    const theme = this.getBpCurCfg();
    const [pass] = this.getPassesForSale();
    const today = this.getOfferDay();
    if (!theme || !pass || !today) return;
    const key = this.getStorageKey("isOpenBuyBp", theme);
    const offeredDays = core.Storage.getItem(key, "").split(",").filter(Boolean);
    if (offeredDays.includes(today)) return;
    core.Storage.setItem(key, [...offeredDays, today].join(","));
    openWindow(BUY_WINDOW, pass);
  }

  /** Returns the current day of the season, such as "1", or undefined if it isn't in `OFFER_DAYS_ROW`. */
  private getOfferDay() {
    const days = ConfigLoad.GlobalConfigData.getString(OFFER_DAYS_ROW).split(",");
    const { startTs } = this.getActTimeData();
    const today = `${Math.floor((ServerTime.getServerTime() - startTs) / TIME_ONE_DAY_SEC) + 1}`;
    return days.includes(today) ? today : undefined;
  }

  private getStorageKey(name: string, { ID }: PassTheme) {
    return `${GameDataPlayer.getGamePlayer().PlayerUid}${name}${ID}`;
  }
}

function getNewestTheme() {
  const themes = Object.values(ConfigLoad.BattlePassBaseConfigData.getAll());
  return findPassTheme(themes, (date) => ServerTime.getTimeStampByDate(date), ServerTime.getServerTime())
    ?.row;
}

export const BattlePassData = new _BattlePassData();

bus.setModule("BattlePassData", BattlePassData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    BattlePassData: _BattlePassData;
  }
}
