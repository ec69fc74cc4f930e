import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { Label } from "#engine/widgets/label";
import { BingoData, BingoRewardState } from "#scripts/celebration/bingo/bingo_data";
import { BingoMainView } from "#scripts/celebration/bingo/bingo_main_view";
import type { BingoSelectRewardWindow } from "#scripts/celebration/bingo/bingo_select_reward_window";
import type { CeleShopMainView } from "#scripts/celebration/cele_shop_main_view";
import { CeleTaskData } from "#scripts/celebration/cele_task_data";
import { CeleTaskMainView } from "#scripts/celebration/cele_task_main_view";
import { CelebrationActsData } from "#scripts/celebration/celebration_acts_data";
import type { CelebrationMainWindow } from "#scripts/celebration/celebration_main_window";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { ObtainWindow } from "#scripts/commons/goods/obtain_window";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { give } from "#server/game/bag";
import { advanceQuests } from "#server/game/quest_progress";
import { seedRandom } from "#server/game/random";
import { BINGO_CHIP_ID } from "../support/items";
import { resetGame } from "../support/real_services";
import { findNodeAt, getTextAt, isLit } from "../support/screen_contents";
import { type Celebration, openGameWithCelebration } from "./game_with_celebration";

const TOKEN_ID = 11022043;
const BINGO_PART_ID = 1;
const TASKS_PART_ID = 3;
const SHOP_PART_ID = 9;
const PARTY_SHOP_PART_ID = 15;
const LATER_TASKS_PART_ID = 13;
const SUMMON_QUEST_ID = 51024003;

let game: Celebration["game"];
let play: Celebration["play"];
let openPage: Celebration["openPage"];

beforeAll(async () => {
  ({ game, play, openPage } = await openGameWithCelebration());
}, 60_000);

beforeEach(async () => {
  seedRandom(7);
  await resetGame(game);
  // Return to the tasks of the present, because a test may have shown later ones.
  CeleTaskData.inOpenTime();
});

function setPurchaseCounts(count: number) {
  for (const shop of play.player.record.ShopMgr.values())
    for (const purchases of shop.CircleStats.values()) purchases.CircleBuyCount = count;
}

async function loadCells(list: CommonTableView) {
  await game.waitUntil(() => list.itemInitCompleted && list.getVisibleCellList().length > 0);
  return list.getVisibleCellList().map(({ node }) => node);
}

async function closeRewards() {
  const window = await game.findWindow<BaseWindow>("reward_show_window" as never);
  window.close();
  // A window with the player's new power follows, and blocks touches in its first frames.
  await game.play(1.5);
  // The game offers to open boxes among the rewards.
  for (const offer of ["open_boxes_window", "select_reward_window"] as const) ViewFactory.closeWindow(offer);
}

it("lists all parts, and knows which part of the tasks is open at any time", () => {
  const getShownEventIds = () => CelebrationActsData.getShowActs().map(({ ID }) => ID);
  expect(getShownEventIds()).toEqual([
    BINGO_PART_ID,
    11,
    TASKS_PART_ID,
    2,
    8,
    SHOP_PART_ID,
    14,
    PARTY_SHOP_PART_ID,
  ]);
  expect(CelebrationActsData.getActShowIdx("Baoku")).toBe(4);
  expect(CelebrationActsData.getActShowIdx("?")).toBe(0);

  const now = vi.spyOn(ServerTime, "getServerTime");
  const part = CeleTaskData.getEntranceData()[1];
  const begin = ServerTime.getTimeStampByDate(part.BeginTime);
  const end = CelebrationActsData.getEndTime(part.BeginTime, part.RunTime);
  const readState = (time: number) => {
    now.mockReturnValue(time);
    const before = CeleTaskData.getCurrConfigAct()?.ID;
    return [before, CeleTaskData.inOpenTime(), CeleTaskData.getCurrConfigAct()?.ID];
  };
  expect(readState(begin - 1)).toEqual([TASKS_PART_ID, true, TASKS_PART_ID]);
  // The previous part is still returned until `inOpenTime` is called.
  expect(readState(begin)).toEqual([TASKS_PART_ID, true, LATER_TASKS_PART_ID]);
  expect(readState(end - 1)).toEqual([LATER_TASKS_PART_ID, true, LATER_TASKS_PART_ID]);
  expect(readState(end)).toEqual([LATER_TASKS_PART_ID, false, LATER_TASKS_PART_ID]);
  // The tasks change at the hour at which their first day began, even in a time zone with a half hour.
  now.mockReturnValue(begin + 3600);
  expect(CeleTaskData.getTaskRefreshTime(part.BeginTime)).toBe(begin + TIME_ONE_DAY_SEC);
  now.mockReturnValue(begin + TIME_ONE_DAY_SEC);
  expect(CeleTaskData.getTaskRefreshTime(part.BeginTime)).toBe(begin + 2 * TIME_ONE_DAY_SEC);
});

