import { afterEach, beforeEach, expect, it } from "vitest";
import { clock as device, installFakeClock } from "#engine/clock";
import { give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const DAY_QUEST_ID = 51001001;
const WEEK_QUEST_ID = 51082001;
const MAIN_QUEST_ID = 51010001;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock();
  player = createNewPlayer();
});
afterEach(() => clock.restore());

const getWeekPass = () => player.record.WeekBattlePassMgr;
const claimReward = (track: "Free" | "Paid", CfgId: unknown) =>
  sendRequest(player, `WeekBattlePassTake${track}Reward`, { CfgId });

function completeTask(TaskId: number) {
  const task = player.record.GameSimpleTaskManager.get(TaskId);
  if (task) task.count = 1_000_000;
  return sendRequest(player, "TaskGetReward", { TaskId }).Code;
}

function buyPass() {
  give(player.record, [{ itemId: TOKEN_COIN_ID, count: 10_000 }]);
  return sendRequest(player, "GameTokenBuyProduct", { ProductId: "H5_P20551_WeekBP_68" }).Code;
}

it("gives a point for each claimed daily or weekly quest", () => {
  const scores = [DAY_QUEST_ID, DAY_QUEST_ID, WEEK_QUEST_ID, MAIN_QUEST_ID].map((quest) => [
    completeTask(quest),
    getWeekPass().Score,
  ]);
  expect(scores).toEqual([
    [Code.Ok, 1],
    [Code.AlreadyClaimed, 1],
    [Code.Ok, 2],
    [Code.Ok, 2],
  ]);
});

it("rewards each step once, and gives the paid rewards only with the pass", () => {
  getWeekPass().Score = 3;
  expect(claimReward("Free", 1)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 500 } });
  expect(claimReward("Free", 1).Code).toBe(Code.AlreadyClaimed);
  expect(claimReward("Free", 3).Code).toBe(Code.JustEnded);
  expect(claimReward("Paid", 1).Code).toBe(Code.JustEnded);
  expect(buyPass()).toBe(Code.Ok);
  expect(buyPass()).toBe(Code.SoldOut);
  expect(claimReward("Paid", 1)).toEqual({ Code: Code.Ok, Rewards: { [GEM_ID]: 1500 } });
  expect(claimReward("Paid", 1).Code).toBe(Code.AlreadyClaimed);
  expect(claimReward("Free", 27).Code).toBe(Code.IllegalParameter);
  expect(claimReward("Free", "x").Code).toBe(Code.IllegalParameter);
});

it("restarts each week, and mails unclaimed rewards", () => {
  const refresh = getWeekPass().NextRefreshTs;
  getWeekPass().Score = 3;
  buyPass();
  claimReward("Free", 1);
  claimReward("Paid", 1);
  clock.advance(refresh * 1000 - device.now() - 1000);
  sendRequest(player, "RefreshChapter");
  expect(getWeekPass().Score).toBe(3);
  expect(getWeekPass().IsPaid).toBe(1);
  clock.advance(1000);
  sendRequest(player, "RefreshChapter");
  expect(getWeekPass().Score).toBe(0);
  expect(getWeekPass().IsPaid).toBe(0);
  expect(getWeekPass().FreeRewardMap.size).toBe(0);
  expect(getWeekPass().PayRewardMap.size).toBe(0);
  expect(getWeekPass().NextRefreshTs - refresh).toBe(7 * 24 * 3600);
  const mail = player.record.MailMgr.Mails.values().at(-1)?.MailRewards.values();
  expect(
    mail?.map(({ ItemId, Count }) => [ItemId, Count]),
    "only the unclaimed second reward",
  ).toEqual([
    [GEM_ID, 1500],
    [11014001, 4],
  ]);
});
