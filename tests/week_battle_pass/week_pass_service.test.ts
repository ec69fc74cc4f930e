import { afterEach, beforeEach, expect, it } from "vitest";
import { clock as device, fakeClock } from "#engine/clock";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { ask, createNewPlayer } from "../server/game/new_player";

const GEM = 11011001;
const TOKEN_COIN = 11011007;
const DAY_QUEST = 51001001;
const WEEK_QUEST = 51082001;
const MAIN_QUEST = 51010001;

let clock: ReturnType<typeof fakeClock>;
let player: Player;
beforeEach(() => {
  clock = fakeClock();
  player = createNewPlayer();
});
afterEach(() => clock.restore());

const pass = () => player.record.WeekBattlePassMgr;
const take = (track: "Free" | "Paid", CfgId: unknown) =>
  ask(player, `WeekBattlePassTake${track}Reward`, { CfgId });

function finish(TaskId: number) {
  const task = player.record.GameSimpleTaskManager.get(TaskId);
  if (task) task.count = 1_000_000;
  return ask(player, "TaskGetReward", { TaskId }).Code;
}

function buyPass() {
  give(player.record, [{ itemId: TOKEN_COIN, count: 10_000 }]);
  return ask(player, "GameTokenBuyProduct", { ProductId: "H5_P20551_WeekBP_68" }).Code;
}

it("gives a point for each claimed daily or weekly quest", () => {
  const scores = [DAY_QUEST, DAY_QUEST, WEEK_QUEST, MAIN_QUEST].map((quest) => [finish(quest), pass().Score]);
  expect(scores).toEqual([
    [0, 1],
    [1051, 1],
    [0, 2],
    [0, 2],
  ]);
});

it("rewards each step once, and gives the paid rewards only with the pass", () => {
  pass().Score = 3;
  expect([take("Free", 1), take("Free", 1).Code, take("Free", 3).Code]).toEqual([
    { Code: 0, Rewards: { [GEM]: 500 } },
    1051,
    1614,
  ]);
  expect([take("Paid", 1).Code, buyPass(), buyPass()]).toEqual([1614, 0, 502]);
  expect([take("Paid", 1), take("Paid", 1).Code]).toEqual([{ Code: 0, Rewards: { [GEM]: 1500 } }, 1051]);
  expect([take("Free", 27).Code, take("Free", "x").Code]).toEqual([3, 3]);
});

it("restarts each week, and mails unclaimed rewards", () => {
  const refresh = pass().NextRefreshTs;
  pass().Score = 3;
  buyPass();
  take("Free", 1);
  take("Paid", 1);
  clock.advance(refresh * 1000 - device.now() - 1000);
  ask(player, "RefreshChapter");
  expect([pass().Score, pass().IsPaid]).toEqual([3, 1]);
  clock.advance(1000);
  ask(player, "RefreshChapter");
  expect([pass().Score, pass().IsPaid, pass().FreeRewardMap.size, pass().PayRewardMap.size]).toEqual([
    0, 0, 0, 0,
  ]);
  expect(pass().NextRefreshTs - refresh).toBe(7 * 24 * 3600);
  const letter = player.record.MailMgr.Mails.values().at(-1)?.MailRewards.values();
  expect(
    letter?.map(({ ItemId, Count }) => [ItemId, Count]),
    "only the unclaimed second reward",
  ).toEqual([
    [GEM, 1500],
    [11014001, 4],
  ]);
});
