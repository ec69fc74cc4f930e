import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { regActivityListData } from "#scripts/commons/events/act_client_config";
import type { SevenTaskManager } from "#scripts/entity/task_records";
import { register_handler } from "#scripts/entity/watchers";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityMultiData } from "#scripts/game_data/activities/activity_multi_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { WELCOME_DAYS } from "#scripts/game_data/rules/new_player_rules";
import { ActivityType, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/** ID of the event's first run, which has a field of its own in the player's record. */
const FIRST_EDITION = 1;

/**
 * The seven-day event: new quests each day, and boxes for completing enough of them. Each run lasts a week,
 * which begins and ends on the dates in the player's record.
 */
class SevenWelfareData extends ActivityMultiData {
  override activityType = ActivityType.SEVEN_WELFARE;
  override lock = SystemTargetType.SEVEN_TASK;

  override init() {
    super.init();
    register_handler("SevenTaskManager", "Count", (week) =>
      Notifier.trigger(GameEventType.SEVEN_TASK_COUNT_UPDATE, week),
    );
    register_handler("SevenTaskManager", "Status", (week) =>
      Notifier.trigger(GameEventType.SEVEN_TASK_STATE_UPDATE, week),
    );
  }

  onActOpenStateChange() {
    Notifier.trigger(GameEventType.SEVENWELFARE_REDDOT_UPDATE);
  }

  getMgrById(edition: number): SevenTaskManager | undefined {
    const player = GameDataPlayer.getGamePlayer();
    if (edition === FIRST_EDITION) return player?.SevenTaskMgr;
    return player?.ActivityManager?.SevenTaskMgrActs.get(edition);
  }

  // Time

  /** Does nothing, because the times in the table don't apply here. */
  override initActTime() {}

  override getActTimeData(edition: number) {
    const week = this.getMgrById(edition);
    if (!week) return undefined;
    return ActTimeData.createWithTime(`${this.activityType}_${edition}`, {
      timeType: ActTimeType.BEGIN_END,
      startTs: week.SevenTaskUnLockTime / TIME_ONE_SEC,
      endTs: week.EndTime,
    });
  }

  /** Returns the current day of a run, from 1 to 7. */
  getCurrentDay(edition: number) {
    const start = Timestamp.createWithS(this.getActTimeData(edition)?.startTs ?? 0);
    const passedSeconds = ServerTime.getServerTime() - ServerTime.getOneDayStartTime(start).sec;
    return Math.min(WELCOME_DAYS, Math.floor(passedSeconds / TIME_ONE_DAY_SEC) + 1);
  }

  // Boxes and quests

  getSevenTaskConfigs(edition: number) {
    return ConfigLoad.SevenTaskConfigData.getCfgsById(edition);
  }

  getTaskCfgsByIdx(edition: number, day: number) {
    return ConfigLoad.TaskConfigData.getSevenWelfareTaskByIndex(edition, day);
  }

  // Badges

  getRedkeyById(edition: number) {
    return `${RedDotKey.SevenWelfare}_${edition}`;
  }

  getAllRedKeys() {
    return Object.fromEntries(this.getActAllCfgByType().map(({ ID }) => [ID, this.getRedkeyById(ID)]));
  }

  override isRedById(edition: number) {
    const hasNews = GameDataTask.sevenTaskRedpoint[edition] || this.getRewardRedPoint(edition) > 0;
    return this.isOpenById(edition) && hasNews;
  }

  /** Number of boxes that can be opened. */
  getRewardRedPoint(edition: number) {
    const week = this.getMgrById(edition);
    if (!week) return 0;
    const boxes = this.getSevenTaskConfigs(edition) ?? [];
    return boxes.filter(({ ID, taskCount }) => taskCount <= (week.Count ?? 0) && !week.Status.get(ID)).length;
  }
}

const data = new SevenWelfareData();
export default data;

data.init();
bus.setModule("sevenWelfare_data", data);
regActivityListData(ActivityType.SEVEN_WELFARE, {
  show_cb: [data.isOpenById, data],
  red_dot_key_cb: [data.getRedkeyById, data],
  time_cb: [data.getActTimeData, data],
});

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    sevenWelfare_data: typeof data;
  }
}
