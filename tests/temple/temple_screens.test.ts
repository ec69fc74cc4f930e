import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { RoleReceiveWIndow } from "#scripts/commons/draws/role_receive_window";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import type { DrawRoleMainWindow } from "#scripts/gloop_draws/draw_role_main_window";
import { RoleTemple } from "#scripts/temple/role_temple";
import type { RoleTempleFragmentItem } from "#scripts/temple/role_temple_fragment_item";
import type { RoleTempleFragmentWindow } from "#scripts/temple/role_temple_fragment_window";
import type { RoleTempleView } from "#scripts/temple/role_temple_view";
import { addGloop, countItem, getOrCreateStack } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const AWAKENED_GLOOP_ID = 19010043;
/** Numbers of SS gloops, the best first. */
const OWNED_GLOOP_NUMBERS = [2, 6, 13];
const getFragmentId = (number: number) => 11062000 + number;

let game: OpenGame;
let player: Player;
let services: RealServices;

beforeAll(async () => {
  game = await openGame();
  ({ player, services } = await playUnlockedGame(game));
  for (const number of OWNED_GLOOP_NUMBERS) {
    addGloop(player.record, 19010000 + number);
    Object.assign(player.record.GloopManager.get(19010000 + number) ?? {}, { Star: 9 });
  }
  services.service.deliver();
  await game.play(1);
});

beforeEach(() => resetGame(game));

/** Sets the player's fragments of each gloop, and the state of the progress bar. */
async function setFragments(counts: number[], progress = 0) {
  for (const [index, count] of counts.entries())
    getOrCreateStack(player.record, getFragmentId(OWNED_GLOOP_NUMBERS[index])).Count = count;
  const awakening = { BlopId: AWAKENED_GLOOP_ID };
  player.record.BlopAwakeningMgr.getOrCreate(AWAKENED_GLOOP_ID, awakening).ProgressBar = progress;
  services.service.deliver();
  await game.play(0.3);
}

async function openTemple() {
  RoleTemple.tryOpenWindow();
  const drawsWindow = await game.findWindow<DrawRoleMainWindow>("draw_role_main_window");
  const page = await game.waitUntil(() =>
    drawsWindow.node.getComponentInChildren<RoleTempleView>("role_temple_view"),
  );
  await game.play(1);
  return page;
}

async function press(screen: { node: Node }, path: string) {
  const node = screen.node.find(path);
  if (!node?.activeInHierarchy) throw new Error(`${path} is missing or inactive`);
  game.tap(node);
  await game.play(0.5);
}

const getItems = ({ node }: { node: Node }) =>
  node
    .getComponentsInChildren<RoleTempleFragmentItem>("role_temple_fragment_item")
    .filter((item) => item.node.activeInHierarchy);

async function openFragments(page: RoleTempleView) {
  await press(page, "windowNode.fragment:but");
  const window = await game.findWindow<RoleTempleFragmentWindow>("role_temple_fragment_window");
  await game.play(0.5);
  const getCounts = () => getItems(window).map(({ count }) => count.text);
  const getBarTexts = () => [window.progress.injectedLabel.text, window.progress.selectedLabel.text];
  return { window, getCounts, getBarTexts };
}

