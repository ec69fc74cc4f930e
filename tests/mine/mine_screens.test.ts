import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import { FightManager } from "#scripts/fight/fight_manager";
import { getBlockKey, MineTool } from "#scripts/game_data/rules/mine_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { openWindow } from "#scripts/global/windows/open_window";
import { arePopupsHeld } from "#scripts/global/windows/popup_queue";
import gamedata_mine from "#scripts/mine/gamedata_mine";
import type { MineDigEffects } from "#scripts/mine/mine_dig_effects";
import type { MineEntrance } from "#scripts/mine/mine_entrance";
import type { MineMainWindow } from "#scripts/mine/mine_main_window";
import { MineMessage } from "#scripts/mine/mine_message";
import type { MineRewardWindow } from "#scripts/mine/mine_reward_window";
import { mine_utils } from "#scripts/mine/mine_utils";
import { sendRequest } from "#scripts/protocol/send_request";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { ORE_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const { Pickaxe, Drill, Dynamite, GoldenPickaxe } = MineTool;
const CHEST_ORE_TYPE = 18;
const CHEST_BOX_ID = 11080020;

let game: OpenGame;
let player: Player;
let services: RealServices;
let window: MineMainWindow;

beforeAll(async () => {
  game = await openGame();
  // Disable the fights of the main line, whose defeats are announced over the mine.
  vi.spyOn(FightManager, "init").mockReturnValue();
  ({ player, services } = await playUnlockedGame(game));
  services.service.settleOnlinePlayers();
  await game.play(3);
}, 60_000);

/** Starts each test at the top of the mine. */
beforeEach(async () => {
  await resetGame(game);
  seedRandom(3);
  const mine = player.record.MineManager;
  for (const key of mine.Items.keys()) mine.Items.remove(key);
  for (const key of mine.Molds.keys()) mine.Molds.remove(key);
  Object.assign(mine, { Deep: 0, DeepEnd: 0 });
  for (const tool of [Pickaxe, Drill, Dynamite, GoldenPickaxe]) setToolCount(tool, 0);
  await awaitResponse(sendRequest("MineOpen"));
  if (window) window.grid.viewDepth = -1;
  window = await game.openWindow<MineMainWindow>("mine_main_window");
  await game.play(0.6);
  return () => seedRandom();
});

/** Lets the game run until the response arrives. */
async function awaitResponse(response: Promise<unknown>) {
  await game.play(0.2);
  await response;
}

function setToolCount(tool: number, count: number) {
  getOrCreateStack(player.record, tool).Count = count;
}

async function syncClient() {
  services.service.deliver();
  await game.play(0.2);
}

const getServerCell = (x: number, y: number) =>
  player.record.MineManager.Items.get(getBlockKey(x, y)) as MineItem;
const getBlockNode = (x: number, y: number) => window.grid.mineItemComps.get(getBlockKey(x, y))?.node as Node;
const tapAt = (x: number, y: number) => game.tap(getBlockNode(x, y));
const countMarkedCells = (name: string) =>
  window.grid.selectLayer.children.filter((frame) => frame.getChildByName(name)?.active).length;
const getEffects = () => window.effects as MineDigEffects;

it("breaks a block, collects its ore, and follows the player down", async () => {
  const finished = vi.fn();
  Notifier.listen(GameEventType.MINE_FINISH_DIG, finished, finished);
  const tip = vi.spyOn(getEffects(), "showTip");
  const fly = vi.spyOn(getEffects(), "fly");
  const debris = vi.spyOn(getEffects(), "throwDebris");
  const ore = getOrCreateStack(player.record, ORE_ID).Count;
  expect(window.depth.text).toBe("6 ft");
  expect(window.grid.mineItemComps.size).toBe(48);
  tapAt(2, 6);
  expect(arePopupsHeld("result"), "the guide waits for the result").toBe(true);
  await game.play(0.2);
  const wonOre = getOrCreateStack(player.record, ORE_ID).Count - ore;
  expect(tip.mock.calls.map(([, ...what]) => what)).toEqual([[ORE_ID, wonOre, 0]]);
  expect(fly).toHaveBeenCalledTimes(1);
  expect(debris).toHaveBeenCalledTimes(1);
  expect(finished).toHaveBeenCalledTimes(1);
  await game.play(1);
  expect(window.depth.text).toBe("7 ft");
  expect(window.grid.grids.y).toBe(90);
  expect(window.grid.firstVisibleDepth).toBe(2);
  expect(window.pickaxes.num?.text).toBe("99");

  // The first hit only cracks a stone.
  tapAt(3, 6);
  await game.play(1.1);
  expect(getServerCell(3, 6).HP).toBe(2);
  expect(debris).toHaveBeenCalledTimes(1);
  Notifier.ignoreScope(finished);
});

it("refuses a second dig during the first one, and shows why a block can't be dug", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue();
  const countPickaxes = () => player.record.BagManager.get(Pickaxe)?.Count;
  tapAt(2, 6);
  tapAt(4, 6);
  await game.play(0.2);
  expect(tips.mock.calls).toEqual([["i18n_928", false]]);
  expect(countPickaxes()).toBe(99);
  await game.play(1);
  tips.mockClear();
  // On a slow connection, the result of the first dig is unknown until the response arrives.
  let respond = (_answer: object) => {};
  const lateResponse = new Promise<object>((resolve) => {
    respond = resolve;
  });
  const reqOpen = vi.spyOn(MineMessage, "reqOpen").mockReturnValue(lateResponse);
  tapAt(4, 6);
  await game.play(2);
  tapAt(4, 6);
  expect(tips.mock.calls).toEqual([["i18n_928", false]]);
  expect(reqOpen).toHaveBeenCalledTimes(1);
  respond({});
  await game.play(1);
  reqOpen.mockRestore();
  tips.mockClear();
  tapAt(1, 2);
  tapAt(3, 5);
  window.selectTool(Drill);
  tapAt(4, 6);
  window.selectTool(GoldenPickaxe);
  tapAt(4, 6);
  expect(tips.mock.calls.map(([key]) => key)).toEqual(["i18n_930", "i18n_931", "i18n_932", "i18n_729"]);
  // Dynamite isn't used up if there are no blocks within its reach.
  for (const cell of player.record.MineManager.Items.values()) cell.SlotType = SlotType.Blank;
  await syncClient();
  const sticks = getOrCreateStack(player.record, Dynamite).Count;
  window.selectTool(Dynamite);
  tapAt(3, 5);
  await game.play(0.2);
  expect(tips.mock.lastCall).toEqual(["i18n_931"]);
  expect(getOrCreateStack(player.record, Dynamite).Count).toEqual(sticks);
  // The pickaxe is selected again, even after a refused dig.
  expect(window.digging.curDigItemId).toBe(Pickaxe);
});