it("opens by jumps from other screens, and closes when the player goes on to the daily tasks", async () => {
  const codes: (number | string)[] = [];
  const extra = {
    onJumpCheck: (code: number) => void codes.push(code),
    onViewOpened: () => void codes.push("opened"),
    onViewClosed: () => void codes.push("closed"),
  };
  vi.spyOn(CelebrationActsData, "isOpen").mockReturnValueOnce(false);
  Jump.to(JumpTarget.NationalDay, undefined, extra);
  Jump.to(JumpTarget.NationalDay, { actId: LATER_TASKS_PART_ID }, extra);
  await game.play(0.3);
  expect(codes).toEqual([1, 2]);
  expect(ViewFactory.findView("celebration_main_window")).toEqual([]);

  Jump.to(JumpTarget.NationalDay, { actId: PARTY_SHOP_PART_ID }, extra);
  const hub = await game.findWindow<CelebrationMainWindow>("celebration_main_window" as never);
  await game.waitUntil(() => hub.getShowContent());
  expect(CelebrationActsData.selectedIndex).toBe(7);
  expect(hub.getShowContent()?.data.ID).toBe(PARTY_SHOP_PART_ID);
  Notifier.trigger(GameEventType.CELE_THEME_SELECT, 99);
  await game.findWindow("daily_handbook_window" as never);
  expect(codes.slice(2)).toEqual([0, "opened", "closed"]);
});

it("shows the last selected part after quick taps, and never blocks the player forever", async () => {
  const { hub, page } = await openPage(SHOP_PART_ID);
  const selectPart = (actType: string) =>
    Notifier.trigger(GameEventType.CELE_THEME_SELECT, CelebrationActsData.getActShowIdx(actType));
  for (const part of ["CelebrationTasks", "CelebrationShop14", "CelebrationTasks", "CelebrationShop9"])
    selectPart(part);
  await game.play(1);
  const pages = findNodeAt(hub.node, "windowNode.view_content").children;
  expect(pages.map(({ name }) => name).sort()).toEqual([
    "cele_shop_main_view",
    "cele_shop_main_view",
    "cele_task_main_view",
  ]);
  expect(pages.filter(({ active }) => active)).toEqual([page.node]);

  const mask = findNodeAt(hub.node, "windowNode.mask");
  const blockInput = () => {
    Notifier.trigger(GameEventType.CELE_SHOW_MASK, true);
    return mask.active;
  };
  expect(blockInput()).toBe(true);
  play.services.disconnect();
  expect(mask.active).toBe(false);
  play.services.signIn();
  await game.play(0.5);
  expect(blockInput()).toBe(true);
  await game.play(31);
  expect(mask.active).toBe(false);
});

