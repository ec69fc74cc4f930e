import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { Node } from "#engine/node";
import { tapGuard } from "#engine/tap_guard";
import { touches } from "#engine/touch";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { DigTreasureData } from "#scripts/dig_treasure/dig_treasure_data";
import type { DigTreasureHelp } from "#scripts/dig_treasure/dig_treasure_help";
import type { RewardShowWindow } from "#scripts/dig_treasure/dig_treasure_reward_window";
import type { DigTreasureWindow } from "#scripts/dig_treasure/dig_treasure_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { countItem } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import { handlers } from "#server/game/events/dig_treasure";
import { GEM_ID } from "#server/game/items";
import { SHOVEL_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const EVENT_ID = 25;
/** State of a block that was dug up. */
const DUG = 2;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  // Offers would cover the event's windows.
  GameDataPopWinds.queueOffer = () => {};
  game = await openGame();
  play = await playUnlockedGame(game);
  await play.setItemCount(SHOVEL_ID, 5000);
}, 60_000);

beforeEach(async () => {
  await resetGame(game);
  // Start a new run, whose first board is still covered.
  getHunt().Version = 0;
  await play.change(() => play.services.service.bringUpToDate(play.player));
  // Remove won boxes, because the game would offer to open them.
  for (const { id } of unopenedBoxes.getAll()) await play.setItemCount(id, 0);
});

const getHunt = () => play.player.record.ActivityManager.TreasureHuntMgr;
const isBadgeLit = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.DigTreasure));
const getCoveredBlocks = () =>
  getHunt()
    .Gem.values()
    .flatMap(({ GemPosInfo }) => GemPosInfo.keys().filter((block) => GemPosInfo.get(block) === 1))
    .map(Number);

async function openHunt() {
  // Forget the previous tap. In the game it would have been somewhere else, so it wouldn't make the next one
  // count as too early.
  tapGuard.forgetTap();
  void DigTreasureData.showWindow();
  return game.findWindow<DigTreasureWindow>("dig_treasure_window");
}

const getBlockNode = (window: DigTreasureWindow, block: number) =>
  window.blocks.children[block].find("root.btn") as Node;

/** Digs and claims layer by layer until layer `last` is cleared, without a screen. */
function clearLayers(last: number) {
  for (;;) {
    for (const BlockId of getCoveredBlocks()) handlers.OpreationTreasureHunt?.(play.player, { BlockId }, []);
    if (getHunt().Level >= last) return;
    const claim = { level: getHunt().Level, SelectItemIds: [0], SelectType: 2 };
    handlers.GetTreasureHuntRewards?.(play.player, claim, []);
    handlers.OpenTreasureHunt?.(play.player, {}, []);
  }
}

it("shows the board of the new run to a player who returns immediately", async () => {
  const { leftTime = 0 } = DigTreasureData.getActTimeData()?.getTimeCmpInfo() ?? {};
  game.clock.shiftWallClock((leftTime - 4) * 1000);
  const { onClickShop } = await openHunt();
  const hasDugBlock = () => DigTreasureData.getTreasureHuntMgr()?.BlockRecords.values().includes(DUG);
  await Promise.all([DigTreasureData.requestClickBox(0), game.play(1)]);
  expect(hasDugBlock()).toBe(true);
  onClickShop();
  const tips = vi.spyOn(UIUtils, "showTip");
  await game.play(4);
  for (const window of ["dig_treasure_window", "common_shop_window"])
    expect(ViewFactory.findView(window)).toEqual([]);
  expect(tips.mock.calls, "the player is told why the windows closed").toEqual([["i18n_12109"]]);
  await openHunt();
  expect(hasDugBlock()).toBe(false);
});