it.each([
  ["dynamite", Dynamite],
  ["drill", Drill],
])("clears all marked blocks with the %s", async (_name, tool) => {
  const booms = vi.spyOn(getEffects(), "boom");
  window.selectTool(tool);
  const { x, y, width, height } = getBlockNode(3, 5).worldBox;
  touches.start(1, x + width / 2, y + height / 2);
  const markedCount = countMarkedCells("green");
  expect(markedCount).toEqual(tool === Drill ? 9 : 13);
  expect(countMarkedCells("red")).toBe(0);
  touches.end(1, x + width / 2, y + height / 2);
  await game.play(0.2);
  expect(window.digging.lastDiggingTime).toBeGreaterThan(0);
  await game.play(2);
  expect(window.digging.lastDiggingTime).toBe(0);
  expect(countMarkedCells("green")).toBe(0);
  expect(booms.mock.calls.length).toBeGreaterThan(1);
  expect(getServerCell(3, 6).SlotType).toBe(SlotType.Blank);
});

it("ignores the second tap of a double tap that opens it, and accepts all later taps", async () => {
  const { x, y } = getBlockNode(2, 6).worldPosition;
  window.close();
  await game.play(0.5);
  touches.start(1, x, y);
  touches.end(1, x, y);
  openWindow("mine_main_window");
  await game.waitUntil(() => getBlockNode(2, 6));
  // The second tap doesn't mark blocks either if the pointer moves a little.
  touches.start(1, x, y);
  touches.move(1, x + 3, y);
  touches.end(1, x + 3, y);
  expect(countMarkedCells("green")).toBe(0);
  const pickaxeCounts: (number | undefined)[] = [];
  for (const seconds of [0.5, 0.2]) {
    tapAt(2, 6);
    await game.play(seconds);
    pickaxeCounts.push(player.record.BagManager.get(Pickaxe)?.Count);
  }
  expect(pickaxeCounts).toEqual([100, 99]);

  // A fast player taps while the view is moving down. The next tap still digs.
  const { touchBlock } = window.scenery;
  await game.waitUntil(() => touchBlock.active);
  touches.start(1, x, y);
  touches.end(1, x, y);
  await game.waitUntil(() => !touchBlock.active);
  tapAt(2, 7);
  await game.play(0.2);
  expect(player.record.BagManager.get(Pickaxe)?.Count).toBe(98);
});