it("ends a run in an open window, and starts the next one", async () => {
  const { hub, page } = await openPage(BINGO_PART_ID);
  const getTimeText = () => getTextAt(hub.node, "windowNode.cele_time.txt:lab");
  const clock = /^\d+:\d\d:\d\d$/;
  expect(getTimeText()).toMatch(clock);
  const end = CelebrationActsData.getRunEnd(page.data);
  // A run lasts at most 28 days, although the event's row in the table lasts much longer.
  expect(end).toBeLessThan(ServerTime.getServerTime() + 28 * TIME_ONE_DAY_SEC + 1);
  hub.onClickShop();
  await game.findWindow("common_shop_window");
  const now = vi.spyOn(ServerTime, "getServerTime").mockReturnValue(end);
  const tip = vi.spyOn(GF, "showTip");
  await game.play(1.1);
  game.tap(findNodeAt(hub.node, "windowNode.theme.theme_guoqing.bottom.shop"));
  await game.play(0.5);
  expect(getTimeText()).toBe("Event ended");
  expect(tip.mock.calls).toEqual([["i18n_12109"]]);
  expect(ViewFactory.findView("common_shop_window")).toEqual([]);

  // The next run follows immediately.
  now.mockReturnValue(end + 2);
  await game.play(2);
  expect(getTimeText()).toBe("671:59:58");
  expect(hub.getShowContent() === page).toBe(false);

  // The later tasks have a row of their own in the table, which replaces the first one in the open window.
  const secondPartStart = ServerTime.getTimeStampByDate(CeleTaskData.getEntranceData()[1].BeginTime);
  now.mockReturnValue(secondPartStart - 1);
  const { hub: open } = await openPage(TASKS_PART_ID);
  now.mockReturnValue(secondPartStart);
  await game.play(1.1);
  now.mockReturnValue(secondPartStart + 2);
  await game.play(3);
  expect(open.getShowContent()?.data.ID).toBe(LATER_TASKS_PART_ID);
  expect(getTimeText()).toEqual(expect.stringMatching(clock));
});

it("exchanges festival items for other items", async () => {
  setPurchaseCounts(0);
  await play.change(() => give(play.player.record, [{ itemId: TOKEN_ID, count: 3100 }]));
  const { hub, page } = await openPage<CeleShopMainView>(SHOP_PART_ID);
  expect(
    findNodeAt(hub.node, "windowNode.node_item.node_item_layout").children.map(({ active }) => active),
  ).toEqual([true, false, false, false]);
  const rows = await loadCells(page.list);
  const itemNode = await game.waitUntil(() => rows[0].getComponentsInChildren("cele_shop_item")[0]?.node);
  const price = itemNode.find("btn_buy.face.price_bg.price:lab")?.getComponent(Label);
  expect(price?.text).toBe("3000");
  expect(price?.color).toBe("#ffffff");
  expect(getTextAt(itemNode, "limit_bg.layout.num:lab")).toBe("1/1");
  game.tap(findNodeAt(itemNode, "btn_buy"));
  const count = await game.findWindow<BaseWindow>("common_exchange_window" as never);
  game.tap(findNodeAt(count.node, "window.sure:but"));
  await closeRewards();
  expect(findNodeAt(itemNode, "sell_out").active).toBe(true);
  expect(findNodeAt(itemNode, "btn_buy").active).toBe(false);
  // The remaining tokens aren't enough for the other items.
  const other = rows[0].getComponentsInChildren("cele_shop_item")[1].node;
  expect(other.find("btn_buy.face.price_bg.price:lab")?.getComponent(Label)?.color).toBe("#f72025");

  ViewFactory.closeWindow("select_reward_window");
  game.tap(findNodeAt(other, "btn_buy"));
  const expensiveExchange = await game.findWindow<BaseWindow>("common_exchange_window" as never);
  game.tap(findNodeAt(expensiveExchange.node, "window.sure:but"));
  const window = await game.findWindow<ObtainWindow>("obtain_window" as never);
  expect(window.list.children).toHaveLength(1);
  window.close();
  expensiveExchange.close();

  // The next run begins while the player is still deciding.
  await play.change(() => give(play.player.record, [{ itemId: TOKEN_ID, count: 3000 }]));
  game.tap(findNodeAt(other, "btn_buy"));
  const exchangeWindow = await game.findWindow<BaseWindow>("common_exchange_window" as never);
  page.node.destroy();
  game.tap(findNodeAt(exchangeWindow.node, "window.sure:but"));
  await closeRewards();
});

