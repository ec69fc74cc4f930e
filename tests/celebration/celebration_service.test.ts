import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { BingoAllList } from "#scripts/game_data/rules/bingo";
import { countItem, give } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { advanceQuests } from "#server/game/quest_progress";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { BINGO_CHIP_ID } from "../support/items";

/** Maximum duration of a run of the celebration. */
const RUN_MS = 28 * TIME_ONE_DAY_MSEC;
const TOKEN_ID = 11022043;
const CHOSEN_HERO_ID = 11061015;
/** ID of the festival shop. */
const SHOP_ID = 4;
/** Goods ID of the costume in the festival shop, which is limited to one. */
const COSTUME_GOODS_ID = 141;
/** Goods ID of the gems in the festival shop, which are unlimited. */
const GEMS_GOODS_ID = 147;
const UNCLAIMED_MAIL_ID = 6;
const LOGIN_QUEST_ID = 51024001;
const SUMMON_QUEST_ID = 51024003;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2027-01-10T12:00:00"));
  seedRandom(1);
  player = createNewPlayer();
});
afterEach(() => clock.restore());

/** Unlocks the celebration by progress on the main line, and gives the player the items. */
function unlockAndGive(...items: [itemId: number, count: number][]) {
  setMainProgress(player.record, 220103011, 51010045);
  sendRequest(player, "VipFlag");
  give(
    player.record,
    items.map(([itemId, count]) => ({ itemId, count })),
  );
}

const getBoard = () => player.record.ActivityManager.BingoActManager;
const playBingo = (PlayCount: unknown) => sendRequest(player, "ActBingoPlay", { PlayCount });
const openBox = (LineProgress: number, SelectItemId = 0) =>
  sendRequest(player, "ActBingoGetProgressReward", { LineProgress, SelectItemId });
/** Returns the unclaimed rewards that arrived by mail. */
const getUnclaimedMails = () =>
  player.record.MailMgr.Mails.values()
    .filter(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID)
    .map(({ MailRewards }) => MailRewards.values().map(({ ItemId, Count }) => [ItemId, Count]));

function fillBoard() {
  while (getBoard().GridRecords.keys().length < 25) expect(playBingo(1).Code).toBe(Code.Ok);
}

it("keeps the celebration closed until the player has unlocked it", () => {
  const tryAllParts = () => [
    sendRequest(player, "ActBingoInfo").Code,
    playBingo(1).Code,
    openBox(1).Code,
    sendRequest(player, "ShopMainInfo", { ShopId: SHOP_ID }).Code,
  ];
  expect(tryAllParts()).toEqual([Code.JustEnded, Code.JustEnded, Code.JustEnded, Code.EventOver]);
  expect(player.record.GameSimpleTaskManager.get(LOGIN_QUEST_ID)).toBeUndefined();
  unlockAndGive();
  expect(tryAllParts()).toEqual([Code.Ok, Code.TooFewItems, Code.QuestNotDone, Code.Ok]);
  // The celebration repeats without end, always with all its parts.
  clock.advance(130 * RUN_MS);
  expect(tryAllParts()).toEqual([Code.Ok, Code.TooFewItems, Code.QuestNotDone, Code.Ok]);
});

it("reveals numbers for chips, and rewards each line and box once", () => {
  unlockAndGive([BINGO_CHIP_ID, 200]);
  expect(playBingo(2).Code).toBe(Code.IllegalParameter);
  expect(playBingo("x").Code).toBe(Code.IllegalParameter);
  expect(countItem(player.record, BINGO_CHIP_ID)).toBe(200);
  const { GridIds, GridRewards } = playBingo(10);
  expect(new Set(GridIds).size).toBe(10);
  expect(countItem(player.record, BINGO_CHIP_ID)).toBe(190);
  expect(Object.keys(GridRewards).length).toBeGreaterThan(0);
  expect(
    getBoard()
      .GridRecords.keys()
      .map(Number)
      .sort((a, b) => a - b),
  ).toEqual([...GridIds].sort((a, b) => a - b));

  const gems = countItem(player.record, GEM_ID);
  while (getBoard().GridRecords.keys().length < 24) playBingo(1);
  // At least one of eight plays reveals a new number, even if only one is left.
  getBoard().NewGridPlayCount = 7;
  playBingo(1);
  expect(getBoard().GridRecords.keys()).toHaveLength(25);
  // No number took more than eight plays.
  expect(200 - countItem(player.record, BINGO_CHIP_ID)).toBeLessThan(10 + 15 * 8);
  expect(getBoard().LineRecords.keys()).toHaveLength(BingoAllList.length);
  expect(countItem(player.record, GEM_ID) - gems).toBeGreaterThanOrEqual(100 + 200 + 200 + 300 + 300);

  expect(openBox(1).Rewards).toEqual({ [GEM_ID]: 300 });
  expect(openBox(1).Code).toBe(Code.AlreadyClaimed);
  expect(openBox(2).Code).toBe(Code.QuestNotDone);
  // A box with a choice requires the choice in the request.
  expect(openBox(12).Code).not.toBe(Code.Ok);
  expect(openBox(12, CHOSEN_HERO_ID).Code).toBe(Code.Ok);
  expect(openBox(12, CHOSEN_HERO_ID).Code).toBe(Code.AlreadyClaimed);
});