it("opens the chest once all treasures are in their slots", async () => {
  const window = await openHunt();
  const getActiveSlots = () => window.slots.filter(({ node }) => node.active);
  expect(window.tiles.children.length).toBe(25);
  expect(window.blocks.children.length).toBe(25);
  expect(getActiveSlots().length).toBe(4);
  expect(window.chest.animation).toBe("loop");
  expect(window.panel.active).toBe(true);
  expect(window.claimButton.active).toBe(false);
  const blocks = getCoveredBlocks();
  const emptyBlock = window.blocks.children.findIndex((_node, block) => !blocks.includes(block));
  const shovels = countItem(play.player.record, SHOVEL_ID);
  const tips = vi.spyOn(UIUtils, "showTip");
  // Taps all treasures at the same time, one of them twice, and one block without a treasure.
  for (const block of [blocks[0], ...blocks, emptyBlock]) game.tap(getBlockNode(window, block));
  await game.play(3.5);
  expect(countItem(play.player.record, SHOVEL_ID)).toBe(shovels - blocks.length);
  expect(tips).not.toHaveBeenCalled();
  expect(isBadgeLit()).toBe(true);
  expect(window.blocks.children.some((block) => block.find("root")?.active)).toBe(false);
  expect(window.chest.animation).toBe("loop2");
  expect(window.panel.active).toBe(false);
  expect(window.claimButton.active).toBe(true);

  // The request for the next layer fails. Another tap on the chest repeats it.
  game.tap(window.claimButton);
  const rewards = await game.findWindow<RewardShowWindow>("dig_treasure_reward_window");
  await game.waitUntil(() => rewards.okButton.active);
  expect(rewards.row.children.length).toBe(1);
  expect(rewards.blocker.active).toBe(false);
  const refused = vi.spyOn(DigTreasureData, "requestBoard").mockResolvedValueOnce(false);
  game.tap(rewards.okButton);
  await game.play(0.5);
  expect(refused).toHaveBeenCalledTimes(1);
  expect(getHunt().Level).toBe(1);
  game.tap(window.claimButton);
  await game.play(1.5);
  expect(getHunt().Level).toBe(2);
  expect(window.panel.active).toBe(true);
  expect(window.chest.animation).toBe("loop");
  expect(isBadgeLit()).toBe(false);
});

it("doesn't dig with the second tap of a double tap on the rewards", async () => {
  const window = await openHunt();
  for (const block of getCoveredBlocks()) game.tap(getBlockNode(window, block));
  await game.waitUntil(() => window.claimButton.active);
  game.tap(window.claimButton);
  const { okButton } = await game.findWindow<RewardShowWindow>("dig_treasure_reward_window");
  await game.waitUntil(() => okButton.active);
  // Move the button up onto a block, as in later layers, where the board is larger.
  if (okButton.parent) okButton.parent.y += 150;
  const { x, y, width, height } = okButton.worldBox;
  const shovels = countItem(play.player.record, SHOVEL_ID);
  const spent: number[] = [];
  for (const seconds of [0, 0.3, 0.6]) {
    await game.play(seconds);
    touches.start(1, x + width / 2, y + height / 2);
    touches.end(1, x + width / 2, y + height / 2);
    await game.play(0.1);
    spent.push(shovels - countItem(play.player.record, SHOVEL_ID));
  }
  expect(spent).toEqual([0, 0, 1]);
});

it("shows what happened while the connection was lost", async () => {
  const window = await openHunt();
  const [first, second] = getCoveredBlocks();
  handlers.OpreationTreasureHunt?.(play.player, { BlockId: first }, []);
  play.services.disconnect();
  game.tap(getBlockNode(window, second));
  await game.play(1);
  play.services.signIn(play.player.id);
  await game.play(2);
  const isCovered = (block: number) => window.blocks.children[block].find("root")?.active;
  expect(isCovered(first)).toBe(false);
  expect(isCovered(second)).toBe(true);
});

it("still shows all buried treasures if the connection is replaced while one flies to its slot", async () => {
  const window = await openHunt();
  const [gem] = getHunt()
    .Gem.values()
    .filter(({ GemPosInfo }) => GemPosInfo.has(1));
  const covered = gem.GemPosInfo.keys().filter((block) => gem.GemPosInfo.get(block) === 1);
  for (const block of covered) game.tap(getBlockNode(window, Number(block)));
  await game.waitUntil(() => window.flights.children.length > 0);
  await game.play(0.3);
  play.services.disconnect();
  play.services.signIn(play.player.id);
  await game.play(2);
  const buried = getHunt()
    .Gem.values()
    .filter(({ GemPosInfo }) => GemPosInfo.has(1));
  expect(window.gems.children.filter(({ active }) => active)).toHaveLength(buried.length);
  expect(buried.length).toBeGreaterThan(1);
});

