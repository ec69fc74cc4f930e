import { beforeEach, describe, expect, it } from "vitest";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";
import { ActTimeData, G_TimeMap } from "#scripts/game_data/activities/act_time_data";
import { GetTimeCmpInfoWithCfg } from "#scripts/game_data/activities/act_time_rules";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ActivityDataManager } from "#scripts/game_data/activities/activity_data_manager";
import { ActivityMultiData } from "#scripts/game_data/activities/activity_multi_data";
import { ActivityTimeState, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { clock, player, publishTables, resetPlayer, tables } from "./feature_managers";

const getTimestamp = (text: string) => ServerTime.getTimeStampByDate(text);
const START_TIME = "2026-12-23 10:00:00";
const row = { ID: 999, ActType: "test", BeginTime: START_TIME, RunTime: 60, RestTime: 30, TimeType: 2 };
type Row = Parameters<typeof ActTimeData.createWithActConfig>[0];

beforeEach(() => {
  resetPlayer();
  G_TimeMap.clear();
  clock.advance(getTimestamp(START_TIME) * 1000 - ServerTime.getServerTimeMS());
  publishTables({
    ...tables,
    ActivityConfigData: [row, { ...row, ID: 1000, BeginTime: "2026-12-23 11:00:00" }] as Row[],
  });
});

describe("the state of an activity", () => {
  it.each([
    [ActTimeType.BEGIN_END, -1, ActivityTimeState.notstart, 1, 0, "00:00:01"],
    [ActTimeType.BEGIN_END, 0, ActivityTimeState.running, 3600, 0, "01:00:00"],
    [ActTimeType.BEGIN_END, 3600, ActivityTimeState.running, 0, 0, "00:00:00"],
    [ActTimeType.BEGIN_END, 3601, ActivityTimeState.ended, 1, 0, "00:00:01"],
    [ActTimeType.BEGIN_DURATION_LOOP, -1, ActivityTimeState.notstart, 1, 0, "00:00:01"],
    [ActTimeType.BEGIN_DURATION_LOOP, 0, ActivityTimeState.running, 3600, 0, "01:00:00"],
    [ActTimeType.BEGIN_DURATION_LOOP, 3600, ActivityTimeState.looprest, 1800, 1, "00:30:00"],
    [ActTimeType.BEGIN_DURATION_LOOP, 5400, ActivityTimeState.looprest, 0, 1, "00:00:00"],
    [ActTimeType.BEGIN_DURATION_LOOP, 5401, ActivityTimeState.running, 3599, 2, "00:59:59"],
    [ActTimeType.NONE, 0, ActivityTimeState.running, 999999999999, 0, ""],
    [77, 0, ActivityTimeState.none, -getTimestamp(START_TIME), 0, expect.any(String)],
  ])("of kind %i, %i s after the start", (TimeType, seconds, state, leftTime, loopNum, leftTimeStr) => {
    expect(GetTimeCmpInfoWithCfg({ ...row, TimeType }, getTimestamp(START_TIME) + seconds)).toMatchObject({
      state,
      leftTime,
      loopNum,
      leftTimeStr,
    });
  });

  it("is none for a loop without a length", () => {
    const still = { ...row, TimeType: ActTimeType.BEGIN_DURATION_LOOP, RunTime: 0, RestTime: 0 };
    expect(GetTimeCmpInfoWithCfg(still, getTimestamp(START_TIME) + 5).state).toBe(ActivityTimeState.none);
  });

  it("counts the day of registration as a new player's first day, and ends at midnight", () => {
    const created = new Date(2026, 11, 20, 23).getTime() / 1000;
    player.timeManger.CreateTime = created;
    const week = { ...row, TimeType: ActTimeType.SEVEN_DAY, RunTime: 7 * 1440 };
    const end = new Date(2026, 11, 27).getTime() / 1000;
    expect(GetTimeCmpInfoWithCfg(week, created).leftTime).toBe(end - created);
    expect(GetTimeCmpInfoWithCfg(week, created).leftTimeStr).toBe("i18n_1074(6)");
  });

  it("counts the days of a newer server from its own opening", () => {
    UserInfo.serverId = 12;
    player.UgcManager.serverOpenTime = getTimestamp("2026-12-01 15:30:00") * 1000;
    const third = { ...row, TimeType: ActTimeType.SERVER_BEGIN_LOOP, BeginTime: "3" };
    expect(GetTimeCmpInfoWithCfg(third).timeData.startTs).toBe(getTimestamp("2026-12-03 00:00:00"));
  });
});

it("returns the same object for an activity's times each time, and updates it on request", () => {
  const first = ActTimeData.createWithActConfig(row as Row);
  const movedRow = { ...row, BeginTime: "2026-12-24 10:00:00" } as Row;
  expect(ActTimeData.createWithActConfig(movedRow)).toBe(first);
  expect(first.startTs).toBe(getTimestamp(START_TIME));
  ActTimeData.createWithActConfig(movedRow, true);
  expect(first.startTs).toBe(getTimestamp(movedRow.BeginTime));
  ActTimeData.createWithTime(first.key, { endTs: 5 });
  expect(first).toMatchObject({ startTs: getTimestamp(movedRow.BeginTime), endTs: 5 });
});

const notifications: unknown[][] = [];
Notifier.listen(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, (...details: unknown[]) =>
  notifications.push(details),
);

describe("an activity", () => {
  class Test extends ActivityData {
    override activityType = "test";
    override onActOpenStateChange() {}
  }

  it("reports at the hourly check that it has opened or closed", () => {
    notifications.length = 0;
    const activity = new Test();
    activity.init();
    activity.initData();
    expect(activity.isOpen()).toBe(true);
    expect(activity.isOpened).toBe(true);
    TimeScheduler.init();
    clock.advance(3_600_000);
    scheduler.step(1);
    expect(notifications).toEqual([]);
    clock.advance(1000);
    expect(activity.isOpen()).toBe(false);
    expect(notifications).toEqual([]);
    scheduler.step(1);
    expect(notifications).toEqual([["test"]]);
    scheduler.unscheduleAll(TimeScheduler);
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    expect(notifications).toHaveLength(1);
  });

  it("follows its setting, whatever the time", () => {
    const activity = new Test();
    activity.gOpenId = 1;
    for (const [Value, isOpen] of [
      ["0", false],
      ["abc", false],
      ["2", true],
    ] as const) {
      publishTables({
        ...tables,
        GlobalConfigData: [{ ID: 1, Value }] as (typeof tables)["GlobalConfigData"],
      });
      expect(activity.isgOpen(), Value).toBe(isOpen);
    }
  });

  it("can consist of parts that open separately", () => {
    class Parts extends ActivityMultiData {
      override activityType = "test";
      override onActOpenStateChange() {}
    }
    notifications.length = 0;
    const activity = new Parts();
    activity.initData();
    expect([...activity.openMap]).toEqual([
      [999, true],
      [1000, false],
    ]);
    clock.advance(3_601_000);
    activity.checkActState();
    expect(notifications).toEqual([
      ["test", 999],
      ["test", 1000],
    ]);
  });
});

it("treats an activity without a manager as open", () => {
  expect(ActivityDataManager.isActOpenByActId(999)).toBe(true);
  ActivityDataManager.reqActManagerConfig("test", { isOpen: () => false });
  expect([999, 5].map((id) => ActivityDataManager.isActOpenByActId(id))).toEqual([false, true]);
});
