import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { settle } from "#server/game/contests/run_championship";
import { parseDateMs } from "#server/game/days";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle as settleAll } from "#server/game/settle";
import { createFighter } from "../battle/fighter";
import { sendRequest } from "../server/game/new_player";

/** Start of a season, at 5 am. It ends at midnight, and the next one starts 72 hours after this one. */
const SEASON_START = "2026-12-25 05:00:00";
const getTimeAfter = (hours: number) => parseDateMs(SEASON_START) + hours * 3_600_000;
const setHour = (hours: number) => void vi.spyOn(clock, "now").mockReturnValue(getTimeAfter(hours));

const GLOOP_ID = 19010001;
const FIRST_STRETCH_ID = 350101001;
const SECOND_STRETCH_ID = 350101002;
/** ID of a task that counts defeated monsters. */
const KILL_QUEST_ID = 51001002;

let player: Player;

beforeEach(() => {
  vi.restoreAllMocks();
  setHour(1);
  player = createFighter(1e7);
  player.record.MaxProgress = 220301011;
  player.record.UgcManager.serverOpenTime = getTimeAfter(-48);
  settle(player);
});

type Entry = [score: number, at: number, id: number, ...unknown[]];
const getRanks = () =>
  Object.values(toSnapshot(sendRequest(player, "Get_Champion_rank").RankInfo as Uint8Array)) as Entry[];
const getOwnIndex = () => getRanks().findIndex(([, , id]) => id === player.id);
const enterRace = (GloopIds: unknown = [GLOOP_ID]) => sendRequest(player, "EnterChampionMatch", { GloopIds });
const claimReward = () => sendRequest(player, "Get_Champion_Rewards", { RewardType: 1 });
const getChampionshipMails = () => player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === 6);

/** Reports the result of a stretch (one stage of the race) as the client does, some seconds later. */
function reportStretch(stage: number, result: number, distance: number, seconds = 5) {
  vi.spyOn(clock, "now").mockReturnValue(clock.now() + 1000 * seconds);
  return sendRequest(player, "CheckChampionFightResult", {}, [result, stage, distance, 3, new Uint8Array()]);
}

it("a race leads from stretch to stretch, and the distance of the last gloop counts", () => {
  expect(getRanks().length).toBe(31);
  expect(getOwnIndex()).toBe(30);
  expect(enterRace()).toMatchObject({ GloopIds: [GLOOP_ID], Score: 0 });
  expect(reportStretch(FIRST_STRETCH_ID, 1, 10)).toMatchObject({
    Pass: 1,
    NextId: SECOND_STRETCH_ID,
    CurrScore: 20,
  });
  // The response was lost with the connection, so the client reports again.
  expect(reportStretch(FIRST_STRETCH_ID, 1, 10)).toMatchObject({
    Pass: 1,
    NextId: SECOND_STRETCH_ID,
    CurrScore: 20,
  });
  expect(reportStretch(SECOND_STRETCH_ID, 2, 6)).toMatchObject({ Pass: 0, NextId: 0, CurrScore: 28 });
  expect(player.record.ChampionMgr).toMatchObject({ Score: 28, MaxScore: 28 });
  expect(player.record.GameSimpleTaskManager.get(KILL_QUEST_ID)?.count).toBe(6);
  expect(getRanks()[getOwnIndex()][0]).toBe(28);
  // The next race begins where this one ended, and can't lower the score.
  enterRace();
  expect(reportStretch(SECOND_STRETCH_ID, 2, 3)).toMatchObject({ CurrScore: 28 });
});

it.each([
  ["a report without a race", () => reportStretch(FIRST_STRETCH_ID, 1, 10)],
  ["a report of another stretch", () => [enterRace(), reportStretch(SECOND_STRETCH_ID, 1, 10)][1]],
  ["a gloop that the player doesn't own", () => enterRace([19010002345])],
  ["more gloops than the division has slots", () => enterRace([GLOOP_ID, 1, 2, 3])],
  ["a race without gloops", () => enterRace([])],
  ["a reward in mid-season", claimReward],
])("refuses %s", (_, request) => {
  expect((request() as { Code?: number }).Code).toBeGreaterThan(0);
  expect(player.record.ChampionMgr.Score).toBe(0);
});

it.each([
  ["strong enough", 1e7, 1e7, 5, true],
  ["faster than any runner can be", 1e7, 1e7, 2, false],
  ["too weak", 3000, 3000, 60, false],
  ["too weak to win, but hard to defeat", 1, 1e7, 600, false],
])(
  "judges a victory by the runner's strength and time: the runner is %s",
  (_, attack, health, seconds, isBelieved) => {
    player.record.AttackProp.Level = attack;
    player.record.HpProp.Level = health;
    settleAll(player);
    enterRace();
    expect(reportStretch(FIRST_STRETCH_ID, 1, 10, seconds)).toMatchObject({
      Pass: Number(isBelieved),
      NextId: isBelieved ? SECOND_STRETCH_ID : 0,
    });
  },
);

it("the other players' scores rise during the season, but not after it", () => {
  const getBestScore = () => getRanks()[0][0];
  enterRace();
  reportStretch(FIRST_STRETCH_ID, 1, 10);
  const scores = [1, 8, 18.9, 20, 60].map((hour) => {
    setHour(hour);
    return getBestScore();
  });
  expect(scores).toEqual([...scores].sort((a, b) => a - b));
  expect(scores[0]).toBeLessThan(scores[2]);
  expect(scores[3]).toBe(scores[4]);
});

it("between the seasons, players who didn't take part get no reward and see no badge", () => {
  setHour(20);
  expect(getRanks()).toEqual([]);
  expect(claimReward().Code).toBe(Code.JustEnded);
  expect(player.record.ChampionMgr.RewardStatus.get(1)).toBe(1);
  setHour(73);
  settle(player);
  expect(getChampionshipMails().length).toBe(0);
  expect(player.record.ChampionMgr.RewardStatus.get(1)).toBe(0);
});

it("grants the reward for a rank once, between the seasons", () => {
  enterRace();
  reportStretch(FIRST_STRETCH_ID, 1, 10);
  setHour(20);
  // The last prize is for rank 50, but a crowded division has more players.
  if (player.serverState.runs) player.serverState.runs.now.place = 51;
  const gems = player.record.BagManager.get(GEM_ID)?.Count ?? 0;
  expect(claimReward()).toMatchObject({ Code: Code.Ok, RewardType: 1 });
  expect(player.record.BagManager.get(GEM_ID)?.Count).toBe(gems + 50);
  expect(claimReward().Code).toBe(Code.AlreadyClaimed);
  setHour(73);
  settle(player);
  expect(getChampionshipMails().length).toBe(0);
  expect(player.record.ChampionMgr.Score).toBe(0);
});

it("mails unclaimed rewards, and promotes the best players", () => {
  enterRace();
  for (let stage = FIRST_STRETCH_ID; stage < FIRST_STRETCH_ID + 6; stage++) reportStretch(stage, 1, 10);
  expect(getOwnIndex()).toBe(0);
  const { Version } = player.record.ChampionMgr;
  setHour(73);
  settle(player);
  expect(getChampionshipMails()).toHaveLength(1);
  expect(player.record.ChampionMgr).toMatchObject({ SegmentId: 2, Score: 0, Version: Version + 1 });
  settle(player);
  expect(getChampionshipMails()).toHaveLength(1);
});
