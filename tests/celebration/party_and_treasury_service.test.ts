import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { findTreasuryRound, getWeight, type TreasuryBarType } from "#scripts/game_data/rules/treasury_rules";
import { countItem, give } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { CREAM_ID } from "../support/items";

/** Maximum duration of a run of the celebration. */
const RUN_MS = 28 * TIME_ONE_DAY_MSEC;
const KEY_ID = 11022042;
const BALLOON_ID = 11022044;
const UNCLAIMED_MAIL_ID = 6;
const RANK_PRIZE_MAIL_ID = 147;
const GRAND_PRIZE_ID = 1;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  seedRandom(1);
  player = createNewPlayer();
});
afterEach(() => clock.restore());

/** Unlocks the celebration by progress on the main line, and gives the player the items. */
function unlockAndGive(itemId: number, count: number) {
  setMainProgress(player.record, 220103011, 51010045);
  sendRequest(player, "VipFlag");
  give(player.record, [{ itemId, count }]);
}

const getParty = () => player.record.ActivityManager.BirthdayPartyManager;
const build = (Count: unknown) => sendRequest(player, "BirthdayPartyBuildCake", { Count });
const claimReward = (type: unknown) =>
  sendRequest(player, "BirthdayPartyLevelTake", { type, Selects: [], SelectType: 2 });
const getMails = (mailId: number) =>
  player.record.MailMgr.Mails.values().filter(({ ConfId }) => ConfId === mailId);

/** Advances to the next run, in steps of six hours. */
function goToNextRun() {
  const run = player.serverState.partyRun;
  while (player.serverState.partyRun === run) {
    clock.advance(TIME_ONE_DAY_MSEC / 4);
    sendRequest(player, "VipFlag");
  }
}

it("only lets players take part who have unlocked the party, and rewards each level once and in order", () => {
  expect(sendRequest(player, "BirthdayPartyInfo").Code).toBe(Code.JustEnded);
  expect(build(1).Code).toBe(Code.JustEnded);
  expect(claimReward(0).Code).toBe(Code.JustEnded);
  unlockAndGive(CREAM_ID, 70);
  expect(build(0).Code).toBe(Code.IllegalParameter);
  expect(build(-1).Code).toBe(Code.IllegalParameter);
  expect(build("x").Code).toBe(Code.IllegalParameter);
  expect(build(100).Code).toBe(Code.TooFewItems);
  expect(claimReward(0).Code).toBe(Code.QuestNotDone);
  expect(claimReward(2).Code).toBe(Code.IllegalParameter);
  for (const count of [50, 10, 10]) expect(build(count).Code).toBe(Code.Ok);
  expect(getParty().Score).toBe(70);
  expect(countItem(player.record, CREAM_ID)).toBe(0);
  expect(
    [claimReward(0), claimReward(0), claimReward(0), claimReward(0)].map(
      ({ Rewards }) => Rewards?.[BALLOON_ID],
    ),
  ).toEqual([20, 40, 70, undefined]);

  expect(sendRequest(player, "BirthdayPartyFreeTake").Code).toBe(Code.Ok);
  expect(sendRequest(player, "BirthdayPartyFreeTake").Code).toBe(Code.AlreadyClaimed);
  clock.advance(TIME_ONE_DAY_MSEC / 2 + 1000);
  expect(sendRequest(player, "BirthdayPartyFreeTake").Code).toBe(Code.Ok);
});

it("lets all players build the same cake, and ranks them by their contribution", () => {
  unlockAndGive(CREAM_ID, 5000);
  goToNextRun();
  clock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "BirthdayPartyInfo");
  const levelAlone = getParty().ServerLevel;
  // The inhabitants have begun to build, but most of the cake is still missing.
  expect(levelAlone).toBeGreaterThan(1500);
  expect(levelAlone).toBeLessThan(6000);
  expect(sendRequest(player, "BirthdayPartyGetRank").Rank).toBe(-1);
  build(1000);
  build(1000);
  expect(getParty().ServerLevel).toBe(levelAlone + 2000);

  const { Data, Rank, Score } = sendRequest(player, "BirthdayPartyGetRank");
  const guests = (Data as Uint8Array[]).map((snapshot) => {
    const guest = new GameEntity.GameBirthdayPartyRankInfo();
    guest.MsgReadFromBuffer(snapshot);
    return guest;
  });
  const self = guests[Number(Rank) - 1];
  expect(Score).toBe(1);
  expect(self.PlayerId).toEqual(player.id);
  expect(self.Score).toBe(2000);
  expect(guests.map((guest) => guest.Score)).toEqual(
    guests.map((guest) => guest.Score).sort((a, b) => b - a),
  );
  expect(guests[1].BlopId).toBeGreaterThan(0);

  // The cake's reward is available once the cake is large enough.
  getParty().ServerRewardLevel = 1;
  const isLargeEnough = getParty().ServerLevel > 2000;
  expect(claimReward(1).Code).toBe(isLargeEnough ? Code.Ok : Code.QuestNotDone);
});

