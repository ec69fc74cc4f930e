import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { PartyData } from "#scripts/celebration/party/party_data";
import { PartyLevelItem } from "#scripts/celebration/party/party_level_item";
import type { PartyMainView } from "#scripts/celebration/party/party_main_view";
import type { PartyRankWindow } from "#scripts/celebration/party/party_rank_window";
import type { TreasuryAllRewardWindow } from "#scripts/celebration/treasury/treasury_all_reward_window";
import { TreasuryData } from "#scripts/celebration/treasury/treasury_data";
import type { TreasuryMainView } from "#scripts/celebration/treasury/treasury_main_view";
import type { TreasuryShowRewardWindow } from "#scripts/celebration/treasury/treasury_show_reward_window";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { ComBoxTipWindow } from "#scripts/global/windows/com_box_tip_window";
import { arePopupsHeld } from "#scripts/global/windows/popup_queue";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { getOrCreateStack } from "#server/game/bag";
import { recordContribution } from "#server/game/celebration/cake_guests";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { CREAM_ID } from "../support/items";
import { resetGame } from "../support/real_services";
import { findNodeAt, getTextAt, isLit } from "../support/screen_contents";
import { type Celebration, openGameWithCelebration } from "./game_with_celebration";

const PARTY_PART_ID = 11;
const TREASURY_PART_ID = 8;
const KEY_ID = 11022042;
/** Maximum time between two results of a draw. */
const MAX_RESULT_SECONDS = 0.12 * 25 + 1.2;

let game: Celebration["game"];
let play: Celebration["play"];
let openPage: Celebration["openPage"];

beforeAll(async () => {
  seedRandom(7);
  ({ game, play, openPage } = await openGameWithCelebration());
  // Never offer to open boxes among the rewards, because that window would catch the taps.
  unopenedBoxes.offerNextBox = () => {};
}, 60_000);

/** Begins a new run, in which the player has keys and cream, but hasn't done anything yet. */
beforeEach(async () => {
  const { record, players, id } = play.player;
  const { BirthdayPartyManager: party, BaoKuActManager: treasury } = record.ActivityManager;
  Object.assign(party, { Score: 0, RewardLevel: 1, ServerRewardLevel: 0, FreeTime: 0 });
  recordContribution(players, id, 0);
  treasury.ConsumeItemCnt = 0;
  treasury.RewardHistory.clear();
  getOrCreateStack(record, KEY_ID).Count = 100;
  play.services.service.settleOnlinePlayers();
  await resetGame(game);
});

async function openTreasury() {
  const { hub, page } = await openPage<TreasuryMainView>(TREASURY_PART_ID);
  await skipPopups();
  return { page, mask: findNodeAt(hub.node, "windowNode.mask") };
}

async function closeWindow(name: string) {
  const window = await game.findWindow<BaseWindow>(name as never);
  window.close();
  await skipPopups();
  return window;
}

/** Waits for the window that announces the new power, because it blocks touches at first. */
const skipPopups = () => game.play(1.5);

it("builds the cake with all available cream while the button is held", async () => {
  await play.setItemCount(CREAM_ID, 0);
  const { page } = await openPage<PartyMainView>(PARTY_PART_ID);
  const button = page.build.node;
  const press = async (seconds: number) => {
    button.emit("touch-start");
    await game.play(seconds);
    button.emit("touch-end");
    await game.play(0.5);
  };
  expect(page.portionLabel.text).toBe("1");
  expect(page.portionLabel.color).toBe("#ff8a7d");
  await press(1);
  // Holding the button opens only one window.
  expect(ViewFactory.findView("obtain_window")).toHaveLength(1);
  await closeWindow("obtain_window");

  const portions: string[] = [];
  for (const count of [9, 10, 57, 250]) {
    await play.setItemCount(CREAM_ID, count);
    portions.push(String(page.portionLabel.text));
  }
  expect(portions).toEqual(["1", "10", "50", "100"]);
  const before = PartyData.allServerLv;
  await press(2.5);
  await closeWindow("obtain_window");
  expect(PartyData.total).toBe(250);
  expect(PartyData.lv).toBe(6);
  expect(page.score.text).toBe("250/260");
  expect(page.level.text).toBe("Lv6");
  expect(PartyData.allServerLv - before).toBeGreaterThanOrEqual(250);
  expect(Number(page.rank.text)).toBeGreaterThan(0);
});