it("shows all blocks after a double tap that opens it", async () => {
  const { size } = window.grid.mineItemComps;
  window.close();
  await game.play(0.5);
  openWindow("mine_main_window");
  await game.waitUntil(() => getBlockNode(1, 1));
  openWindow("mine_main_window");
  await game.play(1);
  expect(window.grid.mineItemComps.size).toBe(size);
});

it("a double tap that closes a reward digs nothing, even if the view is moving", async () => {
  const { x, y } = getBlockNode(2, 6).worldPosition;
  const tapThere = () => {
    touches.start(1, x, y);
    touches.end(1, x, y);
  };
  tapThere();
  window.digShow.takeRewards({}, { [getBlockKey(2, 6)]: [[GEM_ID, 5]] });
  const rewards = await game.findWindow<MineRewardWindow>("mine_reward_window");
  const { touchBlock } = window.scenery;
  expect(touchBlock.active).toBe(true);
  // Wait while the player looks at the reward.
  await game.play(0.5);
  tapThere();
  await game.waitUntil(() => !touchBlock.active);
  tapThere();
  await game.play(0.2);
  expect(rewards.isShow).toBe(false);
  expect(player.record.BagManager.get(Pickaxe)?.Count).toBe(99);
});

it("ends an explosion even if the dynamite's animation has no event for it", async () => {
  const play = window.digShow.dynamite.play.bind(window.digShow.dynamite);
  vi.spyOn(window.digShow.dynamite, "play").mockImplementation((name) => {
    const playing = play(name);
    playing.motion = { ...playing.motion, events: [] };
    return playing;
  });
  window.selectTool(Dynamite);
  tapAt(3, 5);
  await game.play(1.5);
  expect(window.digging.lastDiggingTime).toBe(0);
});

it("leaves a chest in its place until the player opens it, which works once", async () => {
  getServerCell(2, 6).OreType = CHEST_ORE_TYPE;
  await syncClient();
  tapAt(2, 6);
  await game.play(1.2);
  expect(getServerCell(2, 6).BoxId).toBe(CHEST_BOX_ID);
  setToolCount(Pickaxe, 0);
  await syncClient();
  tapAt(2, 6);
  tapAt(2, 6);
  // The reward is shown even if the player leaves immediately.
  window.close();
  const rewards = await game.findWindow<MineRewardWindow>("mine_reward_window");
  expect(getServerCell(2, 6).BoxId).toBe(0);
  expect(rewards.title.text).toEqual(expect.stringMatching(/^Prize.claimed$/));
  rewards.close();
  await game.play(0.5);
  expect(window.digShow.queue.isPopRewardWindow).toBe(false);
});