it("grants the rewards of tasks, and lists claimed ones last", async () => {
  await play.change(() => advanceQuests(play.player.record, "all_summon", 70));
  expect(isLit(RedDotKey.CeleTask)).toBe(true);
  const { page } = await openPage<CeleTaskMainView>(TASKS_PART_ID);
  expect(page).toBeInstanceOf(CeleTaskMainView);
  const getTaskIds = () => (page.list.cellDatalist as { ID: number }[]).map(({ ID }) => ID);
  const index = getTaskIds().indexOf(SUMMON_QUEST_ID);
  expect(index).toBeLessThan(2);
  for (let attempt = 0; attempt < 2; attempt++) {
    const [first] = await loadCells(page.list);
    game.tap(findNodeAt(first, "get_reward:but"));
    await closeRewards();
  }
  expect(getTaskIds().slice(-2)).toContain(SUMMON_QUEST_ID);
  expect(isLit(RedDotKey.CeleTask)).toBe(false);
});

it("shows no rewards if the player has no chips for the bingo board", async () => {
  await play.setItemCount(BINGO_CHIP_ID, 0);
  const { page } = await openPage<BingoMainView>(BINGO_PART_ID);
  await game.tapAndWait(findNodeAt(page.node, "ten_btn"));
  expect(ViewFactory.findView("reward_show_window")).toEqual([]);
});

it("reveals the numbers of the bingo board one by one", async () => {
  await play.change(() => give(play.player.record, [{ itemId: BINGO_CHIP_ID, count: 300 }]));
  const countChips = () => play.player.record.BagManager.get(BINGO_CHIP_ID)?.Count ?? 0;
  const before = countChips();
  const { page } = await openPage<BingoMainView>(BINGO_PART_ID);
  expect(page).toBeInstanceOf(BingoMainView);
  const countLitFigures = () => page.figures.filter(({ glow }) => glow.active).length;
  const playBingo = () => game.tap(findNodeAt(page.node, "ten_btn"));
  playBingo();
  // Simulates a second touch at the same time.
  void page.onClickPlay(undefined, 1);
  await game.play(0.3);
  expect(countLitFigures()).toBeGreaterThan(0);
  expect(countLitFigures()).toBeLessThan(10);
  // Another tap reveals the rest.
  playBingo();
  await closeRewards();
  expect(countLitFigures()).toBe(10);
  expect(before - countChips()).toBe(10);

  while (BingoData.getLineLightCount() < 12) {
    playBingo();
    await game.play(0.3);
    playBingo();
    await closeRewards();
  }
  expect(isLit(RedDotKey.Bingo)).toBe(true);
  expect(page.sum.text).toBe("12");
  expect(page.progress.progress).toBe(1);
  game.tap(findNodeAt(page.boxes[4].node, "btn"));
  const choice = await game.findWindow<BingoSelectRewardWindow>("bingo_select_reward_window" as never);
  game.tap(findNodeAt(choice.node, "windowNode.sure_btn"));
  await closeRewards();
  expect([12, 9].map((lines) => BingoData.isProgressGot(lines))).toEqual([
    BingoRewardState.received,
    BingoRewardState.retrievable,
  ]);
  for (const box of [0, 1, 2, 3]) {
    game.tap(findNodeAt(page.boxes[box].node, "btn"));
    if (box === 3) {
      const window = await game.findWindow<BingoSelectRewardWindow>("bingo_select_reward_window" as never);
      game.tap(findNodeAt(window.node, "windowNode.sure_btn"));
    }
    await closeRewards();
  }
  expect(isLit(RedDotKey.Bingo)).toBe(false);

  // Simulates a response that was lost with the connection.
  play.services.disconnect();
  play.player.record.ActivityManager.BingoActManager.LineRecords.remove(1);
  play.services.signIn();
  await game.waitUntil(() => page.sum.text === "11");
});

it("shows purchases that were made while the connection was lost", async () => {
  setPurchaseCounts(0);
  const { page } = await openPage<CeleShopMainView>(SHOP_PART_ID);
  const [row] = await loadCells(page.list);
  const isSoldOut = () =>
    findNodeAt(row.getComponentsInChildren("cele_shop_item")[0].node, "sell_out").active;
  expect(isSoldOut()).toBe(false);
  play.services.disconnect();
  setPurchaseCounts(1000);
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(isSoldOut);
});
