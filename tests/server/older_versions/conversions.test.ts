/*
 * Checks that `settle` converts what older versions of the server stored, so that players keep
 * their progress, ranks and rewards under today's rules. Most tests let a new player settle, write
 * older values into the record, and clear a marker in `serverState` or in the shared world
 * collection, so that the next `settle` takes the state for an unconverted one. Several then
 * settle twice, because a conversion that ran again would multiply amounts or send rewards once
 * more. The clock and the random numbers are fixed before each test, as seasons and rivals depend
 * on them.
 */
import { beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop, countItem, getOrCreateStack, give } from "#server/game/bag";
import { BonusArea } from "#server/game/bonus";
import { getLineup, setLineup } from "#server/game/fights/lineups";
import { GEM_ID } from "#server/game/items";
import { sendMail } from "#server/game/mail";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { tables } from "#server/game/tables";
import { FORMER_SEASON_KEY } from "#server/older_versions/championship_rivals";
import { VIP_EXPERIENCE_ID } from "../../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../../support/stages";
import { createNewPlayer, sendRequest } from "../game/new_player";

const DOLLOP_ID = 19010001;
const TONK_ID = 19010002;
const SADDLE_ID = 11016002;
const AWAKENING_STONE_ID = 11012003;
const COSTUME_ID = 11170001;
const LEGEND_ID = 11061039;
const LEGEND_TICKET_ID = 11014003;
const STAGE_POINTS_ID = 11190112;
const QUEST_POINTS_ID = 11190113;
const UNCLAIMED_MAIL_ID = 6;
/** Chests of the last two goals of the Token Coin Fest. */
const TOKEN_CHEST_IDS = [11080230, 11080231];
/** Slot of the score in an entry of the adventurers' ranking. */
const SCORE_SLOT = 8;
/** Start of the adventurers' second season. */
const SEASON_START_MS = new Date(2027, 0, 4).getTime();

let clock: ReturnType<typeof installFakeClock>;
let player: Player;

beforeEach(() => {
  clock = installFakeClock(SEASON_START_MS + TIME_ONE_HOUR_MSEC);
  seedRandom(3);
  player = createNewPlayer();
  // Vitest runs the returned function after each test, so the fake clock and the seed don't leak
  // into the next one.
  return () => {
    clock.restore();
    seedRandom();
  };
});

it("keeps the attack of players whose stars gave more, and lets further stars add to it", () => {
  const { record } = player;
  const tonk = Object.assign(addGloop(record, TONK_ID), { Level: 260, Star: 8 });
  settle(player);
  const attack = record.AttackProp.Value;

  // The stars of this player gave 300% in the older version, and give 220% now.
  record.AttackProp.MultiArea.add(BonusArea.Stars, 3);
  // Without this value, `settle` compares the stored bonus with today's and keeps the ratio as a
  // bonus of its own: (1 + 3) / (1 + 2.2) = 1.25 times the attack.
  player.serverState.formerStarBonus = undefined;
  settle(player);
  expect(record.AttackProp.Value).toBeCloseTo((attack * 4) / 3.2);
  // An older version, to which the host returns for a while, removes the bonus.
  record.AttackProp.MultiArea.remove(BonusArea.FormerStars);
  tonk.Star = 9;
  settle(player);
  // The ninth star raises today's factor from 3.2 to 3.5, and the restored bonus still multiplies
  // it by 1.25. Together that is 1.25 * 3.5 / 3.2, or about 1.37 times the first attack.
  expect(record.AttackProp.Value).toBeCloseTo((attack * 4 * 3.5) / 3.2 ** 2);
});