it("grants the chests for the layers reached, down to the last layer", async () => {
  clearLayers(10);
  const window = await openHunt();
  const isCovered = (block: Node) => block.find("root")?.active;
  expect(window.blocks.children.some(isCovered), "every block is uncovered").toBe(false);
  const readStates = () =>
    window.milestones.children.map((chest) =>
      ["lock", "receive", "red"].find((part) => chest.find(`root.${part}`)?.active),
    );
  expect(readStates()).toEqual(["red", "red", "lock", "lock", "lock"]);
  expect(window.progress.progress).toBe(0.25);
  game.tap(window.milestones.children[0].find("root.box") as Node);
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
  expect(readStates()).toEqual(["receive", "red", "lock", "lock", "lock"]);
  const secondClaim = { total: 5, SelectItemIds: [0], SelectType: 2 };
  expect(() => handlers.GetTreasureHuntTotalRewards?.(play.player, secondClaim, [])).toThrow();
  game.tap(window.milestones.children[4].find("root.box") as Node);
  (await game.findWindow<BaseWindow>("com_box_tip_window")).close();
  window.close();

  clearLayers(35);
  const last = await openHunt();
  expect(last.slots.length).toBe(7);
  expect(last.claimButton.active).toBe(true);
  expect(last.cleared.active).toBe(false);
  game.tap(last.claimButton);
  const choice = await game.findWindow<BaseWindow>("select_reward_window");
  game.tap(choice.node.find("windowNode.sure_btn") as Node);
  const rewards = await game.findWindow<RewardShowWindow>("dig_treasure_reward_window");
  await game.waitUntil(() => rewards.okButton.active);
  expect(rewards.list.node.active).toBe(true);
  game.tap(rewards.okButton);
  await game.play(0.5);
  expect(last.cleared.active).toBe(true);
  expect(last.claimButton.active).toBe(false);
  expect(last.chest.animation).toBe("loop3");
  // One box was opened to choose its content. The others are offered once the player has seen the rewards.
  (await game.findWindow<BaseWindow>("open_boxes_window")).close();
  const again = { level: 35, SelectItemIds: [0], SelectType: 2 };
  expect(() => handlers.GetTreasureHuntRewards?.(play.player, again, [])).toThrow();
});

it("ends, mails unclaimed rewards, and starts again", async () => {
  const help = await game.openWindow<DigTreasureHelp>("dig_treasure_help");
  await game.waitUntil(() => help.rewards.itemInitCompleted);
  game.tap(help.node.find("bg.toggleGroup.Toggle2") as Node);
  await game.play(0.5);
  expect(help.rewards.cellDatalist?.length).toBe(35);
  expect(help.rowList.children.length).toBe(3);
  help.close();

  clearLayers(35);
  const claimed = { level: 35, total: 5, SelectItemIds: [0], SelectType: 2 };
  for (const claim of ["GetTreasureHuntRewards", "GetTreasureHuntTotalRewards"] as const)
    handlers[claim]?.(play.player, claimed, []);
  await openHunt();
  const row = ConfigLoad.ActivityConfigData.getOne(EVENT_ID);
  if (!row) throw new Error(`ActivityConfigData has no event ${EVENT_ID}`);
  const { RunTime } = row;
  onTestFinished(() => {
    row.RunTime = RunTime;
    SystemInfo.isEnabledDigTreasure = 1;
    DigTreasureData.initActTime();
  });
  const { Mails } = play.player.record.MailMgr;
  const mailCount = Mails.size;
  row.RunTime = (getNowInSeconds() - (DigTreasureData.getActTimeData()?.startTs ?? 0) + 30) / 60;
  DigTreasureData.initActTime();
  await game.play(32);
  expect(ViewFactory.findView("dig_treasure_window")).toEqual([]);
  await play.change(() => play.services.service.bringUpToDate(play.player));
  expect(Mails.size).toBe(mailCount + 1);
  const gems = Mails.values().flatMap(({ MailRewards }) =>
    MailRewards.values().filter(({ ItemId }) => ItemId === GEM_ID),
  );
  expect(gems.at(-1)?.Count, "gems of all unclaimed chests").toBe(3000 + 5000 + 8000 + 12_000);
  expect(getHunt().Level).toBe(1);
  expect(getHunt().MaxLevel).toBe(0);
  expect(getHunt().TotalRewardsRecords.size).toBe(0);
  const late = { level: 35, total: 25, SelectItemIds: [0], SelectType: 2 };
  for (const claim of ["GetTreasureHuntRewards", "GetTreasureHuntTotalRewards"] as const)
    expect(() => handlers[claim]?.(play.player, late, [])).toThrow("JustEnded");
  // The chests of the last run were mailed, so they no longer light the badge.
  expect(isBadgeLit()).toBe(false);
  SystemInfo.isEnabledDigTreasure = 0;
  DigTreasureData.initActTime();
  expect(DigTreasureData.isOpen()).toBe(false);
  DigTreasureData.checkActState();
  expect(isBadgeLit()).toBe(false);
});
