import { TSUtils } from "#scripts/client_core/modules/ts_utils";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { createEntries, getNextOccurrence } from "#scripts/game_data/rules/calendars";
import { GIFT_COUNTER_OFFSET } from "#scripts/game_data/rules/claims";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityTimeState, ActTimeType, RewardStatus } from "#scripts/global/definitions/game_enums";

const DAILY_CYCLE = 1;
/** Row of `GlobalConfigData` with the languages that use the 12-hour clock. */
const TWELVE_HOUR_CLOCK_ROW = 8000041;

type PreviewRow = TableRow<"ActivityPreviewConfigData">;

/** An event in the calendar. */
export class ActivityPreviewCellData {
  constructor(
    readonly row: PreviewRow,
    private readonly rows: readonly PreviewRow[],
  ) {}

  get id() {
    return this.row.ID;
  }

  /** Start and end of the event's current run, or of the next one. */
  get time() {
    const calendar = createEntries(this.rows, (date) => ServerTime.getTimeStampByDate(date));
    const entry = calendar[this.rows.indexOf(this.row)];
    const { start: startTs, end: endTs } = getNextOccurrence(entry, calendar, ServerTime.getServerTime());
    return GetTimeCmpInfoWithActTime({ timeType: ActTimeType.BEGIN_END, startTs, endTs });
  }

  get state() {
    return this.time.state;
  }

  get cycleKey() {
    return TSUtils.formatCycleKey(DAILY_CYCLE, this.id + GIFT_COUNTER_OFFSET);
  }

  isUnlocked() {
    return !this.row.TargetType || SystemLock.isUnlock(this.row.TargetType);
  }

  getUnlockText() {
    return this.row.TargetType ? SystemLock.getDesc(this.row.TargetType) : "";
  }

  getRewardState() {
    const isOpen = this.state === ActivityTimeState.running && this.isUnlocked();
    if (!isOpen || !this.row.DailyReward) return RewardStatus.UnDone;
    const claim = GameDataPlayer.getGamePlayer().CycleManager.get(this.cycleKey);
    return claim?.CurrValue ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  getTimeText() {
    const { startTs = 0, endTs = 0 } = this.time.timeData;
    const has12HourClock = `${ConfigLoad.GlobalConfigData.getOne(TWELVE_HOUR_CLOCK_ROW)?.Value}`.includes(
      I18N.subLang,
    );
    // No AM or PM is added here, because `formatTime` adds it to the 12-hour clock.
    const formatSeconds = (seconds: number) =>
      ServerTime.formatTime(
        I18N.getCfgString("i18n_8001810"),
        Timestamp.createWithS(seconds),
        !has12HourClock,
      );
    return `(${ServerTime.getUTCTimeZone()}) ${formatSeconds(startTs)} ~ ${formatSeconds(endTs)}`;
  }
}
