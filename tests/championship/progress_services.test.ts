import { readFileSync } from "node:fs";
import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { keenProgress } from "#server/game/contests/progress_champion";
import { parseDateMs } from "#server/game/days";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { tables } from "#server/game/tables";
import { createFighter } from "../battle/fighter";
import { sendRequest } from "../server/game/new_player";

/** Start of the first round on servers 1 to 5. Each round takes 70 hours, and the break after it two. */
const ROUND_START = "2026-12-21 00:00:00";
const setHour = (hours: number) =>
  void vi.spyOn(clock, "now").mockReturnValue(parseDateMs(ROUND_START) + hours * 3_600_000);

let player: Player;

beforeEach(() => {
  vi.restoreAllMocks();
  setHour(2);
  player = createFighter(3000);
  player.record.MaxProgress = 220103015;
  settle(player);
});

type Entry = [score: number, at: number, id: number, ...unknown[]];
const getRanks = (racer = player) =>
  Object.values(
    toSnapshot(sendRequest(racer, "ProgressChampionGetRankList").RankInfo as Uint8Array),
  ) as Entry[];
const getOwnIndex = () => getRanks().findIndex(([, , id]) => id === player.id);
const claimReward = () => sendRequest(player, "ProgressChampionGetRewards").Code;
const getChampionshipMails = () =>
  player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === 146);
const getEvent = () => player.record.ProgressChampionMgr;

it("simulated players advance along the main line, where the player can overtake them", () => {
  expect(getEvent()).toMatchObject({ EventId: 1, Version: 1, SegmentId: 1001 });
  expect(getRanks()).toHaveLength(31);
  const before = getOwnIndex();
  expect(before).toBeGreaterThan(0);
  expect(before).toBeLessThan(30);
  setHour(40);
  expect(getOwnIndex()).toBe(30);
  player.record.MaxProgress = 220501011;
  settle(player);
  expect(getOwnIndex()).toBe(0);
  expect(getRanks()[0][0]).toBe(220501011);
});

/*
 * Stages of simulated players at the beginning and the end of a round, when they had played for 18 days.
 */
it.each([
  ["a casual player in the lower half", 220702015, 220703025, 16, 25],
  ["a keen player in the upper half", 220703055, 220704085, 6, 15],
  ["a player who buys packs near the top", 220705025, 220705105, 1, 5],
  ["somebody far behind ahead of others", 220401015, 220402015, 20, 30],
  ["somebody far ahead behind others", 220901015, 220901015, 2, 10],
])("ranks %s", (_, begin, end, best, worst) => {
  setHour(9);
  const racer = createPlayer(player.players, 9);
  racer.record.timeManger.CreateTime -= 18 * TIME_ONE_DAY_SEC;
  racer.record.MaxProgress = begin;
  settle(racer);
  setHour(69);
  racer.record.MaxProgress = end;
  settle(racer);
  const rank = 1 + getRanks(racer).findIndex(([, , id]) => id === racer.id);
  expect(rank).toBeGreaterThanOrEqual(best);
  expect(rank).toBeLessThanOrEqual(worst);
});

it("lets rivals advance as keen players do in the simulation", () => {
  const [days, levels] = ["keen ", "main line "].map((title) => {
    const [row = ""] = readFileSync("docs/growth.md", "utf8").match(new RegExp(`\\| ${title}.*`)) ?? [];
    return (row.match(/\d+/g) ?? []).map(Number);
  });
  expect(keenProgress.slice(1, -1).map(([day]) => day + 0.5)).toEqual(days);
  // Within a twentieth.
  for (const [i, [, stages]] of keenProgress.slice(1, -1).entries())
    expect(stages / (5 * levels[i])).toBeCloseTo(1, 1);
});

it("leaves out players of the general ranking, which shows them at another stage", () => {
  const { RankInfo } = sendRequest(player, "Get_progress_rank");
  const listed = Object.values(toSnapshot(RankInfo as Uint8Array)).map((row) => {
    const entry = new GameEntity.ProgressRankInfo();
    entry.MsgReadFromBuffer(row as never);
    return entry.Uid;
  });
  expect(listed.length).toBeGreaterThan(99);
  const racerIds = getRanks().map(([, , id]) => id);
  expect(racerIds.filter((id) => id !== player.id && listed.includes(id))).toEqual([]);
});