it("grants the rewards for the party's levels one by one, then lists them all", async () => {
  await play.change(() => {
    play.player.record.ActivityManager.BirthdayPartyManager.Score = 250;
  });
  const { page } = await openPage<PartyMainView>(PARTY_PART_ID);
  const icon = findNodeAt(page.levelIcon.node, "btn");
  while (PartyData.isBoxAvailable()) {
    expect(isLit(RedDotKey.BirthdayPartyLevel)).toBe(true);
    game.tap(icon);
    await closeWindow("reward_show_window");
  }
  expect(PartyData.rLv).toBe(6);
  expect(isLit(RedDotKey.BirthdayPartyLevel)).toBe(false);
  game.tap(icon);
  const levels = await game.findWindow<BaseWindow>("party_level_window" as never);
  expect(levels.node.find("window.list")).toBeDefined();
  const findChest = () =>
    levels.node.getComponentsInChildren(PartyLevelItem).find(({ button }) => button.activeInHierarchy);
  game.tap((await game.waitUntil(findChest)).button);
  const preview = await game.findWindow<ComBoxTipWindow>("com_box_tip_window");
  expect(preview.title.text).toBe("Rewards");
  preview.close();
  levels.close();
  game.tap(findNodeAt(page.serverIcon.node, "btn"));
  await closeWindow("reward_show_window");
  expect(PartyData.serverLv).toBe(1);
});

it("offers a gift every day while the party runs", async () => {
  const { page } = await openPage<PartyMainView>(PARTY_PART_ID);
  expect(isLit(RedDotKey.BirthdayPartyDaily)).toBe(true);
  expect(page.giftButton.active).toBe(true);
  game.tap(page.giftButton);
  await closeWindow("reward_show_window");
  expect(isLit(RedDotKey.BirthdayPartyDaily)).toBe(false);
  expect(page.giftCheck.active).toBe(true);

  const passMidnight = async () => {
    Notifier.trigger(FrameEvent.TIME_ZERO);
    await game.play(0.2);
  };
  vi.spyOn(PartyData, "isDailyRed").mockReturnValue(true);
  await passMidnight();
  expect(isLit(RedDotKey.BirthdayPartyDaily)).toBe(true);
  expect(page.giftButton.active).toBe(true);
  vi.restoreAllMocks();
  // After the last day there is nothing left to claim.
  vi.spyOn(PartyData, "inOpenTime").mockReturnValue(false);
  await passMidnight();
  expect(isLit(RedDotKey.BirthdayPartyDaily)).toBe(false);
  expect(isLit(RedDotKey.BirthdayPartyServer)).toBe(false);
});

it("shows the guests in the ranking with their names as typed", async () => {
  await play.change(() => {
    play.player.record.StringPropMgr.nick = "i18n_27";
    play.player.record.ActivityManager.BirthdayPartyManager.Score = 99_000;
    getOrCreateStack(play.player.record, CREAM_ID).Count = 1;
  });
  void PartyData.requestBuild(1);
  await game.play(0.3);
  const window = await game.openWindow<PartyRankWindow>("party_rank_window" as never);
  await game.waitUntil(() => PartyData.self === 1);
  await game.play(0.5);
  const [first] = window.topPlayers;
  expect(first.nameLabel.text).toBe("i18n_27");
  expect(first.scoreLabel.text).toBe("99001");
  expect(window.rankLabel.text).toBe("1");
  expect(window.nameLabel.text).toBe("i18n_27(Server 1)");
  expect(PartyData.reward).toHaveLength(6);
  game.tap(findNodeAt(window.node, "window.reward"));
  await closeWindow("party_reward_window");
  // Nobody has joined the next party yet.
  const countGuests = () => window.list.getVisibleCellList().length;
  expect(countGuests()).toBeGreaterThan(0);
  PartyData.list = [];
  Notifier.trigger(FrameEvent.PARTY_RANK_DATA_READY);
  await game.play(0.5);
  expect(countGuests()).toBe(0);
  expect(window.listNone.active).toBe(true);
});

