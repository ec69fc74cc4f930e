import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { Log } from "#scripts/client_core/reports/log";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { providers } from "#scripts/global/definitions/providers";
import type { ClaimRewardSingleItem } from "#scripts/global/items/claim_reward_single_item";
import type { CellOptions, RewardBase } from "#scripts/global/items/reward_base";
import { parseRewards, type RewardSource } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { openWindow } from "#scripts/global/windows/open_window";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { type OpenGame, openGame } from "../support/open_game";
import { getTextAt } from "../support/screen_contents";

const SWORD_ID = 11031001;
const WINGS_ID = 11150001;
const GLOOP_ID = 11061001;

let game: OpenGame;
let holder: Node;
const showItemInfo = vi.fn();

beforeEach(async () => {
  game = await openGame();
  ViewFactory.closeAllWindow();
  holder = game.roots.window.addChild(new Node("holder"));
  showItemInfo.mockClear();
  providers.showItemInfo = showItemInfo;
});
const getImagePath = (node: Node, path: string) =>
  node.find(path)?.getComponent<Sprite>("Sprite")?.frame?.path;

async function makeCells(
  entries: RewardSource | RewardSource[],
  options?: Partial<CellOptions>,
  byType?: boolean,
) {
  const wanted = [entries].flat().length;
  const before = holder.children.length;
  RewardItemFactory.createItems(entries, { parent: holder, ...options }, byType);
  await game.waitUntil(
    () => holder.children.filter(({ name }) => name !== "loading").length === before + wanted,
  );
  return holder.children.slice(before);
}

it("rewards are read in every format that tables and responses use", () => {
  const gems = [{ item: GEM_ID, count: 5 }];
  const forms = [
    [{ item: GEM_ID, count: 5 }],
    [{ itemId: GEM_ID, count: 5 }],
    [`${GEM_ID}:5`],
    [`${GEM_ID},5`],
    { [GEM_ID]: 5 },
    { 0: [GEM_ID, 5] },
    { 0: { 0: GEM_ID, 1: 5, 2: 1 } },
    new Map([[GEM_ID, 5]]),
  ];
  const read = (form: unknown) =>
    parseRewards(form as RewardSource[]).map(({ item, count }) => ({ item: Number(item), count }));
  for (const form of forms) expect(read(form)).toEqual(gems);
  expect(read(undefined)).toEqual([]);
  expect(read(null)).toEqual([]);
});

