import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { getOrCreateStack, pay } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PACT_SCROLL_ID, RING_DUST_ID } from "../support/items";

const STAGE_POINTS_ID = 11190112;
const QUEST_POINTS_ID = 11190113;
const RESULTS_MAIL_ID = 13;
const UNCLAIMED_MAIL_ID = 6;
/** Start of the second season. */
const SEASON_START_MS = new Date(2027, 0, 4).getTime();

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock(SEASON_START_MS + TIME_ONE_HOUR_MSEC);
  player = createNewPlayer();
  player.record.MaxProgress = 220102101;
  player.record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
  advanceClock(0);
});
afterEach(() => clock.restore());

function advanceClock(time: number) {
  clock.shiftWallClock(time);
  sendRequest(player, "Refresh_Activity_Data");
}

function spendItem(itemId: number, count: number) {
  getOrCreateStack(player.record, itemId).Count = count;
  pay(player.record, [{ itemId, count }]);
  advanceClock(0);
}

const countPoints = (item: number) => player.record.BagManager.get(item)?.Count ?? 0;
const getMailIds = () => player.record.MailMgr.Mails.values().map(({ ConfId }) => ConfId);
const isOpen = (quest: number) => player.record.GameSimpleTaskManager.get(quest) !== undefined;

it("gives points only for spending the items that the current stage names", () => {
  expect(sendRequest(player, "GetAdventurerInfo")).toMatchObject({
    Code: Code.Ok,
    ActId: 2,
    StartTime: SEASON_START_MS / 1000,
  });
  spendItem(PACT_SCROLL_ID, 7);
  spendItem(PACT_SCROLL_ID, 3);
  spendItem(RING_DUST_ID, 5);
  expect(countPoints(STAGE_POINTS_ID)).toBe(2);
  advanceClock(2 * TIME_ONE_DAY_MSEC);
  spendItem(RING_DUST_ID, 5);
  spendItem(PACT_SCROLL_ID, 10);
  expect(countPoints(STAGE_POINTS_ID)).toBe(52);
});

it("opens a day's quests only on that day, and mails unclaimed rewards", () => {
  const today = 51067001;
  const tomorrow = 51067101;
  expect(isOpen(today)).toBe(true);
  expect(isOpen(tomorrow)).toBe(false);
  advanceClock(TIME_ONE_DAY_MSEC);
  expect(isOpen(today)).toBe(false);
  expect(isOpen(tomorrow)).toBe(true);
  expect(getMailIds().includes(UNCLAIMED_MAIL_ID)).toBe(true);
  expect(sendRequest(player, "TaskGetReward", { TaskId: tomorrow })).toMatchObject({ Code: Code.Ok });
  expect(countPoints(QUEST_POINTS_ID)).toBe(200);
});

it("ranks players with enough points, rewards them once, and resets the points for the next season", () => {
  advanceClock(6 * TIME_ONE_DAY_MSEC);
  const requestRanking = () => sendRequest(player, "GetAdventurerRank");
  expect(requestRanking().RankIndex).toBe(0);
  getOrCreateStack(player.record, STAGE_POINTS_ID).Count = 10_000_000;
  const { RankIndex, RankInfo } = requestRanking();
  expect(RankIndex).toBe(1);
  expect(Object.keys(toSnapshot(RankInfo)).length).toBeGreaterThan(5);
  advanceClock(2 * TIME_ONE_DAY_MSEC);
  advanceClock(TIME_ONE_DAY_MSEC);
  const results = player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === RESULTS_MAIL_ID);
  const gems = results.map(({ MailRewards }) => MailRewards.get(GEM_ID)?.Count);
  expect(requestRanking().RankIndex).toBe(1);
  expect(gems).toEqual([50_000]);
  advanceClock(6 * TIME_ONE_DAY_MSEC);
  expect(requestRanking().RankIndex).toBe(0);
  expect(countPoints(STAGE_POINTS_ID)).toBe(0);
  expect(sendRequest(player, "GetAdventurerInfo").ActId).toBe(1);
});

it("opens quests that an update has brought to the current stage, and keeps the others", () => {
  const [oldQuest, newQuest] = [51064005, 51064006];
  spendItem(PACT_SCROLL_ID, 7);
  player.record.GameSimpleTaskManager.remove(newQuest);
  advanceClock(0);
  const getCount = (quest: number) => player.record.GameSimpleTaskManager.get(quest)?.count;
  expect(getCount(oldQuest)).toBe(7);
  expect(getCount(newQuest)).toBe(0);
});

it("ends the season for all players at the same time, and carries nothing over to the next one", () => {
  const rival = createPlayer(player.players, 9);
  rival.record.MaxProgress = 220102101;
  rival.record.UgcManager.serverOpenTime = player.record.UgcManager.serverOpenTime;
  sendRequest(rival, "VipFlag");
  getOrCreateStack(rival.record, STAGE_POINTS_ID).Count = 10_000_000;
  getOrCreateStack(player.record, STAGE_POINTS_ID).Count = 9_999_999;
  settle(player);
  clock.shiftWallClock(14 * TIME_ONE_DAY_MSEC);
  sendRequest(rival, "VipFlag");
  advanceClock(TIME_ONE_DAY_MSEC);
  const getPrizes = ({ record }: Player) =>
    record.MailMgr.Mails.values().flatMap(({ ConfId, MailRewards }) =>
      ConfId === RESULTS_MAIL_ID ? [MailRewards.get(GEM_ID)?.Count] : [],
    );
  expect(getPrizes(rival)).toEqual([50_000]);
  expect(getPrizes(player)).toEqual([36_000]);
  const mailedItems = player.record.MailMgr.Mails.values().flatMap(({ MailRewards }) => MailRewards.keys());
  expect(mailedItems.map(Number)).not.toContain(QUEST_POINTS_ID);
});

it("doesn't start the season before the server is old enough", () => {
  player = createNewPlayer(8);
  player.record.MaxProgress = 220102101;
  advanceClock(0);
  spendItem(PACT_SCROLL_ID, 100);
  expect(countPoints(STAGE_POINTS_ID)).toBe(0);
  expect(isOpen(51067001)).toBe(false);
});
