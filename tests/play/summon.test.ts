import { beforeEach, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Zhtw_DrawItem } from "#scripts/draws/zhtw_draw_item";
import type { Zhtw_DrawRewardWindow } from "#scripts/draws/zhtw_draw_reward_window";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { give } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { openSummons } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const TICKET_ID = 11024102;
let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
  return () => vi.restoreAllMocks();
});

/**
 * Enters the hall with a player who has gems. Returns functions that open the shop, find the button of the
 * largest summon, and give the player items.
 */
async function enterWithGems() {
  const services = startServices();
  services.signIn();
  SystemInfo.unLockAll = true;
  const scene = await enterHall(game);
  const { record } = services.players.get(1001) as Player;
  openSummons({ record } as Player);
  const receive = async (itemId: number, count: number) => {
    give(record, [{ itemId, count }]);
    services.service.deliver();
    await game.play(0.6);
  };
  await receive(GEM_ID, 5000);
  const openShop = () => Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.SHOP);
  const findMax = () => scene.node.find("view")?.getComponentInChildren(Zhtw_DrawItem)?.getMaxBtnNode();
  return { openShop, findMax, receive };
}

/** Simulates an update of the game: screens that haven't been loaded yet can't be loaded any more. */
function simulateUpdate() {
  for (const { path } of assets.getBundle().list()) {
    const entry = assets.getBundle().find(path, "prefab");
    if (!entry?.module || assets.get(path, "prefab")) continue;
    vi.spyOn(entry as Required<typeof entry>, "module").mockImplementation(failOnce);
  }
}

it("summons for gems, and marks the new items, even during an update of the game", async () => {
  const { openShop, findMax } = await enterWithGems();
  openShop();
  const max = await game.waitUntil(findMax);
  await game.play(5);
  simulateUpdate();
  const before = GameDataPlayer.getItemCount(GEM_ID);
  game.tap(max);
  game.tap(max);
  const window = await game.findWindow<Zhtw_DrawRewardWindow>("zhtw_draw_reward_window");
  await game.play(1);
  const opacities = [window.buttonRow.opacity];
  await game.play(3);
  opacities.push(window.buttonRow.opacity);
  expect(opacities, "buttons are faded while disabled").toEqual([110, 255]);
  const { children: cells } = window.content;
  expect(cells).toHaveLength(35);
  const marked = cells.flatMap(({ children }, index) =>
    children.some(({ name, active }) => active && ["new", "better"].includes(name)) ? [index] : [],
  );
  const ids = window.showParam.rewards.map(({ itemId }: { itemId: number }) => itemId);
  // All items are new to a new player. The first one of each kind is marked, its copies aren't.
  expect(marked).toEqual([...new Set(ids)].map((id) => ids.indexOf(id)));
  expect(cells.filter((cell) => cell.getChildByName("glow_rotate")?.active)).toHaveLength(1);
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(before - 1500);
});

it("summons at most once a second, and ignores rapid taps", async () => {
  const { openShop, findMax, receive } = await enterWithGems();
  openShop();
  const max = await game.waitUntil(findMax);
  await game.play(0.3);
  game.tap(max);
  const window = await game.findWindow<Zhtw_DrawRewardWindow>("zhtw_draw_reward_window");
  await game.play(4);
  /** Returns the price of several taps, with these pauses in seconds between them. */
  async function pay(pauses: number[]) {
    const before = GameDataPlayer.getItemCount(GEM_ID);
    game.tap(window.minNode);
    for (const seconds of pauses) {
      await game.play(seconds);
      game.tap(window.minNode);
    }
    await game.play(2);
    return before - GameDataPlayer.getItemCount(GEM_ID);
  }
  expect(await pay([0.8])).toBe(500);
  expect(await pay([1.5])).toBe(1000);
  expect(await pay([0.2, 0.2, 0.2, 0.2])).toBe(500);
  await receive(TICKET_ID, 10);
  expect(await pay(Array(8).fill(0.2))).toBe(0);
});

/** The shop's page and its first tab. */
const SHOP_PREFABS = ["prefab/hall/shop/shop_view", "prefab/hall/draw_zhtw/zhtw_draw_view"];
/** Delay in seconds, longer than the game waits for any screen. */
const LATE_SECONDS = 10;
const failOnce = () => Promise.reject(new TypeError("Failed to fetch dynamically imported module"));
const resolveLate = () => new Promise<void>((resolve) => scheduler.once({}, () => resolve(), LATE_SECONDS));

/** Unloads all screens. `beforeLoad` runs before each one is loaded again, and may delay or fail it. */
function unloadScreens(beforeLoad: () => Promise<void>) {
  for (const { path } of assets.getBundle().list()) {
    const entry = assets.getBundle().find(path, "prefab");
    if (!entry?.module) continue;
    const { module } = entry;
    vi.spyOn(entry as Required<typeof entry>, "module").mockImplementationOnce(() =>
      beforeLoad().then(module),
    );
    const prefab = assets.get(path, "prefab");
    if (!prefab) continue;
    assets.retain(prefab);
    assets.release(prefab, Number.POSITIVE_INFINITY);
  }
}

it.each([
  { what: "fails once", first: failOnce, taps: 1 },
  { what: "comes late", first: resolveLate, taps: 3 },
])("shows one summon after the other, even if each script $what", async ({ first, taps }) => {
  const { openShop, findMax } = await enterWithGems();
  // Wait until the first hall has preloaded the shop. Until then, the shop would need fewer taps.
  await game.waitUntil(() => SHOP_PREFABS.every((path) => assets.get(path, "prefab")));
  // Let time pass while the scripts are loading, instead of stopping the clock.
  if (first === resolveLate) vi.spyOn(assets, "isLoading", "get").mockReturnValue(false);
  unloadScreens(first);
  // If the scripts are late, the game gives up on the page twice before it has loaded, so the player needs
  // three taps: the page's script only loads after that of its first tab. Another tap would close the page.
  for (let tap = 0; tap < taps; tap++) {
    openShop();
    await game.play(LATE_SECONDS + 1);
  }
  const max = await game.waitUntil(findMax);
  for (const gemsLeft of [3500, 2000]) {
    await game.play(LATE_SECONDS + 1);
    game.tap(max);
    const window = await game.findWindow<Zhtw_DrawRewardWindow>("zhtw_draw_reward_window");
    expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(gemsLeft);
    window.close();
  }
  // Let the remaining scripts arrive. Other tests stop the clock while anything is loading.
  await game.play(LATE_SECONDS + 1);
});
