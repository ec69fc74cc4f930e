import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

/** Stage that unlocks the calendar and the quests for new players. */
const CALENDAR_STAGE_ID = 220101061;
const UNCLAIMED_MAIL_ID = 6;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  player = createNewPlayer();
});
afterEach(() => clock.restore());

const logInAfterDays = (days = 1) => {
  clock.shiftWallClock(days * TIME_ONE_DAY_MSEC);
  sendRequest(player, "Refresh_Activity_Data");
};

function unlockCalendar() {
  player.record.MaxProgress = CALENDAR_STAGE_ID;
  sendRequest(player, "Refresh_Activity_Data");
}

const getDayStates = (calendar: "LoginRewardRecord" | "LoginSignManager") =>
  player.record[calendar].Record.values().map(({ State }) => State);
const claim = () => sendRequest(player, "LoginRewardGet").Code;

it("has a present for each of the first seven days with a login", () => {
  logInAfterDays();
  expect(getDayStates("LoginRewardRecord")).toEqual([]);
  expect(claim()).toBe(Code.AlreadyClaimed);
  unlockCalendar();
  expect(getDayStates("LoginRewardRecord")).toEqual([1]);
  expect(claim()).toBe(Code.Ok);
  expect(claim()).toBe(Code.AlreadyClaimed);
  logInAfterDays(3);
  expect(getDayStates("LoginRewardRecord")).toEqual([2, 1]);
  logInAfterDays();
  const gems = player.record.BagManager.get(GEM_ID)?.Count ?? 0;
  // The second day brings a hero, and the third day gems.
  expect(claim()).toBe(Code.Ok);
  expect(player.record.GloopManager.get(19010004)?.Level).toBe(1);
  expect(player.record.BagManager.get(GEM_ID)?.Count).toBe(gems + 2000);
  for (let day = 4; day <= 7; day++) logInAfterDays();
  expect(getDayStates("LoginRewardRecord")).toEqual([2, 2, 2, 1, 1, 1, 1]);
  expect(getDayStates("LoginSignManager")).toEqual([]);
});

it("continues with a second calendar, which ends when everything is claimed", () => {
  unlockCalendar();
  for (let day = 2; day <= 8; day++) logInAfterDays();
  const calendar = player.record.LoginSignManager;
  expect(calendar.ActId).toBe(29);
  expect(getDayStates("LoginSignManager")).toEqual([1]);
  logInAfterDays();
  const claimSignIn = () => sendRequest(player, "LoginSignRewardGet");
  expect(claimSignIn()).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 2000, 11022009: 15 } });
  expect(claimSignIn().Code).toBe(Code.AlreadyClaimed);
  for (let day = 3; day <= 8; day++) logInAfterDays();
  expect(calendar.ActId).toBe(29);
  expect(getDayStates("LoginSignManager")).toEqual([2, 2, 1, 1, 1, 1, 1]);
  claimSignIn();
  logInAfterDays();
  expect(calendar.ActId).toBe(0);
  expect(getDayStates("LoginSignManager")).toEqual(Array(7).fill(2));
});

/** Returns the quests of the seven-day event. */
const getQuests = () =>
  player.record.GameSimpleTaskManager.values().filter(({ ID }) => ID > 51007000 && ID <= 51007070);
const openBox = (ID: unknown) => sendRequest(player, "Get_Seven_Task_Reward", { ID, itemId: 0 });

it("opens ten quests a day, including those of missed days", () => {
  expect(getQuests()).toHaveLength(0);
  unlockCalendar();
  const week = player.record.SevenTaskMgr;
  expect(getQuests().length).toBe(10);
  expect(week.Count).toBe(1);
  expect(week.EndTime).toEqual(Date.parse("2027-01-17") / 1000);
  logInAfterDays(4);
  expect(getQuests().length).toBe(50);
  expect(week.Count).toBe(5);
  getQuests()[1].count = 100;
  logInAfterDays(0);
  expect(week.Count).toBe(6);
  expect(openBox(1).Code).toBe(Code.BoxNotOpened);
});

it("opens each box once if there are enough points, and mails unclaimed rewards", () => {
  unlockCalendar();
  logInAfterDays(6);
  const week = player.record.SevenTaskMgr;
  for (const quest of getQuests().slice(0, 25)) quest.count = 1000;
  logInAfterDays(0);
  expect(week.Count).toBeGreaterThan(25);
  expect(openBox(1)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 2000 } });
  expect(openBox(1).Code).toBe(Code.AlreadyClaimed);
  expect(openBox(7).Code).toBe(Code.BoxNotOpened);
  expect(openBox(99).Code).toBe(Code.IllegalParameter);
  expect(openBox("x").Code).toBe(Code.IllegalParameter);
  logInAfterDays();
  const mail = player.record.MailMgr.Mails.values().find(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID);
  const rewards = mail?.MailRewards;
  expect(rewards?.get(11014001)?.Count).toBe(10);
  expect(rewards?.get(11070001)?.Count).toEqual(expect.any(Number));
  expect(rewards?.get(GEM_ID)?.Count, "gems of all boxes but the first").toBe(4200);
  expect(getQuests().length).toBe(0);
  expect(openBox(2).Code).toBe(Code.JustEnded);
  const next = player.record.ActivityManager.SevenTaskMgrActs.get(20);
  expect(next?.Count).toBe(1);
  expect((next?.EndTime ?? 0) - week.EndTime).toEqual((7 * TIME_ONE_DAY_MSEC) / 1000);
});
