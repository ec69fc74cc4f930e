import { UserInfo } from "#scripts/client_core/phone/user_info";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import {
  type ActTime,
  type EventCalendar,
  type EventMoment,
  getEventMoment,
  getEventTimes,
  type Schedule,
} from "#scripts/game_data/rules/event_times";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { ConfigLoad } from "../config_load";
import { getPlayerRecord } from "../own_record";
import type { TableRow } from "../tables/table_rows";

export type ActivityRow = TableRow<"ActivityConfigData">;

export interface TimeCmpInfo extends EventMoment {
  leftTimeStr: string;
  timeData: ActTime;
}

const eventCalendar: EventCalendar = {
  /** Time when the player's account was created. Before the login, this is the current time. */
  get created() {
    return getPlayerRecord().timeManger?.CreateTime || LocalTime.nowTime().sec;
  },

  get firstMidnight() {
    return LocalTime.getOneDayStartTime(Timestamp.createWithS(this.created)).sec;
  },

  get serverId() {
    return Number(UserInfo.serverId);
  },

  get openingDay() {
    const opened = getPlayerRecord().UgcManager.serverOpenTime;
    return ServerTime.getOneDayStartTime(new Timestamp(opened)).sec;
  },

  get settings() {
    return ConfigLoad.GlobalConfigData;
  },

  parseDate: (date) => ServerTime.getTimeStampByDate(date),
};

/** Returns the times of an activity. Undefined if the row's `TimeType` is unknown. */
export const ConvertCfgToActTime = (row: Schedule) => getEventTimes(row, eventCalendar);

export function GetTimeCmpInfoWithCfg(row: Schedule, now = ServerTime.getServerTime()) {
  return GetTimeCmpInfoWithActTime(ConvertCfgToActTime(row) ?? {}, now);
}

export function GetTimeCmpInfoWithActTime(time: ActTime, now = ServerTime.getServerTime()): TimeCmpInfo {
  const moment = getEventMoment(time, now);
  return { ...moment, leftTimeStr: formatTimeLeft(time.timeType, moment.leftTime), timeData: time };
}

const TIME_UNITS = [
  { seconds: TIME_ONE_DAY_SEC, text: "i18n_1074" },
  { seconds: TIME_ONE_HOUR_SEC, text: "i18n_734" },
  { seconds: TIME_ONE_MIN_SEC, text: "i18n_735" },
  { seconds: 1, text: "i18n_746" },
];

function formatTimeLeft(timeType: ActTimeType | undefined, secondsLeft: number) {
  if (timeType === ActTimeType.NONE) return "";
  const isPersonal = timeType === ActTimeType.SEVEN_DAY || timeType === ActTimeType.REGISTER;
  if (!isPersonal) return TimeUtils.getFormatTime(secondsLeft);
  const unit = TIME_UNITS.find(({ seconds }) => secondsLeft >= seconds);
  return unit && secondsLeft > 0 ? `${unit.text}(${Math.floor(secondsLeft / unit.seconds)})` : "";
}