it("starts a new bingo board after a full one and in every run, and mails the contents of unclaimed boxes", () => {
  unlockAndGive([BINGO_CHIP_ID, 300]);
  fillBoard();
  for (const lineCount of [1, 6, 9]) getBoard().LineProgressRewardRecords.add(lineCount, 1);
  const before = getUnclaimedMails().length;
  expect(playBingo(10).GridIds).toHaveLength(10);
  expect(getBoard().GridRecords.keys().length).toBe(10);
  expect(openBox(3).Code).toBe(Code.QuestNotDone);
  expect(getUnclaimedMails().slice(before)).toEqual([
    [
      [11014001, 5],
      [12000114, 1],
    ],
  ]);

  fillBoard();
  clock.advance(RUN_MS);
  sendRequest(player, "ActBingoInfo");
  expect(getBoard().GridRecords.keys()).toEqual([]);
  expect(getBoard().LineProgressRewardRecords.keys()).toEqual([]);
  expect(getUnclaimedMails().length).toBeGreaterThan(before + 1);
  const sent = getUnclaimedMails().length;
  sendRequest(player, "ActBingoInfo");
  expect(getUnclaimedMails()).toHaveLength(sent);
});

it("sells limited amounts of items in a run, and restocks them for the next one", () => {
  unlockAndGive([TOKEN_ID, 10_000]);
  const exchange = (GoodsId: number, ExcahngeCount: number) =>
    sendRequest(player, "ShopExchange", { ShopId: SHOP_ID, GoodsId, ExcahngeCount });
  expect(exchange(COSTUME_GOODS_ID, 2).Code).toBe(Code.SoldOut);
  expect(exchange(COSTUME_GOODS_ID, 1).Code).toBe(Code.Ok);
  expect(exchange(COSTUME_GOODS_ID, 1).Code).toBe(Code.SoldOut);
  expect(exchange(GEMS_GOODS_ID, 20).ExchangeAwards).toEqual({ [GEM_ID]: 2000 });
  expect(countItem(player.record, TOKEN_ID)).toBe(6000);
  const shopItems = player.record.ShopMgr.get(SHOP_ID)?.CircleStats.values() ?? [];
  expect(new Set(shopItems.map(({ RandomDiscount }) => RandomDiscount)), "no random discounts").toEqual(
    new Set([1]),
  );
  clock.advance(TIME_ONE_DAY_MSEC / 2);
  expect(exchange(COSTUME_GOODS_ID, 1).Code).toBe(Code.SoldOut);
  clock.advance(RUN_MS);
  expect(exchange(COSTUME_GOODS_ID, 1).Code).toBe(Code.Ok);
  expect(countItem(player.record, TOKEN_ID)).toBe(3000);
});

it("offers new tasks every day, for the part that is open", () => {
  unlockAndGive();
  const getTaskIds = () =>
    player.record.GameSimpleTaskManager.keys()
      .map(Number)
      .filter((id) => Math.floor(id / 1000) === 51024)
      .sort();
  const claim = (TaskId: number) => sendRequest(player, "TaskGetReward", { TaskId });
  expect(getTaskIds()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9].map((number) => 51024000 + number));
  expect(claim(LOGIN_QUEST_ID).Rewards).toEqual({ [BINGO_CHIP_ID]: 5 });
  expect(claim(SUMMON_QUEST_ID).Code).toBe(Code.QuestNotDone);
  advanceQuests(player.record, "all_summon", 70);
  clock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(claim(LOGIN_QUEST_ID).Code).toBe(Code.Ok);
  expect(claim(SUMMON_QUEST_ID).Code).toBe(Code.QuestNotDone);
  expect(claim(LOGIN_QUEST_ID).Code).toBe(Code.AlreadyClaimed);
});
