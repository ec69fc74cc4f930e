import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { handleDirtys } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { ItemFlight } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardItem } from "#scripts/global/items/reward_item";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { openWindow } from "#scripts/global/windows/open_window";
import type { HallScene } from "#scripts/hall/hall_scene";
import { BattlePassData } from "#scripts/offers/battle_pass/battlepass_data";
import type { BattlepassRewardItem } from "#scripts/offers/battle_pass/battlepass_reward_item";
import type { BattlepassRewardPage } from "#scripts/offers/battle_pass/battlepass_reward_page";
import type { BattlepassTaskCell } from "#scripts/offers/battle_pass/battlepass_task_cell";
import type { BattlepassTaskPage } from "#scripts/offers/battle_pass/battlepass_task_page";
import type { BattlePassWindow } from "#scripts/offers/battle_pass/battlepass_window";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { clock as device } from "../client_core/scripted_connections";
import { PASS_EXPERIENCE_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

/** Item that unlocks the advanced pass. */
const ADVANCED_VOUCHER_ID = 11091012;
const [BUY, FEATURED] = ["battlepass_buy_pop_window", "battlepass_role_pop_window"] as const;

let game: OpenGame;
let services: RealServices;
let player: Player;
let hall: HallScene;
let seasonStart: number;

beforeAll(async () => {
  game = await openGame();
  seasonStart = clock.now();
}, 60_000);

beforeEach(async () => {
  // Each test has a new player, in the same season.
  device.shiftWallClock(seasonStart - clock.now());
  ({ services, player, hall } = await playUnlockedGame(game));
  await resetGame(game);
  // Don't present the season, which the player would only see once.
  vi.spyOn(BattlePassData, "isNeedPopTitleWindow").mockReturnValue(undefined);
});

const countWindows = (name: string) => ViewFactory.findView(name).length;

/** Waits for both offers. Each pass has a window of its own, with the senior pass on top. */
const openOfferWindows = () =>
  game.waitUntil(() => {
    const found = ViewFactory.findView(BUY).map((view) => view.getMainComp() as BaseWindow | undefined);
    return found.length === 2 && found.every((offer) => offer?.isFinish)
      ? (found as BaseWindow[])
      : undefined;
  });
const getHallIcon = () => findNodeAt((hall.mainView as { node: Node }).node, "left.battlepass");

async function changeRecord(work: () => void) {
  work();
  services.service.deliver();
  await game.play(0.5);
}

const addExperience = (count: number) =>
  changeRecord(() => give(player.record, [{ itemId: PASS_EXPERIENCE_ID, count }]));

async function buy(name: string) {
  createCreditPurchase(services.service)({ userId: 1001, product: `H5_P20551_${name}`, extraProduct: "" });
  await game.play(0.5);
}

async function open(param?: boolean) {
  openWindow("battlepass_window", param);
  const window = await game.findWindow<BattlePassWindow>("battlepass_window");
  const page = await game.waitUntil(() =>
    window.node.getComponentInChildren<BattlepassRewardPage>("battlepass_reward_page"),
  );
  await game.waitUntil(() => page.list?.itemInitCompleted && page.list.getVisibleCellList().length);
  await game.play(0.3);
  return { window, page };
}

/** Returns a level's reward slots: free, advanced and senior. */
function getSlots(page: BattlepassRewardPage, level: number) {
  const cell = page.list.getVisibleCellList().find(({ node }) => node.cellID === level - 1);
  return [0, 1, 2].map((track) => {
    const rewardNode = cell && findNodeAt(cell.node, `battlepass_reward_item_panel.reward${track}`);
    return rewardNode?.children[0].getComponent<BattlepassRewardItem>("battlepass_reward_item");
  }) as BattlepassRewardItem[];
}
const getMarks = ({ claimed, lock }: BattlepassRewardItem) =>
  [claimed, lock].map(({ active }) => Number(active)).join("");

it("presents the season's best reward first, then grants the rewards of the levels reached", async () => {
  vi.mocked(BattlePassData.isNeedPopTitleWindow).mockRestore();
  expect(getHallIcon().active).toBe(true);
  expect(getTextAt(getHallIcon(), "time:lab")).toEqual(expect.stringMatching(/\d/));
  game.tap(findNodeAt(getHallIcon(), "inner:but"));
  const featured = await game.findWindow<BaseWindow>(FEATURED);
  expect(getTextAt(featured.node, "ui.name:lab")).toContain("、");
  expect(findNodeAt(featured.node, "role").children).toHaveLength(6);
  const quality = findNodeAt(featured.node, "ui.layout.quality").getComponent<Sprite>("Sprite");
  await game.waitUntil(() => quality?.frame?.path === "images/item/quality_S");
  featured.close();
  await game.play(0.5);

  const { window, page } = await open();
  expect(countWindows(FEATURED)).toBe(0);
  expect(countWindows(BUY)).toBe(0);
  expect(getTextAt(window.node, "top.pro_panel.level:lab")).toBe("1");
  expect(getSlots(page, 1).map(getMarks)).toEqual(["00", "01", "01"]);
  game.tap(findNodeAt(getSlots(page, 1)[0].node, "click:but"));
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
  expect(getSlots(page, 1).map(getMarks)).toEqual(["10", "01", "01"]);

  // A tap on the season's best reward opens a window of its own. Other locked rewards only have a tooltip.
  game.tap(findNodeAt(getSlots(page, 1)[2].node, "click:but"));
  (await game.findWindow<BaseWindow>(FEATURED)).close();
  await game.play(0.5);
  game.tap(findNodeAt(getSlots(page, 2)[1].node, "click:but"));
  await game.findWindow<BaseWindow>("gift_item_tips");
});

it("unlocks the tracks with their passes, and lets the player choose from the best reward's box", async () => {
  player.record.BattlePassMgr.BattlePassItems.getOrCreate(1201).Normal = 1;
  await addExperience(20 * 4);
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  const { window, page } = await open(true);
  const offers = await openOfferWindows();
  expect(offers.map(({ node }) => getTextAt(node, "ui.gift_title.price:lab"))).toEqual([
    "Supreme",
    "Advanced",
  ]);
  game.tap(findNodeAt(offers[0].node, "ui.buyPass:but"));
  expect(pay.mock.calls[0][0]).toMatchObject({ productId: "H5_P20551_BP121" });
  const [senior, advanced] = offers;
  // Lists each item once, with its total count for the season.
  const rewards = await game.waitUntil(() => {
    const found = advanced.node.getComponentsInChildren<RewardItem>("battlepass_buy_pop_reward_item");
    return found.length > 5 ? found : undefined;
  });
  expect(rewards.map(({ itemId, count }) => [itemId, count]).slice(0, 3)).toEqual([
    [11011001, 6500],
    [11011004, 15],
    [11012002, 30],
  ]);
  game.tap(findNodeAt(senior.node, "ui.close:but"));
  await game.play(0.5);
  expect(countWindows(BUY), "the other offer stays open").toBe(1);

  const tip = vi.spyOn(GF, "showTip");
  await buy("BP12");
  expect(tip).toHaveBeenCalledWith("i18n_836", false);
  const rewardWindow = await game.findWindow<BaseWindow>("reward_show_window");
  expect(rewardWindow.showParam).toMatchObject({
    rewards: [{ count: 15_000 }, { count: 150 }, { count: 1 }],
  });
  rewardWindow.close();
  expect(getTextAt(advanced.node, "ui.buyPass:but.price:lab")).toBe("Purchase Complete");
  advanced.close();
  await game.play(0.5);
  expect(getTextAt(window.node, "top.pro_panel.level:lab")).toBe("15");
  page.list.scrollToIndexItem(0);
  await game.play(0.3);
  expect(getSlots(page, 1).map(getMarks)).toEqual(["10", "00", "01"]);
  game.tap(findNodeAt(getSlots(page, 1)[1].node, "click:but"));
  const chooser = await game.findWindow<BaseWindow>("select_reward_window");
  chooser.close();
  await game.play(0.5);
  expect(player.record.BattlePassMgr.BattlePassItems.get(1201)?.Advanced).toBe(0);
});

it("rewards tasks with experience, weekly ones only after a pass was bought", async () => {
  const { window } = await open();
  window.node.getComponentInChildren<TabContainer>("tab_container")?.changeTab(1);
  const page = await game.waitUntil(() =>
    window.node.getComponentInChildren<BattlepassTaskPage>("battlepass_task_page"),
  );
  await game.waitUntil(() => page.list?.itemInitCompleted && page.list.getVisibleCellList().length);
  const [first] = page.list.getVisibleCellList() as BattlepassTaskCell[];
  const flights: ItemFlight[] = [];
  Notifier.listen(GameEventType.FlyItem, (flight) => flights.push(flight), flights);
  const { Level, Count } = BattlePassData.getExperience() ?? {};
  game.tap(findNodeAt(first.node, "click:but"));
  await game.waitUntil(() => flights.length);
  await game.play(0.3);
  Notifier.ignoreScope(flights);
  expect(flights).toMatchObject([{ itemId: 11110012, itemNum: 5, flyType: 3 }]);
  expect(BattlePassData.getExperience()?.Level).toEqual(Level);
  expect(BattlePassData.getExperience()?.Count).toEqual((Count ?? 0) + 5);
  const weekly = (page.list.cellDatalist as { poolId: number }[]).findIndex(({ poolId }) => poolId === 13);
  page.list.scrollToIndexItem(weekly);
  await game.play(0.3);
  const findCell = () =>
    page.list.getVisibleCellList().find(({ node }) => node.cellID === weekly) as BattlepassTaskCell;
  expect(getTextAt(findCell().node, "title_name:lab")).toBe("Weekly");
  expect(findCell().lock.active).toBe(true);
  await changeRecord(() => give(player.record, [{ itemId: ADVANCED_VOUCHER_ID, count: 1 }]));
  expect(findCell().lock.active).toBe(false);
});

it("closes at the end of the season, and returns with the next one", async () => {
  await open();
  await game.openWindow("battlepass_buy_pop_window", 1);
  const logError = vi.spyOn(console, "error");
  // Changes only the client's record, because the server would start the next season at the next message.
  const clientRecord = GameDataPlayer.getGamePlayer();
  // Seasons end on a full second.
  clientRecord.BattlePassMgr.EndTime = (ServerTime.getServerTime() + 2) * 1000;
  handleDirtys(clientRecord);
  expect(getHallIcon().active).toBe(true);
  await game.play(4.5);
  const windows = [countWindows("battlepass_window"), countWindows("battlepass_buy_pop_window")];
  expect([...windows, getHallIcon().active]).toEqual([0, 0, false]);
  expect(logError).not.toHaveBeenCalled();
  await changeRecord(() => {
    player.record.BattlePassMgr.EndTime += 1000;
  });
  expect(getHallIcon().active).toBe(true);
  expect(getTextAt(getHallIcon(), "time:lab")).toEqual(expect.stringMatching(/\d/));
});

it("sells the new season's pass in an offer that was already open", async () => {
  await changeRecord(() => give(player.record, [{ itemId: ADVANCED_VOUCHER_ID, count: 1 }]));
  const offer = await game.openWindow<BaseWindow>(BUY, 1);
  const getPrice = () => getTextAt(offer.node, "ui.buyPass:but.price:lab");
  expect(getPrice()).toBe("Purchase Complete");
  await changeRecord(() => {
    device.shiftWallClock(player.record.BattlePassMgr.EndTime - clock.now());
    services.service.settleOnlinePlayers();
  });
  expect(getPrice()).toBe("$9.99");
});