it("keeps the share of a step that players had paid where it cost less", () => {
  const { record } = player;
  const [gear, books] = [1, 2].map((id) => record.DrawManager.get(id));
  const saddles = getOrCreateStack(record, SADDLE_ID);
  const stones = getOrCreateStack(record, AWAKENING_STONE_ID);
  Object.assign(gear as object, { level: 8, exp: 1850 });
  Object.assign(books as object, { level: 6, exp: 700 });
  Object.assign(record.MountMgr, { MountTier: 4, MountLevel: 10, MountLevelExp: 90 });
  saddles.Count = 10;
  for (let mail = 0; mail < 2; mail++)
    sendMail(player, UNCLAIMED_MAIL_ID, [{ itemId: AWAKENING_STONE_ID, count: 5 }]);
  const [claimedMail, mail] = record.MailMgr.Mails.values().slice(-2);
  // Claiming puts 5 stones into the bag. The next line overwrites the count, so the conversion
  // starts from exactly 53.
  sendRequest(player, "Get_Mail_Rewards", { MailId: claimedMail.MailID });
  stones.Count = 53;
  const { MountMgr } = record;
  const getProgress = () => [gear?.exp, books?.exp, MountMgr.MountLevelExp, saddles.Count, stones.Count];
  settle(player);
  expect(getProgress(), "a new player").toEqual([1850, 700, 90, 10, 53]);
  // With the marker still set, the `settle` above changed nothing. Clearing it makes the next one
  // convert the amounts, and the one after that must leave them alone, or the 212 stones would
  // become 848.
  player.serverState.hasCurrentPrices = undefined;
  settle(player);
  settle(player);
  // The next levels cost 3700 and 1960 summons and 100 saddles there, and cost 10,000, 1260 and 250 here.
  // 53 stones pay for a quarter of a ring's awakening there, and 212 do here.
  expect(getProgress()).toEqual([5000, 700, 225, 25, 212]);
  const mailedStones = [claimedMail, mail].map(
    ({ MailRewards }) => MailRewards.get(AWAKENING_STONE_ID)?.Count,
  );
  expect(mailedStones, "claimed mails show what was paid").toEqual([5, 20]);

  // With the last mount, saddles only buy items in the Saddle Shop, whose prices are four times as high.
  MountMgr.MountTier = 7;
  player.serverState.hasCurrentPrices = undefined;
  // The 25 saddles left by the first conversion now grow by the shop's factor of 4 instead of the
  // mount's 2.5.
  settle(player);
  expect(saddles.Count).toBe(100);
});

it("sends a second chest of the Token Coin Fest where players had earned one with twice as much", () => {
  const { ActivityManager, MailMgr } = player.record;
  Object.assign(ActivityManager.GameTokenActMgr, { GameTokenNum: 3000 });
  // Only reward 5 is recorded as given, and its chest is in the mail below. The conversion still
  // sends one more chest for each of the two goals.
  ActivityManager.GameTokenActMgr.ProgressRewards.add(5, 1);
  sendMail(player, UNCLAIMED_MAIL_ID, [{ itemId: TOKEN_CHEST_IDS[0], count: 1 }]);
  const countChests = () =>
    TOKEN_CHEST_IDS.map((id) =>
      MailMgr.Mails.values().reduce((sum, { MailRewards }) => sum + (MailRewards.get(id)?.Count ?? 0), 0),
    );
  settle(player);
  expect(countChests(), "a new player").toEqual([1, 0]);
  player.serverState.hasCurrentTokenChests = undefined;
  settle(player);
  settle(player);
  // The second `settle` must send nothing, or the counts would be 3 and 2.
  expect(countChests()).toEqual([2, 1]);
});

