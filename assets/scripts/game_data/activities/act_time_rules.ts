import { UserInfo } from "#scripts/client_core/phone/user_info";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import {
  type ActTime,
  type EventCalendar,
  type EventMoment,
  momentOf,
  type Schedule,
  timesOf,
} from "#scripts/game_data/rules/event_times";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { ConfigLoad } from "../config_load";
import { gamePlayer } from "../own_record";
import type { TableRow } from "../tables/table_rows";

export type ActivityRow = TableRow<"ActivityConfigData">;

export interface TimeCmpInfo extends EventMoment {
  leftTimeStr: string;
  timeData: ActTime;
}

const TIME_ONE_MIN_SEC = 60;

const calendar: EventCalendar = {
  /** Time when the player's account was created. Before the login, this is the current time. */
  get created() {
    return gamePlayer().timeManger?.CreateTime || LocalTime.nowTime().sec;
  },

  get firstMidnight() {
    return LocalTime.getOneDayStartTime(Timestamp.createWithS(this.created)).sec;
  },

  get serverId() {
    return Number(UserInfo.serverId);
  },

  get openingDay() {
    const opened = gamePlayer().UgcManager.serverOpenTime;
    return ServerTime.getOneDayStartTime(new Timestamp(opened)).sec;
  },

  get settings() {
    return ConfigLoad.GlobalConfigData;
  },

  timeOf: (date) => ServerTime.getTimeStampByDate(date),
};

/** Returns the times of an activity. Undefined if the row's `TimeType` is unknown. */
export const ConvertCfgToActTime = (row: Schedule) => timesOf(row, calendar);

export function GetTimeCmpInfoWithCfg(row: Schedule, now = ServerTime.getServerTime()) {
  return GetTimeCmpInfoWithActTime(ConvertCfgToActTime(row) ?? {}, now);
}

export function GetTimeCmpInfoWithActTime(time: ActTime, now = ServerTime.getServerTime()): TimeCmpInfo {
  const moment = momentOf(time, now);
  return { ...moment, leftTimeStr: leftText(time.timeType, moment.leftTime), timeData: time };
}

const TIME_UNITS = [
  { seconds: TIME_ONE_DAY_SEC, text: "i18n_1074" },
  { seconds: TIME_ONE_HOUR_SEC, text: "i18n_734" },
  { seconds: TIME_ONE_MIN_SEC, text: "i18n_735" },
  { seconds: 1, text: "i18n_746" },
];

function leftText(timeType: ActTimeType | undefined, secondsLeft: number) {
  if (timeType === ActTimeType.NONE) return "";
  const isPersonal = timeType === ActTimeType.SEVEN_DAY || timeType === ActTimeType.REGISTER;
  if (!isPersonal) return TimeUtils.getFormatTime(secondsLeft);
  const unit = TIME_UNITS.find(({ seconds }) => secondsLeft >= seconds);
  return unit && secondsLeft > 0 ? `${unit.text}(${Math.floor(secondsLeft / unit.seconds)})` : "";
}