it("shows each reward once, even if the player digs before a chest has opened", async () => {
  Object.assign(getServerCell(3, 5), { OreType: CHEST_ORE_TYPE, BoxId: CHEST_BOX_ID });
  await syncClient();
  const tip = vi.spyOn(getEffects(), "showTip");
  await services.delayResponses(async () => {
    tapAt(3, 5);
    await game.play(0.1);
    tapAt(2, 6);
  });
  await game.play(1);
  const shownItems = tip.mock.calls.map(([, item]) => item);
  expect(shownItems.length).toBe(2);
  expect(shownItems.indexOf(ORE_ID)).toBe(1);
});

it("shows bonuses from research and events above the block, and event rewards in a window", async () => {
  const tip = vi.spyOn(getEffects(), "showTip");
  const { digShow } = window;
  const key = getBlockKey(2, 6);
  const gems = [5, 7].map((count): [number, number] => [GEM_ID, count]);
  digShow.lingshiAddition = 0.1;
  digShow.takeRewards({ [key]: [ORE_ID, 110] }, { [key]: gems });
  const cell = mine_utils.getMineItemByPosition(2, 6) as MineItem;
  cell.HP = 0;
  const done = vi.fn(() => arePopupsHeld("result"));
  digShow.playDig({ cell, tool: Pickaxe, firstDepth: 1, lastDepth: 7 }, done);
  expect(done, "the guide waits for the result").toHaveReturnedWith(true);
  const { x, y } = getBlockNode(2, 6).worldPosition;
  expect(tip.mock.calls).toEqual([
    [{ x, y }, ORE_ID, 100, 10],
    [{ x, y: y + 100 }, GEM_ID, 5],
    [{ x, y: y + 160 }, GEM_ID, 7],
  ]);
  expect(done).toHaveBeenCalledTimes(1);
  const rewards = await game.findWindow<MineRewardWindow>("mine_reward_window");
  expect(rewards.showParam.rewards).toEqual({ [GEM_ID]: 12 });
  expect(rewards.title.text).toBe("Event Reward");
});

it("uses golden pickaxes if there are no others, and offers more tools for an ad", async () => {
  setToolCount(Pickaxe, 0);
  setToolCount(GoldenPickaxe, 3);
  setToolCount(Drill, 0);
  await syncClient();
  const { pickaxe, drill } = window;
  expect(pickaxe.numberLabel.text).toBe("3");
  expect(pickaxe.video.active).toBe(true);
  expect(pickaxe.adsLeftLabel.text).toBe("2/2");
  expect(pickaxe.adRewardLabel.text).toBe("X15");
  expect(window.digging.curDigItemId).toBe(GoldenPickaxe);
  game.tap(drill.videoButton);
  game.tap(drill.videoButton);
  const rewards = await game.findWindow<MineRewardWindow>("mine_reward_window");
  await game.play(0.3);
  expect(drill.numberLabel.text).toBe("1");
  expect(drill.video.active).toBe(false);
  rewards.close();
  await game.play(0.5);
  window.selectTool(Drill);
  game.tap(pickaxe.videoButton);
  (await game.findWindow<MineRewardWindow>("mine_reward_window")).close();
  expect(window.digging.curDigItemId, "the selected tool stays").toBe(Drill);
});