it("the first gloop defends the Camp alone only if the player chose that, not an older client", () => {
  const { record } = player;
  addGloop(record, TONK_ID);
  const settleCampLineup = (...gloops: number[]) => {
    setLineup(record, AppConst.DomainFight, gloops);
    settle(player);
    return getLineup(record, AppConst.DomainFight);
  };
  const lineup = [DOLLOP_ID, TONK_ID];
  setLineup(record, AppConst.MainFieldType, lineup);
  expect(settleCampLineup(DOLLOP_ID)).toEqual([DOLLOP_ID]);
  // A lineup of just the first gloop could be an older client's default. Without the marker,
  // `settle` therefore replaces it with the lineup of the main field, whereas above, with the
  // marker set, it was kept as a choice.
  player.serverState.hasChosenTeams = undefined;
  expect(settleCampLineup(DOLLOP_ID)).toEqual(lineup);
  // The marker is cleared again, so that this lineup is judged as an older one too. Another gloop
  // alone can't be that default, so it stays.
  player.serverState.hasChosenTeams = undefined;
  expect(settleCampLineup(TONK_ID)).toEqual([TONK_ID]);
});

it("converts spare copies of a costume to gems, but keeps the copy that unlocks it", () => {
  const { record } = player;
  getOrCreateStack(record, COSTUME_ID).Count = 2;
  settle(player);
  // While the costume is locked, `settle` must leave both copies, since one of them is needed to
  // unlock it.
  expect(countItem(record, COSTUME_ID)).toBe(2);
  expect(sendRequest(player, "FashionUnlock", { FashionId: COSTUME_ID }).Code).toBe(Code.Ok);
  // Unlocking uses one copy, and the spare one turns into gems, so none remains.
  expect(countItem(record, COSTUME_ID)).toBe(0);
  expect(countItem(record, GEM_ID)).toBe(3000);
});

it("still grants the chosen legend after 100 draws if they were begun before, but only once", () => {
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  const { LegendGloopDrawManager: draws } = player.record;
  Object.assign(draws, { GuaranteeItem: LEGEND_ID, ChooseGuaranteeCount: 90 });
  player.serverState.hasCurrentPrices = undefined;
  give(player.record, [
    { itemId: LEGEND_TICKET_ID, count: 20 },
    { itemId: VIP_EXPERIENCE_ID, count: 10_000_000 },
  ]);
  // The last of ten rewards is the one that completes the hundred, as the count starts at 90.
  const drawTen = () => sendRequest(player, "LegendBlopDraw", { DrawCount: 10 }).Rewards.at(-1);
  settle(player);
  expect(drawTen()).toEqual([LEGEND_ID, 1]);
  expect(draws.ChooseGuaranteeCount).toBe(0);
  // The same count is set once more, but the older guarantee is used up. The draws now pass 100
  // without a reset, so the count stays at 100.
  draws.ChooseGuaranteeCount = 90;
  drawTen();
  expect(draws.ChooseGuaranteeCount).toBe(100);
});

it("rounds up payments and token coins, so that 9.98 unlocks the reward for 10", () => {
  player.record.MaxProgress = 220103011;
  settle(player);
  const { GameTokenActMgr, NewPlayerAccumulateRechargeMgr } = player.record.ActivityManager;
  // Two payments of 4.99 make 9.98, and the coins below add up to 2998. Both fall just short of a
  // goal until `settle` rounds them up.
  NewPlayerAccumulateRechargeMgr.PeriodPay = 4.99 + 4.99;
  GameTokenActMgr.GameTokenNum = 1999 + 999;
  settle(player);
  const claim = (TaskId: number) => sendRequest(player, "RechargeActGetReward", { ActId: 14, TaskId }).Code;
  expect(NewPlayerAccumulateRechargeMgr.PeriodPay).toBe(10);
  expect(claim(1)).toBe(Code.Ok);
  expect(claim(2)).toBe(Code.Ok);
  expect(sendRequest(player, "GetGameTokenProcessReward", { RewardId: 6 }).Code).toBe(Code.Ok);
});

