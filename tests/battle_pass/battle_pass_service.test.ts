import { afterEach, beforeEach, expect, it } from "vitest";
import { clock, installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { countItem, give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { startDayIfDue } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PASS_EXPERIENCE_ID } from "../support/items";

const FREE_TRACK = 1;
const ADVANCED_TRACK = 2;
const SENIOR_TRACK = 3;
const UNCLAIMED_MAIL_ID = 6;
/** Reward for experience after the last level, and the free one for the last level. */
const EXTRA_REWARD_ID = 12000110;
const LAST_LEVEL_REWARD_ID = 12000113;
/** A weekly task: log in on five days. */
const WEEK_TASK_ID = 51013001;

let player: Player;
let time: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  time = installFakeClock(Date.parse("2026-12-20T12:00:00"));
  player = createNewPlayer();
  give(player.record, [{ itemId: TOKEN_COIN_ID, count: 100_000 }]);
});
afterEach(() => time.restore());

const getPassRecord = () => player.record.BattlePassMgr;
const getProgress = () => {
  const [experience] = getPassRecord().Exps.values();
  return [experience.ID, experience.Level, experience.Count];
};
const claimReward = (ID: unknown, Type: unknown, ItemId?: unknown) =>
  sendRequest(player, "Get_Battle_pass_Rewards", { ID, Type, ItemId });
const buy = (name: string) =>
  sendRequest(player, "GameTokenBuyProduct", { ProductId: `H5_P20551_${name}` }).Code;
const updateSeason = () => sendRequest(player, "AfterLogin");
function addExperience(count: number) {
  give(player.record, [{ itemId: PASS_EXPERIENCE_ID, count }]);
  updateSeason();
}

it("starts the current season, and counts the experience items of any season in it", () => {
  expect(getPassRecord().BattlePassId).toBe(12);
  expect(getProgress()).toEqual([11110012, 1, 0]);
  expect(getPassRecord().StartTime).toEqual(Date.parse("2026-12-20T04:00:00"));
  expect(getPassRecord().EndTime - getPassRecord().StartTime).toEqual(30 * TIME_ONE_DAY_MSEC);
  addExperience(45);
  expect(getProgress()).toEqual([11110012, 3, 5]);
  expect(countItem(player.record, PASS_EXPERIENCE_ID)).toBe(0);
  addExperience(20 * 27 + 30);
  expect(getProgress()).toEqual([11110012, 30, 35]);
});

it("grants each reward once, and only to players with its level and its pass", () => {
  expect(claimReward(1201, FREE_TRACK)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 200 } });
  expect(claimReward(1201, FREE_TRACK).Code).toBe(Code.AlreadyClaimed);
  expect(claimReward(1202, FREE_TRACK).Code).toBe(Code.Locked);
  expect(claimReward(1201, ADVANCED_TRACK).Code).toBe(Code.Locked);
  // Refuses a row of another season, a track that doesn't exist, a value that isn't a number, and a negative
  // track.
  expect(claimReward(1101, FREE_TRACK).Code).toBe(Code.JustEnded);
  expect(claimReward(1201, 4).Code).toBe(Code.IllegalParameter);
  expect(claimReward("x", FREE_TRACK).Code).toBe(Code.IllegalParameter);
  expect(claimReward(1201, -1).Code).toBe(Code.IllegalParameter);
  expect(buy("BP12")).toBe(Code.Ok);
  expect(getProgress()).toEqual([11110012, 11, 0]);
  // The first reward is a box. Choosing an item that isn't in it is refused, and costs nothing.
  expect(claimReward(1201, ADVANCED_TRACK, GEM_ID).Code).toBe(Code.BoxNotOpened);
  expect(claimReward(1201, ADVANCED_TRACK, 11061008).Code).toBe(Code.Ok);
  // The reward is five boxes. The choice opens one of them.
  expect(claimReward(1210, ADVANCED_TRACK, 11062002).Rewards).toEqual({ 11062002: 10, 12000115: 4 });
  expect(claimReward(1201, SENIOR_TRACK).Code).toBe(Code.Locked);
  expect(buy("BP121")).toBe(Code.Ok);
  expect(claimReward(1201, SENIOR_TRACK).Code).toBe(Code.Ok);
  expect(getProgress()).toEqual([11110012, 11, 0]);
  expect(getPassRecord().BattlePassItems.get(1201)).toMatchObject({ Normal: 1, Advanced: 1, Superior: 1 });
});

it("grants extra rewards for experience after the last level, up to a maximum", () => {
  const claimExtraReward = () => sendRequest(player, "Get_Battle_pass_Extra_Rewards").Code;
  addExperience(20 * 29 + 19);
  expect(claimExtraReward()).toBe(Code.NotServed);
  addExperience(21);
  expect(claimExtraReward()).toBe(Code.Ok);
  expect(getProgress()).toEqual([11110012, 30, 20]);
  expect(getPassRecord().extraCount).toBe(1);
  getPassRecord().extraCount = 50;
  expect(claimExtraReward()).toBe(Code.AlreadyClaimed);
});