it("updates the player's rank after they add cream to the cake", async () => {
  const { page } = await openPage<PartyMainView>(PARTY_PART_ID);
  const build = async (score: number) => {
    await play.change(() => {
      play.player.record.ActivityManager.BirthdayPartyManager.Score = score;
      getOrCreateStack(play.player.record, CREAM_ID).Count = 1;
    });
    void PartyData.requestBuild(1);
    await game.play(2);
    return Number(page.rank.text);
  };
  expect(await build(0)).toBeGreaterThan(1);
  expect(await build(99_000)).toBe(1);
  // A tap on a reward of the ranking only opens its tooltip.
  game.tap(page.rankRewards.children[0]);
  await game.findWindow("gift_item_tips");
  expect(ViewFactory.findView("party_rank_window")).toEqual([]);
  await closeWindow("gift_item_tips");
  game.tap(page.namesLabel.node);
  await closeWindow("party_rank_window");
});

it("stops the belt at each reward, then shows all rewards together", async () => {
  await play.setItemCount(KEY_ID, 100);
  const { page, mask } = await openTreasury();
  const getBarTexts = () => [page.commonVault.count.text, page.superVault.count.text, page.total.text];
  seedRandom(7);
  expect(getBarTexts()[0]).toBe("0/4");
  expect(page.commonVault.node.scale).toBe(1);
  expect(page.superVault.node.scale).toBe(0);
  game.tap(findNodeAt(page.node, "one"));
  await game.waitUntil(() => mask.active);
  const first = await game.findWindow<TreasuryShowRewardWindow>("treasury_show_reward_window" as never);
  expect(TreasuryData.getConsumeItemCnt()).toBe(1);
  expect(getBarTexts()[0]).toBe("1/4");
  expect(mask.active).toBe(true);
  first.close();
  // The reward was a chest, so this window shows its content.
  await closeWindow("reward_show_window");
  expect([mask.active, arePopupsHeld("result")], "other popups may open again").toEqual([false, false]);

  game.tap(findNodeAt(page.node, "ten"));
  await game.play(MAX_RESULT_SECONDS);
  // While the belt is moving, taps can't skip it.
  game.tap(mask);
  await game.play(1);
  expect(ViewFactory.findView("treasury_show_reward_window")).toEqual([]);
  await game.play(6 * MAX_RESULT_SECONDS);
  const all = await game.findWindow<TreasuryShowRewardWindow>("treasury_show_reward_window" as never);
  await game.play(1);
  expect(all.holder.children.length).toBe(10);
  expect(page.total.text).toBe("Total Draws: 11");
  all.close();
  // Shows the extra reward for the three bars that are now full.
  await closeWindow("reward_show_window");
  expect(mask.active).toBe(false);
  await game.play(1);
  expect(ViewFactory.findView("treasury_show_reward_window")).toEqual([]);
});