it("lets a round of the New Server Race continue, with rivals who keep their pace", () => {
  // Go back to the first rounds, the only ones of older versions.
  clock.shiftWallClock(-14 * TIME_ONE_DAY_MSEC);
  // The player from `beforeEach` was created two weeks later by this clock, so the test needs one
  // who starts in the first rounds.
  player = createNewPlayer();
  const { record, serverState } = player;
  record.MaxProgress = 220103015;
  settle(player);
  const round = { ...serverState.progress, age: undefined };
  // Removes the fields that older versions didn't store, so that `settle` has to fill them in for
  // a round already under way.
  serverState.progress = { ...round, start: undefined, from: undefined, field: undefined } as never;
  settle(player);
  // `toEqual` ignores undefined properties, so `age` must stay unset. The rivals' pace counts from
  // the start of the round, not from the moment of the conversion.
  expect(serverState.progress).toEqual({ ...round, from: round.start });

  const stageIds = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).map(({ ID }) => ID);
  const start = stageIds.indexOf(record.MaxProgress);
  // Together with the hour that `beforeEach` adds, ten hours of the round have passed.
  clock.shiftWallClock(9 * TIME_ONE_HOUR_MSEC);
  const { RankInfo } = sendRequest(player, "ProgressChampionGetRankList");
  const entries = Object.values(toSnapshot(RankInfo)) as [score: number, at: number, id: number][];
  // They began within 20 stages of the player ten hours ago, and advance by 4 to 14 stages an hour.
  const stages = entries.flatMap(([score, , id]) => (id === player.id ? [] : stageIds.indexOf(score)));
  // Ten hours at 4 to 14 stages make 40 to 140, give or take the 20 stages at the beginning. A
  // score that is no stage of the main field gives -1 and fails here.
  expect(Math.min(...stages)).toBeGreaterThanOrEqual(start - 20 + 40);
  expect(Math.max(...stages)).toBeLessThanOrEqual(start + 20 + 140);
});

it("keeps the rank in a season of the Rampage Championship, although its rivals score more now", () => {
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  player.record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
  settle(player);
  const countRivalsAhead = () => {
    // In division 5, rivals scored up to 500 there, and score up to 700 here.
    Object.assign(player.serverState.runs?.now ?? {}, { division: 5, score: 500 });
    const { RankInfo } = sendRequest(player, "Get_Champion_rank");
    const ids = Object.values(toSnapshot(RankInfo)).map((entry) => (entry as number[])[2]);
    // The list is in order of rank, so the player's index equals the number of rivals ahead. It
    // would be -1 if the player were missing.
    return ids.indexOf(player.id);
  };
  const world = player.players.shared.getCollection("world");
  // With 0 stored, the current season isn't a former one, and its rivals score as they do today.
  // Without the key, `settle` takes the season for one that began before the update.
  world.put(FORMER_SEASON_KEY, 0);
  expect(countRivalsAhead()).toBeGreaterThan(0);
  world.remove(FORMER_SEASON_KEY);
  settle(player);
  // Former rivals reach at most 500, so nobody is ahead of the player's 500.
  expect(countRivalsAhead()).toBe(0);
  clock.shiftWallClock(5 * TIME_ONE_DAY_MSEC);
  settle(player);
  expect(player.serverState.runs?.past?.place).toBe(1);
  expect(countRivalsAhead(), "in the next season").toBeGreaterThan(0);
});

it("keeps ranks in the Rampage Championship if the first player after a season has missed the last one", () => {
  const latecomer = createPlayer(player.players, 9);
  for (const each of [player, latecomer]) {
    each.isOnline = true;
    each.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
    each.record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
    settle(each);
  }
  player.players.shared.getCollection("world").remove(FORMER_SEASON_KEY);
  Object.assign(player.serverState.runs?.now ?? {}, { division: 5, score: 500 });
  const season = latecomer.serverState.runs?.now.season ?? 0;
  // Puts the latecomer's run one season back, as if this player hadn't come during the last one.
  Object.assign(latecomer.serverState.runs?.now ?? {}, { division: 5, season: season - 1 });
  settle(player);
  settle(latecomer);
  clock.shiftWallClock(5 * TIME_ONE_DAY_MSEC);
  // The order matters: the latecomer is the first to settle after the season, and this must not
  // change the rivals against whom the other player's 500 points are ranked next.
  settle(latecomer);
  settle(player);
  expect(player.serverState.runs?.past?.place).toBe(1);
});