it("fills the bar with spare fragments, and awakens the gloop", async () => {
  await setFragments([30, 50, 40]);
  const page = await openTemple();
  const { window, getCounts, getBarTexts } = await openFragments(page);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  expect(getCounts()).toEqual(["30", "50", "40"]);
  expect(getBarTexts()).toEqual(["0/100", ""]);
  await press(window, "windowNode.inject:but");
  expect(tip.mock.lastCall).toEqual(["i18n_15434"]);

  // A choice that was canceled isn't sent.
  const [first, , last] = getItems(window);
  await press(last, "select:but");
  await press(first, "select:but");
  await press(first, "select:but");
  expect(getBarTexts()).toEqual(["40/100", "+40"]);
  await press(window, "windowNode.inject:but");
  expect(getCounts()).toEqual(["30", "50"]);
  expect(getBarTexts()).toEqual(["40/100", ""]);
  expect(countItem(player.record, getFragmentId(2))).toBe(30);

  await press(window, "windowNode.auto_select:but");
  expect(getCounts()).toEqual(["30", "30/50"]);
  expect(getBarTexts()).toEqual(["100/100", "+60"]);
  // When the bar is full, fragments can be deselected, but no more can be added.
  await press(getItems(window)[0], "select:but");
  await press(getItems(window)[0], "select:but");
  expect(getBarTexts()).toEqual(["100/100", "+60"]);
  await press(window, "windowNode.inject:but");
  expect(window.injectButton.active).toBe(false);
  expect(window.summonButton.active).toBe(true);
  expect(page.summonButton.active).toBe(true);

  await press(window, "windowNode.goto_summon:but");
  expect(page.light.node.active).toBe(true);
  expect(page.fragmentButton.active).toBe(true);
  const received = await game.findWindow<RoleReceiveWIndow>("role_receive_window");
  await game.waitUntil(() => received.content.children.length === 1);
  expect(page.light.node.active).toBe(false);
  expect(RoleTemple.getInjectCount(AWAKENED_GLOOP_ID)).toBe(0);
  expect(player.record.GloopManager.get(AWAKENED_GLOOP_ID)?.Level).toBe(1);
});

it("says why nothing can be given, and forgets the choice when the window closes", async () => {
  await setFragments([0, 5, 0]);
  const page = await openTemple();
  const { window, getBarTexts } = await openFragments(page);
  await press(window, "windowNode.auto_select:but");
  expect(getBarTexts()).toEqual(["5/100", "+5"]);
  await press(window, "windowNode.close:but");
  expect(RoleTemple.hasSelectFragment(AWAKENED_GLOOP_ID)).toBe(false);

  await setFragments([0, 0, 0]);
  const empty = (await openFragments(page)).window;
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  await press(empty, "windowNode.inject:but");
  await press(empty, "windowNode.auto_select:but");
  expect(empty.emptyHint.active).toBe(true);
  expect(tip.mock.calls).toEqual([["i18n_15394"], ["i18n_15394"]]);
});

it("shows a gloop even if the player has left before the response", async () => {
  await setFragments([0, 0, 0], 100);
  const page = await openTemple();
  await services.delayResponses(async () => {
    await press(page, "windowNode.summon:but");
    closeAllWindows();
    await game.play(0.5);
  });
  const window = await game.findWindow<BaseWindow>("reward_show_window");
  expect(window.showParam).toEqual({ rewards: [{ item: 11061043, count: 1 }] });
  window.close();
});

it("announces every awakened gloop, with or without the light's animation", async () => {
  await setFragments([0, 0, 0], 100);
  const page = await openTemple();
  const figure = page.light.data;
  page.light.data = undefined;
  await press(page, "windowNode.summon:but");
  const first = await game.findWindow<RoleReceiveWIndow>("role_receive_window");
  first.close();
  await game.play(0.5);

  page.light.data = figure;
  const play = vi.spyOn(page.light, "play");
  for (const _turn of [1, 2]) {
    await setFragments([0, 0, 0], 100);
    await press(page, "windowNode.summon:but");
  }
  expect(play).toHaveBeenCalledTimes(1);
  await game.play(2.5);
  expect(play).toHaveBeenCalledTimes(2);
  // Wait for the last gloop, which would cover the next test's windows.
  await game.play(2.5);
});

it("reports to jumps whether the temple can open", async () => {
  const events: unknown[][] = [];
  const jump = () =>
    Jump.to(JumpTarget.RoleTemple, undefined, {
      onJumpCheck: (...response) => void events.push(response),
      onViewOpened: () => void events.push(["opened"]),
    });
  SystemInfo.RoleTemple = 0;
  jump();
  SystemInfo.RoleTemple = 1;
  const isUnlock = vi.spyOn(SystemLock, "isUnlock").mockReturnValue(false);
  jump();
  isUnlock.mockRestore();
  jump();
  await game.findWindow("draw_role_main_window");
  expect(events).toEqual([[1], [2, SystemLock.getDesc("Valheim")], [0], ["opened"]]);
});