it("digs where a tool is dropped, selects it after a short drag, and keeps it if canceled", async () => {
  const tile = window.dynamite.node.worldBox;
  const x = tile.x + tile.width / 2;
  const y = tile.y + tile.height / 2;
  touches.start(1, x, y);
  touches.move(1, x + 10, y);
  expect(window.dynamite.draggedNode.x).toBe(0);
  touches.end(1, x + 10, y);
  expect(window.digging.curDigItemId).toBe(Dynamite);

  const goal = getBlockNode(3, 5).worldPosition;
  const countDynamite = () => player.record.BagManager.get(Dynamite)?.Count;
  touches.start(1, x, y);
  touches.move(1, goal.x, goal.y);
  expect(countMarkedCells("green")).toBe(13);
  touches.cancel(1);
  await game.play(1.5);
  expect(countDynamite()).toBe(3);
  expect(countMarkedCells("green")).toBe(0);
  expect(window.digging.curDigItemId).toEqual(Pickaxe);
  touches.start(1, x, y);
  touches.move(1, goal.x, goal.y);
  touches.end(1, goal.x, goal.y);
  await game.play(1.5);
  expect(countDynamite()).toBe(2);
  expect(window.dynamite.draggedNode.position).toEqual({ x: 0, y: 0 });
});

it("counts new pickaxes while it is open, and makes the server add them to the bag", async () => {
  setToolCount(Pickaxe, 0);
  await syncClient();
  await awaitResponse(sendRequest("MineCheckTieGao"));
  gamedata_mine.updateCD({ cd: 4, cdLeft: 4 });
  // The countdown is updated once a second.
  await game.play(2);
  expect(window.countdown.text).toMatch(/^00:0[23]$/);
  gamedata_mine.updateCD({ cd: 7200, cdLeft: 3725 });
  expect(window.countdown.text).toBe("62:05");
  gamedata_mine.updateCD({ cd: 600, cdLeft: 0 });
  expect(gamedata_mine.getItemCount(Pickaxe)).toBe(1);
  gamedata_mine.updateCD({ cd: 0 });
  expect(gamedata_mine.cd).toBe(600);
  // The server hasn't added a pickaxe yet, and only its clock counts.
  await game.play(1.2);
  expect(gamedata_mine.getItemCount(Pickaxe)).toBe(0);
  // No pickaxes are added above the limit, so there is no countdown.
  setToolCount(Pickaxe, gamedata_mine.tiegaoMaxNum);
  await syncClient();
  await game.play(1.2);
  expect(window.countdown.text).toBe("");
  expect(window.countdownBox.active).toBe(false);
});

it("shows on its button how many pickaxes were added since the last visit", async () => {
  window.close();
  setToolCount(Pickaxe, 0);
  player.record.MineManager.LastRefreshTime -= 5 * (gamedata_mine.cd ?? 0);
  await syncClient();
  // Nothing has requested the number since the login.
  gamedata_mine.lastRecoveryTime = 0;
  Jump.to(JumpTarget.TerritoryMineView);
  const entrance = await game.waitUntil(() =>
    engine.scene.getComponentInChildren<MineEntrance>("mine_entrance"),
  );
  await game.play(0.5);
  expect(entrance.num?.text).toBe("5");
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.TERRITORY_MINE, { close: true });
});

it("reopens at the player's last position", async () => {
  tapAt(2, 6);
  window.close();
  await game.play(0.5);
  window = await game.openWindow<MineMainWindow>("mine_main_window");
  await game.play(0.6);
  expect(window.depth.text).toBe("7 ft");
  expect(window.grid.grids.y).toBe(90);
  expect(window.digging.lastDiggingTime).toBe(0);
  expect(window.grid.mineItemComps.get(getBlockKey(2, 6))?.tile.frame?.path).toContain("tile_blank");
});

it("shows the contents of open treasures in rows that the player leaves behind", async () => {
  Object.assign(getServerCell(3, 1), { OreType: 16, BoxId: 11080015 });
  await syncClient();
  const tip = vi.spyOn(getEffects(), "showTip");
  tapAt(2, 6);
  await game.play(0.2);
  expect(tip.mock.calls.map(([, item, count]) => [item, count])).toContainEqual([Dynamite, 1]);
});