it("has today's rivals in the season after the update, also for players who first come back then", () => {
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  player.record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
  // The shared world collection learns of the update from this other player, in the season in
  // which it happens. The tested player first settles three days later, when that season is over.
  settle(createPlayer(player.players, 9));
  clock.shiftWallClock(3 * TIME_ONE_DAY_MSEC);
  settle(player);
  Object.assign(player.serverState.runs?.now ?? {}, { division: 5, score: 500 });
  clock.shiftWallClock(3 * TIME_ONE_DAY_MSEC);
  settle(player);
  // In a former season, 500 points in division 5 take first place. Here today's rivals must beat
  // them.
  expect(player.serverState.runs?.past?.place).toBeGreaterThan(1);
});

/** Lets time pass in the adventurers' season, and then gives the player the points of an older version. */
function playSeason(days: number, [stagePoints, questPoints]: number[], final?: number) {
  player.record.MaxProgress = 220102101;
  player.record.UgcManager.serverOpenTime = SEASON_START_MS - 20 * TIME_ONE_DAY_MSEC;
  settle(player);
  clock.shiftWallClock(days * TIME_ONE_DAY_MSEC);
  settle(player);
  // The points are written after the last `settle` of this function, so the caller's next one is
  // the first to see them and converts them.
  player.serverState.adventure = { season: 2, rest: 0, final };
  getOrCreateStack(player.record, STAGE_POINTS_ID).Count = stagePoints;
  getOrCreateStack(player.record, QUEST_POINTS_ID).Count = questPoints;
}

it.each([
  { time: "during a season", days: 6, before: [6000, 2640], after: [6000, 26_400] },
  { time: "during a season with few quests", days: 6, before: [1900, 100], after: [1900, 1000] },
  { time: "after a season", days: 8, before: [6000, 2640], after: [6000, 26_400] },
])("keeps adventurers' ranks when the server is updated $time", ({ days, before, after }) => {
  // The season is over after 7 days, so only the case with 8 days has a final score, here 6000 +
  // 2640 = 8640.
  playSeason(days, before, days > 7 ? before[0] + before[1] : undefined);
  sendMail(player, UNCLAIMED_MAIL_ID, [{ itemId: QUEST_POINTS_ID, count: 20 }]);
  const mail = player.record.MailMgr.Mails.values().at(-1);
  settle(player);
  // Quest points grow tenfold, in the bag and in unclaimed mails. A second conversion would turn
  // 26,400 into 264,000.
  settle(player);
  expect([STAGE_POINTS_ID, QUEST_POINTS_ID].map((id) => countItem(player.record, id))).toEqual(after);
  expect(mail?.MailRewards.get(QUEST_POINTS_ID)?.Count).toBe(200);
  expect(sendRequest(player, "GetAdventurerRank").RankIndex).toBeGreaterThan(0);
});

it("keeps the rank of an adventurer with many points from stages when the server is updated", () => {
  playSeason(6, [8400, 600]);
  settle(player);
  // The older total was 8400 + 600 = 9000. Today's is 8400 + 10 * 600 = 14,400, far less than 9000
  // * 3.75 = 33,750, so ranking by it would cost places. The rank must instead be one more than
  // the number of rivals whose scaled-down score exceeds 9000.
  const { RankIndex = 0, RankInfo } = sendRequest(player, "GetAdventurerRank");
  const scores = Object.values(toSnapshot(RankInfo)).map((entry) => Number(toSnapshot(entry)[SCORE_SLOT]));
  // The rivals' scores were lower by this factor.
  expect(scores.filter((score) => score / 3.75 > 9000)).toHaveLength(RankIndex - 1);
});