it("known rivals are about where they were when the next round begins", () => {
  player.record.timeManger.CreateTime -= 40 * TIME_ONE_DAY_SEC;
  player.record.MaxProgress = 220707015;
  setHour(73);
  settle(player);
  setHour(142);
  const before = new Map(getRanks().map(([score, , id]) => [id, score]));
  setHour(145);
  settle(player);
  const stageIds = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).map(({ ID }) => ID);
  const steps = getRanks().flatMap(([score, , id]) => {
    const formerScore = before.get(id);
    return formerScore ? stageIds.indexOf(score) - stageIds.indexOf(formerScore) : [];
  });
  expect(steps.length).toBeGreaterThan(5);
  // The next division has faster rivals, so they may gain some levels of five stages.
  expect(Math.min(...steps)).toBeGreaterThanOrEqual(0);
  expect(Math.max(...steps)).toBeLessThan(75);
});

it("progress after the end of a round doesn't count for it", () => {
  setHour(71);
  const rankIndex = getOwnIndex();
  player.record.MaxProgress = 220301011;
  settle(player);
  expect(getOwnIndex()).toBe(rankIndex);
});

it("grants the reward once, in the break after the round", () => {
  expect(claimReward()).toBe(Code.JustEnded);
  setHour(71);
  expect(claimReward()).toBe(Code.Ok);
  expect(claimReward()).toBe(Code.AlreadyClaimed);
  expect(getEvent().RewardStatus).toBe(1);
  setHour(73);
  settle(player);
  expect(getChampionshipMails().length).toBe(0);
  expect(getEvent().Version).toBe(2);
  expect(getEvent().RewardStatus).toBe(0);
});

it("mails unclaimed rewards, promotes the best players, and starts with the first round again after the last", () => {
  player.record.MaxProgress = 220301011;
  settle(player);
  setHour(73);
  settle(player);
  expect(getChampionshipMails().length).toBe(1);
  expect(getEvent().Version).toBe(2);
  expect(getEvent().SegmentId).toBe(1002);
  // The clock was a day ahead, and is set back.
  setHour(49);
  settle(player);
  expect(getChampionshipMails().length).toBe(1);
  expect(getEvent().Version).toBe(2);
  setHour(24 * 20);
  settle(player);
  settle(player);
  // The first mail has expired by now.
  expect(getChampionshipMails().length).toBe(1);
  expect(getEvent().Version).toBe(3);
  // Nobody joins during the break, because there is nothing left to win.
  setHour(24 * 12 * 20 + 71);
  settle(player);
  expect(getEvent().Version).toBe(3);
  setHour(24 * 12 * 20 + 73);
  settle(player);
  expect(getChampionshipMails().length).toBe(1);
  expect(getEvent().Version).toBe(2);
});

/** Adds a player of the same age to the same world, with this progress on the main line. */
function createRival(stage: number) {
  const other = createPlayer(player.players, 9);
  other.record.timeManger.CreateTime = player.record.timeManger.CreateTime;
  other.record.MaxProgress = stage;
  settle(other);
  return other;
}

it("a player who joins late enters the same ranking as the others, at the rank of their progress", () => {
  setHour(50);
  // This player has as much progress as the middle of the ranking.
  const other = createRival(getRanks()[15][0]);
  expect(getRanks()).toHaveLength(32);
  const theirs = getRanks(other);
  expect(theirs.map(([, , id]) => id)).toEqual(getRanks().map(([, , id]) => id));
  const index = theirs.findIndex(([, , id]) => id === 9);
  expect(index).toBeGreaterThan(5);
  expect(index).toBeLessThan(25);
});

it("a player who returns later gets the rank that they had at the end", () => {
  const other = createRival(220103015);
  other.record.MaxProgress = 220601011;
  settle(other);
  player.record.MaxProgress = 220501011;
  settle(player);
  expect(getOwnIndex()).toBe(1);
  setHour(73);
  settle(other);
  setHour(200);
  settle(other);
  settle(player);
  const second = tables.ProgressChampionRewardsConfigData.getOne(102);
  const [mail] = getChampionshipMails();
  expect(mail.MailRewards.values().map(({ ItemId: itemId, Count: count }) => ({ itemId, count }))).toEqual(
    parseItems(second?.Items ?? "").sort((a, b) => a.itemId - b.itemId),
  );
});