describe("a reward cell", () => {
  it.each<[source: RewardSource, count: string]>([
    [`${COIN_ID},5`, "5"],
    [`${COIN_ID}`, ""],
    [`${COIN_ID};12345`, "12.34A"],
    [{ item: COIN_ID, count: 12345 }, "12.34A"],
    [{ itemId: GEM_ID, count: 12345 }, "12345"],
  ])("for %o shows the count %o", async (source, count) => {
    const [cell] = await makeCells(source);
    expect(getTextAt(cell, "count")).toBe(count);
  });

  it.each([
    [1, 1],
    [0.62, 1],
    [0.76, 0.73],
  ])("of scale %s has a readable count on its tile, in a row of scale %s", async (scale, row) => {
    const [cell] = await makeCells(`${GEM_ID}:1250`, { scale });
    holder.scale = row;
    const count = cell.find("count") as Node;
    const { fontSize, fitScale } = count.getComponent("Label") as Label;
    expect(fontSize * fitScale * count.scale * scale * row).toBeGreaterThan(18);
    const countBox = count.worldBox;
    const tile = cell.worldBox;
    expect(countBox.x).toBeGreaterThan(tile.x);
    expect(countBox.y).toBeGreaterThan(tile.y);
    expect(countBox.x + countBox.width).toBeLessThan(tile.x + tile.width);
    expect(countBox.y + countBox.height).toBeLessThan(tile.y + tile.height);
  });

  it("keeps the order of the entries, whichever loads first", async () => {
    const cells = await makeCells(
      [`${SWORD_ID}:1`, `${GEM_ID}:1`, `${WINGS_ID}:1`, `${COIN_ID}:1`],
      {},
      true,
    );
    expect(cells.map(({ name }) => name)).toEqual(["goods_item", "reward_item", "wing_item", "reward_item"]);
    RewardItemFactory.createItem({ parent: holder, data: { item: GEM_ID }, isPool: false });
    RewardItemFactory.createItem({ parent: holder, data: { item: COIN_ID } });
    await game.waitUntil(() => holder.children.every(({ name }) => name !== "loading"));
    const items = holder.children.map(
      (cell) => cell.getComponent<RewardBase>(cell.name as ComponentName)?.itemId,
    );
    expect(items).toEqual([SWORD_ID, GEM_ID, WINGS_ID, COIN_ID, GEM_ID, COIN_ID]);
  });

  it("returns to its pool, and other nodes stay unless they are to be removed", async () => {
    const title = holder.addChild(new Node("title"));
    const [cell] = await makeCells(`${GEM_ID}:1`, { scale: 0.5, noClick: true, state: 1 });
    RewardItemFactory.putFromParent(holder);
    expect(holder.children).toEqual([title]);
    expect(cell.isValid).toBe(true);
    const [again] = await makeCells(`${GEM_ID}:1`);
    expect(again).toBe(cell);
    expect(again.scale).toBe(1);
    expect(again.find("btn")?.active).toBe(true);
    expect(again.find("received")?.active).toBe(false);
    RewardItemFactory.putFromParent(holder, true);
    expect(holder.children).toEqual([]);
    expect(title.isValid).toBe(false);
  });

  it("that is still loading when its container is cleared never appears", async () => {
    const callback = vi.fn();
    RewardItemFactory.createItem({ parent: holder, data: { item: GEM_ID }, isPool: false, callback });
    RewardItemFactory.putFromParent(holder);
    await game.waitUntil(() => callback.mock.calls.length === 1);
    expect(callback.mock.calls).toEqual([[]]);
    expect(holder.children).toEqual([]);
  });

  it("shows the tile of its current item, not of the previous one", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const [cell] = await makeCells(`${GEM_ID}:1`);
    cell.getComponent<RewardBase>("reward_item")?.init({ data: { item: SWORD_ID, count: 1 } });
    await game.waitUntil(() => getImagePath(cell, "quality"));
    await game.play(0.5);
    expect(getImagePath(cell, "quality")).toBe("images/item/quality_1");
    expect(getImagePath(cell, "icon")).toBe(`images/item/item_${SWORD_ID}`);
    expect(error.mock.calls.map((line) => line.at(-1))).toContain("itemId not same!");
    error.mockRestore();
  });

  it("of a gloop shows its quality, if there is one", async () => {
    const [gloop, coin] = await makeCells([`${GLOOP_ID}:1`, `${COIN_ID}:1`]);
    await game.waitUntil(() => getImagePath(gloop, "quality_role"));
    expect(getImagePath(gloop, "quality_role")).toBe("images/item/quality_A");
    expect(coin.find("quality_role")?.active).toBe(false);
  });

  it.each<[options: Partial<CellOptions>, info: unknown]>([
    [{}, null],
    [{ showOther: true }, { count: 7, level: 3 }],
    [{ noDetail: true }, undefined],
    [{ noClick: true }, undefined],
  ])("with %o, a tap reports %o", async (options, info) => {
    const [cell] = await makeCells({ item: SWORD_ID, count: 7, level: 3 }, options);
    game.tap(cell.find("btn") as Node);
    const expectedArgs = info === undefined ? [] : [[SWORD_ID, cell.find("quality"), info]];
    expect(showItemInfo.mock.calls).toEqual(expectedArgs);
  });
});

