import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import type { FundItem } from "#scripts/offers/funds/fund_item";
import type { ChapterTab, FundTab } from "#scripts/offers/funds/fund_tab";
import type { FundView } from "#scripts/offers/funds/fund_view";
import { FundManager } from "#scripts/offers/funds/gamedata_fund";
import type { WelfaresMainWindow } from "#scripts/offers/welfare/welfares_main_window";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt } from "../support/screen_contents";

let game: OpenGame;
let services: RealServices;
let player: Player;

beforeAll(async () => {
  game = await openGame();
  ({ services, player } = await playUnlockedGame(game, 220101011));
}, 60_000);

beforeEach(async () => {
  await resetGame(game);
  player.record.chapterMgr.clear();
  await setProgress(220102035, 0);
});

async function setProgress(stage: number, depth: number) {
  player.record.MaxProgress = stage;
  player.record.MineManager.Deep = depth;
  services.service.deliver();
  await game.play(0.5);
}

async function buy(name: string) {
  createCreditPurchase(services.service)({ userId: 1001, product: `H5_P20551_${name}`, extraProduct: "" });
  await game.play(0.5);
}

async function open() {
  openWindow("welfares_main_window", { jumpData: 2 });
  const window = await game.findWindow<WelfaresMainWindow>("welfares_main_window");
  const view = await game.waitUntil(() => window.node.getComponentInChildren<FundView>("fund_view"));
  await game.waitUntil(() => view.list?.getVisibleCellList().length);
  await game.play(0.5);
  return { window, view };
}

const getChapters = (view: FundView) =>
  (view.tabs.cellDatalist as ChapterTab[]).map(({ chapter }) => chapter);
const getTabCells = (view: FundView) => view.tabs.getVisibleCellList() as FundTab[];
const findCell = (view: FundView, index: number) =>
  (view.list.getVisibleCellList() as FundItem[]).find(({ node }) => node.cellID === index) as FundItem;
/**
 * Returns a digit for each mark of a cell, 1 if it is visible: lock, current step, claimed, senior lock and
 * badge.
 */
const getVisibleMarks = ({ lock, currentMark, claimedMark, seniorLock, redpoint }: FundItem) =>
  [lock, currentMark, claimedMark, seniorLock, redpoint].map(({ active }) => Number(active)).join("");

it("grants the rewards for reached steps, and leads to the pass for the others", async () => {
  expect(FundManager.isReceiveRed()).toBe(true);
  const { window, view } = await open();
  expect(getChapters(view)).toEqual([1]);
  expect(window.passButton.active).toBe(true);
  expect([0, 1, 2].map((index) => getVisibleMarks(findCell(view, index)))).toEqual([
    "00001",
    "01010",
    "10000",
  ]);

  game.tap(findNodeAt(findCell(view, 0).node, "reward:but"));
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
  // The list has scrolled to the last reached step.
  expect(player.record.chapterMgr.get(1)?.taskStats.get(1)?.Status).toBe(3);
  expect(findCell(view, 0)).toBeUndefined();

  const tips = vi.spyOn(GF, "showItemTips").mockReturnValue(undefined);
  game.tap(findNodeAt(findCell(view, 2).node, "reward:but"));
  expect(tips).toHaveBeenCalledOnce();
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  game.tap(findNodeAt(findCell(view, 1).node, "reward:but"));
  const pass = await game.findWindow<BaseWindow>("fund_pass_window");
  expect(findNodeAt(pass.node, "window.buy:but.face.label:lab").getComponent<Label>("Label")?.text).toBe(
    "$9.99",
  );
  game.tap(findNodeAt(pass.node, "window.buy:but"));
  expect(pay.mock.calls[0][0]).toMatchObject({ productId: "H5_P20551_GJZN01" });
  await buy("GJZN01");
  await game.play(0.5);
  expect(ViewFactory.findView("fund_pass_window")).toHaveLength(0);
  expect(getVisibleMarks(findCell(view, 1))).toBe("01001");
  window.close();
  await game.play(0.5);
});

it("shows each chapter with its own states, and the mine's chapters between those of the main line", async () => {
  const { window, view } = await open();
  expect(getChapters(view)).toEqual([1]);
  await setProgress(220203095, 50);
  await game.play(0.5);
  expect(getChapters(view)).toEqual([1, 201, 2]);
  expect(FundManager.showChapterIndex).toBe(1);
  // The response to the opening of the page describes chapter 2, in which one step was reached.
  expect(getVisibleMarks(findCell(view, 2))).toBe("00001");
  game.tap(findNodeAt(getTabCells(view)[1].node, "tab:but"));
  await game.play(0.5);
  expect(FundManager.showChapterIndex).toBe(201);
  expect(getVisibleMarks(findCell(view, 0))).toBe("01001");
  const onShow = vi.fn();
  Notifier.listen(GameEventType.FUND_TOGGLE_SHOW, onShow, onShow);
  window.tabs.changeTab(0);
  expect(onShow.mock.calls).toEqual([[false]]);
  expect(window.passButton.active).toBe(false);
  Notifier.ignoreScope(onShow);
});

it("loads with the next connection if the last one was lost", async () => {
  const window = await game.openWindow<WelfaresMainWindow>("welfares_main_window", { jumpData: 0 });
  services.disconnect();
  window.tabs.changeTab(2);
  const view = await game.waitUntil(() => window.node.getComponentInChildren<FundView>("fund_view"));
  await game.play(2);
  expect(getChapters(view)).toEqual([]);
  services.reconnect();
  await game.waitUntil(() => getChapters(view).length);
});

it("hides the tab of a paid chapter without unclaimed rewards, and calculates where its list starts", () => {
  const createChapter = (states: number[], bought = 1) => {
    const record = new GameEntity.GameChapterManager();
    Object.assign(record, { advancedBuyTime: bought, unlockAll: 1 });
    for (const [index, Status] of states.entries()) {
      const step = new GameEntity.WelfareRecord();
      step.Status = Status;
      record.taskStats.add(index + 1, step);
    }
    return record;
  };
  const { chapterMgr } = GameDataPlayer.getGamePlayer();
  const cases = [
    { made: createChapter([3, 3]), shown: false, index: 1 },
    { made: createChapter([3, 3], 0), shown: true, index: 1 },
    { made: createChapter([0, 0]), shown: false, index: 0 },
    { made: createChapter([3, 3, 3, 3, 3, 3, 3, 0]), shown: true, index: 6 },
    { made: createChapter([3, 3, 3, 3, 3, 3, 3, 0, 2]), shown: true, index: 8 },
  ];
  for (const { made, shown, index } of cases) {
    chapterMgr.add(5, made);
    expect(FundManager.isChapterShow(5)).toEqual(shown);
    expect(FundManager.getIndex(5)).toEqual(index);
  }
  chapterMgr.remove(5);
  expect(FundManager.isChapterShow(5)).toBe(false);
  expect(FundManager.getIndex(5)).toBe(0);
});