it("has rivals for players who buy nothing, and for the buyers of each pack", () => {
  unlockAndGive(CREAM_ID, 200_000);
  goToNextRun();
  clock.advance(RUN_MS - TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  // Total contribution of a player who buys this, and the ranks that it should bring.
  const cases = [
    ["nothing", 5000, 20, 40],
    ["the smallest pack", 6200, 15, 30],
    ["the second pack", 11_000, 8, 15],
    ["the third pack", 17_000, 5, 10],
    ["the fourth pack twice", 45_000, 3, 5],
    ["the largest pack", 65_000, 2, 3],
    ["all packs twice", 200_000, 1, 1],
  ] as const;
  for (const [purchase, total, best, worst] of cases) {
    build(total - getParty().Score);
    const rank = Number(sendRequest(player, "BirthdayPartyGetRank").Rank);
    expect(rank, purchase).toBeGreaterThanOrEqual(best);
    expect(rank, purchase).toBeLessThanOrEqual(worst);
  }
});

it("keeps the ranking of a party that began under an older version of the server", () => {
  unlockAndGive(CREAM_ID, 1);
  const start = player.serverState.partyRun ?? 0;
  player = createNewPlayer();
  const party = { start, end: start + RUN_MS / 1000, builders: {}, results: {} };
  player.players.shared.edit("cakeParty", () => party);
  unlockAndGive(CREAM_ID, 6500);
  build(6500);
  expect(sendRequest(player, "BirthdayPartyGetRank").Rank).toBe(1);
});

it("mails unclaimed rewards and the prize for the rank, and starts the next party from zero", () => {
  unlockAndGive(CREAM_ID, 8000);
  goToNextRun();
  build(8000);
  claimReward(0);
  // Only count the balloons, because other events send mails of their own.
  const getMailedBalloons = () =>
    getMails(UNCLAIMED_MAIL_ID).flatMap(({ MailRewards }) => MailRewards.get(BALLOON_ID)?.Count ?? []);
  expect(getMails(RANK_PRIZE_MAIL_ID)).toEqual([]);
  expect(getMailedBalloons()).toEqual([]);
  goToNextRun();
  const [prize] = getMails(RANK_PRIZE_MAIL_ID);
  // The prize for ranks 11 to 20.
  expect(prize.MailRewards.get(GEM_ID)?.Count).toBe(10_000);
  expect(getMailedBalloons()).toEqual([9690 - 20]);
  expect(getParty().Score).toBe(0);
  expect(getParty().RewardLevel).toBe(1);
  expect(getParty().ServerRewardLevel).toBe(0);
  expect(getParty().ServerLevel).toBeLessThan(2000);
  clock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(getMails(RANK_PRIZE_MAIL_ID).length).toBe(1);
  expect(getMailedBalloons().length).toBe(1);
});

it("continues the party if the clock is set back, and mails the prize for it only once", () => {
  unlockAndGive(CREAM_ID, 8000);
  goToNextRun();
  build(8000);
  for (const days of [-0.5, 0.5]) {
    clock.shiftWallClock(days * TIME_ONE_DAY_MSEC);
    sendRequest(player, "VipFlag");
    expect(getParty().Score).toBe(8000);
    expect(getMails(RANK_PRIZE_MAIL_ID)).toEqual([]);
  }
  goToNextRun();
  expect(getMails(RANK_PRIZE_MAIL_ID)).toHaveLength(1);
});

it("draws from the open treasury, and grants guaranteed rewards in time", () => {
  unlockAndGive(KEY_ID, 700);
  const draw = (DrawCount: unknown) => sendRequest(player, "BaoKuDraw", { DrawCount });
  const bars = tables.BaoKuProgressData.getArray();
  const getRewardRow = (id: number) => tables.BaoKuRewardPoolData.getOne(id);
  expect(draw(2).Code).toBe(Code.IllegalParameter);
  expect(draw("x").Code).toBe(Code.IllegalParameter);
  expect(countItem(player.record, KEY_ID)).toBe(700);
  const { ExtReward, Data } = draw(1);
  const prize = getRewardRow(Data[0][0]);
  expect(ExtReward).toBeUndefined();
  expect(countItem(player.record, prize?.ItemId ?? 0)).toEqual(prize?.Count);
  // These draws fill three bars.
  expect(draw(10).ExtReward).toEqual({ 11022043: 30 });

  const wonAt = new Map<number, number[]>();
  const treasury = player.record.ActivityManager.BaoKuActManager;
  while (treasury.ConsumeItemCnt < 660) {
    const before = treasury.ConsumeItemCnt;
    const [[id]] = draw(1).Data as [number, number][];
    const type = findTreasuryRound(bars, before)?.cfg.barType as TreasuryBarType;
    expect(getWeight(type, getRewardRow(id) as NonNullable<ReturnType<typeof getRewardRow>>)).toBeGreaterThan(
      0,
    );
    wonAt.set(id, [...(wonAt.get(id) ?? []), before + 1]);
  }
  expect(wonAt.get(GRAND_PRIZE_ID)).toHaveLength(1);
  expect(wonAt.get(GRAND_PRIZE_ID)?.[0]).toBeLessThanOrEqual(400);
  for (const [id, maxDraws] of [
    [2, 109],
    [3, 55],
    [4, 187],
  ])
    expect(wonAt.get(id)?.[0]).toBeLessThanOrEqual(maxDraws);
  for (const [id, times] of wonAt)
    expect(times.length).toBeLessThanOrEqual(getRewardRow(id)?.MaxRewardTimes ?? 0);
  expect(draw(10).Code).toBe(Code.Ok);
  expect(treasury.ConsumeItemCnt).toBe(670);
  expect(countItem(player.record, KEY_ID)).toBe(30);

  // When the player has won everything, the treasury is refilled.
  for (const { ID, MaxRewardTimes } of tables.BaoKuRewardPoolData.getArray())
    treasury.RewardHistory.add(ID, MaxRewardTimes);
  expect(draw(10)).toMatchObject({ Code: Code.Ok, Data: { length: 10 } });

  clock.advance(RUN_MS);
  sendRequest(player, "VipFlag");
  expect(treasury.ConsumeItemCnt).toBe(0);
  expect(treasury.RewardHistory.keys()).toEqual([]);
});
