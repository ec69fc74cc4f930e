import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { give } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { HERO_TICKET_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const NEWCOMER_POOL_ID = 9999;
const DATED_POOL_ID = 1181;
const PRIZES_PER_BOX = 229;
/** Quest that is completed with 20 draws in a player's first week. */
const WEEK_QUEST_ID = 51074002;

let player: Player;
beforeEach(() => {
  seedRandom(5);
  // The pool with fixed dates ends with the year 2030.
  vi.spyOn(clock, "now").mockReturnValue(parseDateMs("2026-12-01 12:00:00"));
  player = createNewPlayer();
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  give(player.record, [{ itemId: HERO_TICKET_ID, count: 2000 }]);
  return () => {
    seedRandom();
    vi.restoreAllMocks();
  };
});

const requestState = () => sendRequest(player, "GloopDrawMainInfo");
const draw = (poolId: number, drawCnt: number) => sendRequest(player, "GloopDrawCard", { poolId, drawCnt });
const getBox = (poolId: number) => player.record.GameGloopDrawManager.get(poolId);
const countTickets = () => player.record.BagManager.get(HERO_TICKET_ID)?.Count ?? 0;

it("has a pool for new players, and the one with fixed dates after their first seven days", () => {
  requestState();
  expect(player.record.GameGloopDrawManager.keys()).toEqual([`${NEWCOMER_POOL_ID}`]);
  const now = clock.now();
  vi.spyOn(clock, "now").mockImplementation(() => now + 8 * TIME_ONE_DAY_MSEC);
  expect(draw(NEWCOMER_POOL_ID, 1).Code).toBe(Code.JustEnded);
  requestState();
  expect(tables.HeroDrawData.getField(getBox(DATED_POOL_ID)?.CardPoolIndex ?? 0, "timeType")).toBe(1);
  expect(draw(DATED_POOL_ID, 1).Code).toBe(Code.Ok);
  expect(draw(DATED_POOL_ID, 2).Code).toBe(Code.IllegalParameter);
  expect(draw(1171, 1).Code).toBe(Code.JustEnded);
});

it("grants each special prize within its maximum number of draws", () => {
  requestState();
  const great = tables.HeroDrawProbData.getPoolData(NEWCOMER_POOL_ID)?.filter(({ special }) => special) ?? [];
  for (let drawn = 10; drawn <= 60; drawn += 10) {
    const { ItemData } = draw(NEWCOMER_POOL_ID, 10);
    expect(ItemData).toHaveLength(10);
    for (const { ID, limit } of great)
      if (limit <= drawn) expect(getBox(NEWCOMER_POOL_ID)?.RewardsIndex.get(ID)).toBe(1);
  }
  expect(player.record.GameSimpleTaskManager.get(WEEK_QUEST_ID)?.count).toBe(20);
});

it("refills the prizes a limited number of times once all are drawn, and takes no tickets for missing ones", () => {
  requestState();
  const before = countTickets();
  let boxes = 0;
  let response = draw(NEWCOMER_POOL_ID, 10);
  for (; response.Code === 0; response = draw(NEWCOMER_POOL_ID, 10)) boxes += response.BoxData.length;
  const box = getBox(NEWCOMER_POOL_ID);
  expect(response.Code).toBe(Code.Locked);
  expect(box?.resetCount).toBe(4);
  expect(before - countTickets()).toEqual(4 * PRIZES_PER_BOX);
  expect(boxes).toBeGreaterThan(0);
  expect(player.record.GloopManager.keys().length).toBeGreaterThan(3);
});

it("changes the prizes every four weeks, offers all of them again, and starts over after the last set", () => {
  const setDate = (date: string) => void vi.spyOn(clock, "now").mockReturnValue(parseDateMs(date));
  setDate("2026-12-28 12:00:00");
  const born = parseDateMs("2026-12-01 12:00:00");
  player.record.timeManger.CreateTime = born / 1000;
  player.record.UgcManager.serverOpenTime = born;
  // What a player has drawn since the server opened. The prizes have been refilled four times.
  const old = Object.assign(new GameEntity.GameGloopDraw(), { CardPoolIndex: DATED_POOL_ID, resetCount: 4 });
  player.record.GameGloopDrawManager.add(DATED_POOL_ID, old);
  requestState();
  expect(getBox(DATED_POOL_ID)?.resetCount).toBe(4);

  const boards = ["2026-12-29", "2027-01-26", "2028-05-17", "2029-08-01"].map((date) => {
    setDate(`${date} 12:00:00`);
    // The client may still show the previous prizes, so the first draw is refused.
    expect(draw(DATED_POOL_ID, 1).Code).toBe(Code.Locked);
    requestState();
    expect(draw(DATED_POOL_ID, 1).Code).toBe(Code.Ok);
    expect(getBox(DATED_POOL_ID)).toMatchObject({ resetCount: 0, DrawCnt: 1 });
    return getBox(DATED_POOL_ID)?.CardPoolIndex;
  });
  expect(boards).toEqual([1001, 1011, DATED_POOL_ID, 1141]);
});
