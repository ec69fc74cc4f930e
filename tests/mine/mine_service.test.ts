import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { MineItem } from "#scripts/entity/mine_records";
import { SlotType } from "#scripts/entity/server_constants";
import { getBlockKey, getReachedBlocks, getVisibleRows, MineTool } from "#scripts/game_data/rules/mine_rules";
import { getOrCreateStack } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { ORE_ID } from "../support/items";

const { Pickaxe, Drill, Dynamite, GoldenPickaxe } = MineTool;
const PERIOD_MS = 600_000;
/** Depth that unlocks Dig for Home. */
const HOME_LANDS_DEPTH = 180;
const UNCLAIMED_MAIL_ID = 6;

let player: Player;
let now: number;
beforeEach(() => {
  seedRandom(3);
  now = clock.now();
  vi.spyOn(clock, "now").mockImplementation(() => now);
  player = createNewPlayer();
  player.record.MaxProgress = 220102096;
});
afterEach(() => {
  seedRandom();
  vi.restoreAllMocks();
});

const getMine = () => player.record.MineManager;
const getCell = (x: number, y: number) => getMine().Items.get(getBlockKey(x, y)) as MineItem;
const countItems = (itemId: number) => player.record.BagManager.get(itemId)?.Count ?? 0;
const openMine = () => sendRequest(player, "MineOpen");
const dig = (X: unknown, Deep: unknown, ItemType: unknown = Pickaxe) =>
  sendRequest(player, "MineDig", { Deep, X, ItemType });
const takeItem = (X: number, Deep: number) => sendRequest(player, "MineGetItem", { Deep, X });

/** Digs down to a depth, with enough pickaxes. */
function digDownTo(depth: number) {
  getOrCreateStack(player.record, Pickaxe).Count = 100_000;
  while (getMine().Deep < depth) {
    const litCells = getMine()
      .Items.values()
      .filter((cell) => cell.Bright && cell.SlotType !== SlotType.Blank);
    const { X, Y } = litCells.reduce((deepest, cell) => (cell.Y > deepest.Y ? cell : deepest));
    expect(dig(X, Y).Code).toBe(Code.Ok);
  }
}

it("unlocks at its stage, and gives the first tools once", () => {
  player.record.MaxProgress = 220102095;
  expect(openMine().Code).toBe(Code.Locked);
  expect(dig(2, 6).Code).toBe(Code.Locked);
  expect(getMine().DeepEnd).toBe(0);
  player.record.MaxProgress = 220102096;
  expect(openMine()).toEqual({ Code: Code.Ok, cd: 600, cdLeft: 600, TieGaoMax: 60 });
  openMine();
  expect([Pickaxe, Drill, Dynamite].map(countItems)).toEqual([100, 1, 3]);
  // The guide points at this block first.
  expect(getCell(2, 6).Bright).toBe(1);
  expect(getCell(2, 6).HP).toBe(1);
  expect(getMine().Deep).toBe(6);
});

it("breaks a block, gives its contents, and lights up its neighbors", () => {
  openMine();
  const { MineRewardData } = dig(2, 6);
  const [itemId, ore] = MineRewardData[getBlockKey(2, 6)];
  expect(itemId).toBe(ORE_ID);
  expect(countItems(ORE_ID)).toEqual(ore);
  expect(countItems(Pickaxe)).toBe(99);
  expect(getCell(2, 6)).toMatchObject({ SlotType: SlotType.Blank, OreType: 0, HP: 0 });
  expect(getCell(2, 7).Bright).toBe(1);
  expect(getCell(1, 6).Bright).toBe(1);
  expect(getMine().Deep).toBe(7);
  // Stones take three hits.
  const hits = [1, 2, 3].map(() => [dig(3, 6).Code, getCell(3, 6).HP]);
  expect(hits).toEqual([
    [Code.Ok, 2],
    [Code.Ok, 1],
    [Code.Ok, 0],
  ]);
});

it("refuses impossible digs, and uses up no tools for them", () => {
  openMine();
  expect(dig(3, 6, 11011001).Code).toBe(Code.IllegalParameter);
  expect(dig(2, 6, Drill).Code).toBe(Code.IllegalParameter);
  expect(dig(3, 5, Pickaxe).Code).toBe(Code.NothingToHit);
  expect(dig(1, 1).Code).toBe(Code.IllegalParameter);
  expect(dig(7, 5).Code).toBe(Code.IllegalParameter);
  expect(dig(2, 600).Code).toBe(Code.IllegalParameter);
  expect(dig("x", 6).Code).toBe(Code.IllegalParameter);
  expect(dig(2, 6, GoldenPickaxe).Code).toBe(Code.TooFewItems);
  expect(takeItem(3, 5).Code).toBe(Code.NotServed);
  expect([Pickaxe, Drill, Dynamite].map(countItems)).toEqual([100, 1, 3]);
});