describe("the reward window", () => {
  const getWindows = () =>
    ViewFactory.findView("reward_show_window").map((proxy) => proxy.getMainComp() as unknown as BaseWindow);
  const getCells = (window: BaseWindow) =>
    window.node.find("window.board.list:scroll.view.content")?.children ?? [];

  it("shows each reward in its own window, plays a sound, and reports once that it was closed", async () => {
    const playEffect = vi.spyOn(AudioHelper, "playEffect");
    const callbacks = [vi.fn(), vi.fn()];
    for (const callback of callbacks)
      openWindow("reward_show_window", { rewards: { [GEM_ID]: 5 }, callback });
    await game.waitUntil(() => getWindows().filter((window) => window?.isFinish).length === 2);
    expect(playEffect.mock.calls).toEqual([["sounds/research_complete"], ["sounds/research_complete"]]);
    playEffect.mockRestore();
    const [top, below] = getWindows();
    await game.waitUntil(() => getCells(top)[0]?.name === "reward_item");
    game.tap(top.node);
    top.close();
    await game.play(0.5);
    expect(callbacks.map(({ mock }) => mock.calls.length).sort()).toEqual([0, 1]);
    below.close();
    expect(callbacks.map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });

  it("shows the second reward even if the first was closed before it had opened", async () => {
    const callbacks = [vi.fn(), vi.fn()];
    for (const callback of callbacks)
      openWindow("reward_show_window", { rewards: { [GEM_ID]: 5 }, callback });
    const first = await game.waitUntil(() => getWindows().find((window) => window && !window.isShow));
    first.close();
    expect(callbacks.map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    (await game.findWindow<BaseWindow>("reward_show_window")).close();
    expect(callbacks.map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });

  it("ignores the second tap of a double tap on the button that opened it", async () => {
    const tap = () => {
      touches.start(1, 0, -500);
      touches.end(1, 0, -500);
    };
    tap();
    openWindow("reward_show_window", { rewards: { [GEM_ID]: 5 } });
    const window = await game.findWindow<BaseWindow>("reward_show_window");
    tap();
    expect(window.isShow).toBe(true);
    await game.play(0.5);
    tap();
    expect(window.isShow).toBe(false);
  });

  it("shows one item apart from the others, and offers to repeat the draw", async () => {
    const order: string[] = [];
    const custom = { title: "i18n_311", itemId: GEM_ID, needNum: 10, callback: () => order.push("again") };
    const rewards = [`${COIN_ID}:9`, `${GEM_ID}:1`, `${SWORD_ID}:1`].map((text) => ({
      item: Number(text.split(":")[0]),
      count: 1,
    }));
    const window = await game.openWindow<BaseWindow>("reward_show_window", {
      rewards,
      specialItem: COIN_ID,
      custom,
      callback: () => order.push("closed"),
    });
    await game.waitUntil(() => getCells(window).filter(({ name }) => name === "reward_item").length === 2);
    expect(window.node.find("window.special.reward_item")).toBeDefined();
    const again = window.node.find("window.again:but") as Node;
    expect(getTextAt(again, "face.label:lab")).toBe("10 Summon");
    expect(getTextAt(again, "face.cost.cost:lab")).toBe("x10");
    game.tap(again);
    game.tap(again);
    expect(order).toEqual(["closed", "again"]);
  });

  it("puts a single reward into the box, also an item that is otherwise shown apart", async () => {
    const window = await game.openWindow<BaseWindow>("reward_show_window", {
      rewards: { [COIN_ID]: 9 },
      specialItem: COIN_ID,
    });
    await game.waitUntil(() => getCells(window)[0]?.name === "reward_item");
    expect(window.node.find("window.special")?.active).toBe(false);
    window.close();
  });
});

it("a reward is claimed once, however often it is tapped", async () => {
  let status = RewardStatus.CanRecevie;
  let settle = () => {};
  const claimHandle = vi.fn(() => new Promise<void>((resolve) => (settle = resolve)));
  GF.addView("claim_reward_single_item", holder);
  const item = await game.waitUntil(() =>
    holder.children[0]?.getComponent<ClaimRewardSingleItem>("claim_reward_single_item"),
  );
  item.init({ data: 7, reward: { item: GEM_ID, count: 1 }, statusHandle: () => status, claimHandle });
  const button = item.node.find("claim:but") as Node;
  game.tap(button);
  game.tap(button);
  expect(claimHandle.mock.calls).toEqual([[7]]);
  status = RewardStatus.HasRecevie;
  settle();
  await game.play(0.1);
  expect(getTextAt(button, "face.label:lab")).toBe("Claimed");
  expect(button.getComponent<Button>("Button")?.interactable).toBe(false);
});
