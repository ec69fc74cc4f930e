import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { findPassTheme } from "#scripts/game_data/rules/pass_themes";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

export type PassTheme = TableRow<"BattlePassBaseConfigData">;
export type PassRow = TableRow<"BattlePassRewardConfigData">;

export const TAG = "[BattlePassData]";
const TIME_KEY = "battlepass";

const ownsItem = (itemId: number) => itemId > 0 && GameDataPlayer.getItemCount(itemId) > 0;
const getThemeFolder = (id: number) => `battlepass/themes/theme${id}/`;

/** The current season: its theme and time, the player's progress, and the passes they have bought. */
export abstract class BattlePassSeason extends ActivityData {
  override lock: string = SystemTargetType.BATTLE_PASS;
  private time: ActTimeData | undefined = undefined;

  getBpCurCfg(): PassTheme | null {
    const id = this.record.BattlePassId;
    if (!id) return null;
    const theme = ConfigLoad.BattlePassBaseConfigData.getOne(id);
    if (!theme) Log.e(TAG, " battlepass config is null  battleid = ", id);
    return theme ?? null;
  }

  getBpRewardCfgList(): PassRow[] {
    const theme = this.getBpCurCfg();
    return theme ? ConfigLoad.BattlePassRewardConfigData.getDataByPId(theme.ID) : [];
  }

  // Time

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

  /**
   * Whether the player's season has the newest theme, or the last one in the table. If not, the player may
   * move on to the newest season early.
   */
  isLatestPass() {
    const { newestTheme } = this;
    const { BattlePassId: id } = this.record;
    return !newestTheme || newestTheme.ID === id || !ConfigLoad.BattlePassBaseConfigData.getOne(id + 1);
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
    const { newestTheme } = this;
    return newestTheme ? getThemeFolder(newestTheme.ID) + newestTheme.MainIcon : "";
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
  getPassesForSale(): number[] {
    if (!this.getBpCurCfg()) return [];
    const passes = [];
    if (!this.isBuyAdvance()) passes.push(1);
    if (this.isSenorBattlePass() && !this.isBuySenior()) passes.push(2);
    return passes;
  }

  // Level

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

  private get newestTheme() {
    const themes = Object.values(ConfigLoad.BattlePassBaseConfigData.getAll());
    return findPassTheme(themes, (date) => ServerTime.getTimeStampByDate(date), ServerTime.getServerTime())
      ?.row;
  }

  protected get record() {
    return GameDataPlayer.getGamePlayer().BattlePassMgr;
  }
}