it("switches between the two treasuries", async () => {
  const setDrawCount = (count: number) =>
    play.change(() => {
      play.player.record.ActivityManager.BaoKuActManager.ConsumeItemCnt = count;
    });
  const { page, mask } = await openTreasury();
  const getVaultStates = () => {
    const { commonVault, superVault } = page;
    return [commonVault.node.scale, commonVault.count.text, superVault.node.scale, superVault.count.text];
  };
  // Change the record without a draw on this page.
  await setDrawCount(4);
  expect(getVaultStates()[2]).toBe(1);
  expect(getVaultStates()[3]).toBe("0/1");
  game.tap(findNodeAt(page.node, "skip_row.skip"));
  void page.clickPlay(undefined, 1);
  await closeWindow("treasury_show_reward_window");
  await closeWindow("reward_show_window");
  expect(getVaultStates()).toEqual([1, "0/5", 0, "1/1"]);

  const again = await openTreasury();
  expect(again.page.skip.isChecked).toBe(true);
  game.tap(findNodeAt(page.node, "skip_row.skip"));
  await setDrawCount(9);
  void page.clickPlay(undefined, 1);
  await closeWindow("treasury_show_reward_window");
  await closeWindow("reward_show_window");
  expect(getVaultStates()).toEqual([0, "5/5", 1, "0/2"]);
  expect(mask.active).toBe(false);
});

it("never blocks the player, whatever happens to the draw", async () => {
  const { page, mask } = await openTreasury();
  const request = vi.spyOn(TreasuryData, "requestPlay");
  // Call the button's handler, because a window with earlier rewards may still cover the button.
  const draw = async () => {
    void page.clickPlay(undefined, 1);
    await game.play(0.3);
  };
  const respond = async (fields: object) => {
    Notifier.trigger("BaoKuDraw", fields);
    await game.play(0.3);
  };
  // The server refuses the draw.
  request.mockReturnValueOnce(new Promise(() => {}));
  await draw();
  expect(mask.active).toBe(true);
  await respond({ Code: Code.IllegalParameter });
  expect(mask.active).toBe(false);
  // The response is lost. It arrives when no request waits for it any more, and contains an unknown reward.
  request.mockResolvedValueOnce({ Code: CONNECTION_LOST });
  await draw();
  expect(mask.active).toBe(false);
  await respond({
    Code: 0,
    Data: [
      [999, 0],
      [15, 0],
    ],
  });
  const rewardWindow = await game.findWindow<TreasuryShowRewardWindow>(
    "treasury_show_reward_window" as never,
  );
  await game.play(0.5);
  expect(rewardWindow.holder.children).toHaveLength(1);
  rewardWindow.close();
  await game.play(0.5);
  // A response without rewards, and without a change of the record.
  request.mockReturnValueOnce(new Promise(() => {}));
  await draw();
  await respond({ Code: 0, Data: [] });
  expect(mask.active).toBe(true);
  await game.play(3);
  expect(mask.active).toBe(false);
});

it("shows a draw's rewards even if the next run closes its page", async () => {
  await play.setItemCount(KEY_ID, 20);
  for (const seconds of [0, 0.5]) {
    const { hub, page } = await openPage<TreasuryMainView>(TREASURY_PART_ID);
    page.skip.isChecked = false;
    void page.clickPlay(undefined, 10);
    await game.play(seconds);
    page.node.destroy();
    const won = await game.findWindow<TreasuryShowRewardWindow>("treasury_show_reward_window" as never);
    await game.play(1);
    expect(won.holder.children).toHaveLength(10);
    await closeWindow("treasury_show_reward_window");
    await closeWindow("reward_show_window");
    hub.close();
    await game.play(0.5);
  }
});

it("lists the odds of both treasuries, the open one first", async () => {
  const window = await game.openWindow<TreasuryAllRewardWindow>("treasury_all_reward_window" as never, 2);
  const rows = window.list.cellDatalist as {
    type: number;
    title?: string;
    data?: { showProbStr: string }[];
  }[];
  expect(rows.flatMap(({ title }) => title ?? [])).toEqual(["i18n_11924", "i18n_11923"]);
  expect(rows.length).toBe(12);
  expect(rows[1].data?.[0].showProbStr).toBe("1%");
  expect(rows.at(-1)?.data?.length).toBe(3);
  expect(getTextAt(window.node, "window.ribbon.title:lab")).toBe("Reward Table");
});