it("clears all blocks within a tool's reach", () => {
  openMine();
  const getReachedCells = (tool: number, x: number, y: number) =>
    getReachedBlocks(tool, y, getMine().Deep).flatMap(([dx, dy]) => getCell(x + dx, y + dy) ?? []);
  for (const tool of [Dynamite, Drill]) {
    const cells = getReachedCells(tool, 3, 5);
    expect(dig(3, 5, tool).Code).toBe(Code.Ok);
    expect(cells.every((cell) => cell.SlotType === SlotType.Blank)).toBe(true);
  }
  const dynamiteLeft = countItems(Dynamite);
  expect([dig(3, 5, Dynamite).Code, countItems(Dynamite)], "no cells to blast").toEqual([
    Code.NothingToHit,
    dynamiteLeft,
  ]);
  expect(getVisibleRows(3)).toEqual({ first: 1, last: 7 });
  expect(getVisibleRows(11)).toEqual({ first: 6, last: 12 });
  // A drill in row 8, with rows 6 to 12 in view.
  const drilled = getReachedBlocks(Drill, 8, 11).map(([dx, dy]) => [3 + dx, 8 + dy]);
  expect(drilled).toEqual([...[6, 7, 8, 9, 10, 11, 12].map((y) => [3, y]), [2, 12], [4, 12]]);
});

it("gives treasures when they are picked up, or when their row is left behind", () => {
  openMine();
  Object.assign(getCell(2, 6), { OreType: 18 });
  expect(dig(2, 6).MineRewardData).toEqual({});
  expect(getCell(2, 6)).toMatchObject({ BoxId: 11080020, OreType: 18 });
  const [itemId, number] = takeItem(2, 6).MineReward;
  expect(countItems(itemId)).toBeGreaterThanOrEqual(number);
  expect(getCell(2, 6).BoxId).toBe(0);
  expect(takeItem(2, 6).Code).toBe(Code.NotServed);

  Object.assign(getCell(3, 5), { OreType: 19, BoxId: 11080021 });
  const neighborKey = getBlockKey(3, 5);
  let reward: unknown;
  getOrCreateStack(player.record, Pickaxe).Count = 100_000;
  while (!reward) {
    const litCells = getMine().Items.values();
    const next = litCells.filter((cell) => cell.Bright && cell.HP > 0).sort((a, b) => b.Y - a.Y)[0];
    reward = dig(next.X, next.Y).MineRewardData[neighborKey];
  }
  expect(getVisibleRows(getMine().Deep).first).toBe(6);
  expect(getCell(3, 5).BoxId).toBe(0);
});

it("has no end, and keeps only rows near the player", () => {
  openMine();
  digDownTo(260);
  expect(getMine().DeepEnd).toBeGreaterThan(272);
  const rows = getMine()
    .Items.values()
    .map(({ Y }) => Y);
  expect(Math.min(...rows)).toBeGreaterThan(240);
  expect(getMine().Items.keys().length).toBeLessThan(800);
  expect(getMine().Molds.values().length).toBeGreaterThan(0);
});

it("counts the dig that unlocks Dig for Home, and pays newcomers nothing for its earlier runs", () => {
  now = parseDateMs("2026-12-30 10:00:00");
  player = createNewPlayer();
  player.record.MaxProgress = 220102096;
  openMine();
  digDownTo(HOME_LANDS_DEPTH);
  const mailIds = player.record.MailMgr.Mails.values().map(({ ConfId }) => ConfId);
  expect(player.record.RegionMgr.MineCount).toBe(1);
  expect(mailIds.includes(UNCLAIMED_MAIL_ID)).toBe(false);
});

it("adds pickaxes while the player is away, up to a limit that research raises", () => {
  openMine();
  const pickaxes = getOrCreateStack(player.record, Pickaxe);
  now += 50 * PERIOD_MS;
  expect(sendRequest(player, "MineCheckTieGao").cdLeft).toBe(600);
  expect(pickaxes.Count).toBe(100);
  pickaxes.Count = 0;
  now += 2.5 * PERIOD_MS;
  expect(sendRequest(player, "MineCheckTieGao").cdLeft).toBe(300);
  expect(pickaxes.Count).toBe(2);
  now += 0.5 * PERIOD_MS;
  // A pickaxe that is due is added before the dig, which then uses it up.
  pickaxes.Count = 0;
  expect(dig(2, 6).Code).toBe(Code.Ok);
  expect(pickaxes.Count).toBe(0);
  now += 100 * PERIOD_MS;
  expect(openMine().TieGaoMax).toBe(60);
  expect(pickaxes.Count).toBe(60);
});

it("counts digs for quests, and gives tools for ads", () => {
  openMine();
  const tasks = player.record.GameSimpleTaskManager;
  dig(2, 6);
  expect(tasks.get(51001007)?.count).toBe(1);
  const ads = [1, 2, 3].map((ADSType) => sendRequest(player, "ADSGetReward", { ADSType }).Rewards);
  expect(ads).toEqual([{ [Pickaxe]: 15 }, { [Drill]: 1 }, { [Dynamite]: 1 }]);
});