it("mails unclaimed rewards at the end of the season, including those after the last level", () => {
  addExperience(20 * 29 + 3 * 20);
  for (let level = 1; level < 30; level++) claimReward(1200 + level, FREE_TRACK);
  expect(sendRequest(player, "Get_Battle_pass_Extra_Rewards").Code).toBe(Code.Ok);
  time.advance(31 * TIME_ONE_DAY_MSEC);
  updateSeason();
  const mail = player.record.MailMgr.Mails.values().find(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID);
  const mailedItems = mail?.MailRewards.values().map(({ ItemId, Count }) => ({ ItemId, Count }));
  expect(mailedItems).toEqual([
    { ItemId: EXTRA_REWARD_ID, Count: 2 },
    { ItemId: LAST_LEVEL_REWARD_ID, Count: 1 },
  ]);
});

it("starts the next season early for players who have completed the current one", () => {
  const requestNextSeason = () => sendRequest(player, "Refresh_Battle_Pass").Code;
  addExperience(20 * 29);
  expect(requestNextSeason()).toBe(Code.NotServed);
  time.advance(13 * TIME_ONE_DAY_MSEC);
  claimReward(1201, FREE_TRACK);
  expect(requestNextSeason()).toBe(Code.Ok);
  expect(getPassRecord().BattlePassId).toBe(13);
  expect(getProgress()).toEqual([11110013, 1, 0]);
  expect(getPassRecord().BattlePassItems.size).toBe(0);
  expect(requestNextSeason()).toBe(Code.NotServed);
  claimReward(1301, FREE_TRACK);
  getPassRecord().extraCount = 1;
  time.advance(31 * TIME_ONE_DAY_MSEC);
  updateSeason();
  expect(getPassRecord().BattlePassId).toBe(14);
  expect(getPassRecord().extraCount).toBe(0);
  // Nothing is mailed, because the player had claimed everything.
  expect(player.record.MailMgr.Mails.values().map(({ ConfId }) => ConfId)).not.toContain(UNCLAIMED_MAIL_ID);
});

it("continues a season until there is another theme, and returns to the first theme after the last", () => {
  time.advance(300 * TIME_ONE_DAY_MSEC);
  updateSeason();
  expect(getPassRecord().BattlePassId).toBe(2);
  addExperience(20);
  const now = Date.parse("2026-12-20T12:00:00") + 300 * TIME_ONE_DAY_MSEC;
  getPassRecord().EndTime = now;
  updateSeason();
  expect(getPassRecord().BattlePassId).toBe(2);
  expect(getProgress()[1]).toBe(2);
  expect(getPassRecord().EndTime).toBeGreaterThan(now);

  // When the theme returns, its pass is for sale again.
  expect(buy("BP02")).toBe(Code.Ok);
  expect(buy("BP02")).toBe(Code.SoldOut);
  expect(countItem(player.record, 11091002)).toBe(1);
  time.advance(607 * TIME_ONE_DAY_MSEC);
  updateSeason();
  expect(getPassRecord().BattlePassId).toBe(2);
  expect(getProgress()[1]).toBe(1);
  expect(countItem(player.record, 11091002)).toBe(0);
  expect(buy("BP02")).toBe(Code.Ok);
});

it.each([
  ["a day", TIME_ONE_DAY_MSEC],
  ["a moment", 0],
])("unlocks the season that is current at payment, not the one that ended %s before", (_name, late) => {
  time.advance(getPassRecord().EndTime - TIME_ONE_SEC - clock.now());
  updateSeason();
  time.advance(TIME_ONE_SEC + late);
  expect(buy("BP121")).toBe(Code.Ok);
  expect(buy("BP121")).toBe(Code.SoldOut);
  expect(getPassRecord().BattlePassId).toBe(13);
  expect(countItem(player.record, 11091112)).toBe(0);
  expect(countItem(player.record, 11091113)).toBe(1);
  expect(claimReward(1301, SENIOR_TRACK).Code).toBe(Code.Ok);
});

it("offers daily tasks, and weekly ones for players with a pass", () => {
  const findWeekTask = () => player.record.GameSimpleTaskManager.get(WEEK_TASK_ID);
  for (let day = 0; day < 5; day++) {
    // The first of these days is a Monday, so all five are in the same week.
    time.advance(TIME_ONE_DAY_MSEC);
    startDayIfDue(player);
  }
  expect(findWeekTask()?.count).toBe(5);
  expect(player.record.timeManger.battlePassDayTaskTime).toEqual(Date.parse("2026-12-26T04:00:00") / 1000);
  const claim = () => sendRequest(player, "TaskGetReward", { TaskId: WEEK_TASK_ID }).Code;
  expect(claim()).toBe(Code.QuestNotDone);
  expect(sendRequest(player, "TasksGetReward", { TaskIds: `${WEEK_TASK_ID}` }).Code).toBe(Code.QuestNotDone);
  buy("BP12");
  expect(claim()).toBe(Code.Ok);
  expect(getProgress()).toEqual([11110012, 12, 0]);
});
