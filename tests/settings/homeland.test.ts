import { beforeEach, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { GameEntity } from "#scripts/entity/game_entity";
import { MineTool, ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { HomelandView } from "#scripts/settings/homeland_view";
import { type GameWithSettings, openGameWithSettings, replaceFeature } from "./game_with_settings";

let game: GameWithSettings;
let view: HomelandView;
const unlockedSystems = new Set<string>();
const research = { isRed: () => true, isResearching: vi.fn(() => false) };

const getEntryNode = (path: string) => view.node.find(`scroll_view.view.content.item.funcs.${path}`) as Node;

beforeEach(async () => {
  game = await openGameWithSettings();
  unlockedSystems.clear();
  unlockedSystems.add("TerritoryMine");
  replaceFeature("gamedata_research", research);
  vi.spyOn(SystemLock, "isUnlock").mockImplementation((key) => unlockedSystems.has(key));
  for (const [ItemId, Count] of [
    [ORE_ID, 300],
    [MineTool.Pickaxe, 12],
  ])
    game.player.BagManager.add(ItemId, Object.assign(new GameEntity.GameItem(), { ItemId, Count }));
  await game.logIn(game.player);
  GameViewFactory.showView("homeland_view");
  view = await game.waitUntil(() => {
    const page = GameViewFactory.findView("homeland_view")[0]?.getMainComp();
    return page?.isShow ? (page as unknown as HomelandView) : undefined;
  });
  await game.play(0.2);
  game.takeOpenedWindows();
});

it("shows unlocked places, and new ones immediately", () => {
  expect(getEntryNode("research.btn").active).toBe(false);
  expect(getEntryNode("mine.btn").active).toBe(true);
  expect(getEntryNode("research.num:lab").active).toBe(false);
  unlockedSystems.add("TerritoryMineScience");
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(getEntryNode("research.btn").active).toBe(true);
  expect(getEntryNode("research.btn.redpoint").active).toBe(true);
  const { height } = view.scrollView.viewSize;
  expect(view.scrollView.getScrollOffset().y).toBeCloseTo((1560 - height) / 2);
});

it("shows how much ore and how many pickaxes the player has", async () => {
  const getCounts = () =>
    ["research", "mine"].map((place) => getEntryNode(`${place}.num:lab`).getComponent<Label>("Label")?.text);
  expect(getCounts()).toEqual(["300", "12"]);
  Object.assign(game.player.BagManager.get(MineTool.Pickaxe) ?? {}, { Count: 11 });
  await game.sync();
  expect(getCounts()).toEqual(["300", "11"]);
});

it("offers a notification about the current research", () => {
  const subReserch = vi.spyOn(GameDataSubscribe, "subReserch").mockReturnValue();
  view.onClickResearchBtn();
  expect(game.takeOpenedWindows()).toEqual([["research_main_window", undefined]]);
  expect(subReserch).toHaveBeenCalledTimes(0);
  research.isResearching.mockReturnValueOnce(true);
  view.onClickResearchBtn();
  expect(subReserch).toHaveBeenCalledOnce();
});

it("opens the mine after the server's response", async () => {
  game.server.takeRequests();
  Notifier.trigger(GameEventType.OPEN_MINE_VIEW);
  expect(game.server.takeRequests()).toEqual([{ name: "MineOpen" }]);
  expect(game.takeOpenedWindows()).toEqual([]);
  await game.server.respond("MineOpen", {});
  expect(game.takeOpenedWindows().map(([name]) => name)).toEqual(["mine_main_window"]);
});

it("shares its badges with the bottom bar, whichever of them was added last", () => {
  const tab = new Node();
  showBadge(tab, RedDotKey.Guild);
  const setBadge = (isLit: boolean) => RedDotSystem.getInstance().setRedDot(RedDotKey.Guild, isLit);
  const getBadgeStates = () => [view.guildBadge.active, tab.active];
  setBadge(true);
  expect(getBadgeStates()).toEqual([true, true]);
  setBadge(false);
  expect(getBadgeStates()).toEqual([false, false]);
  view.close();
  setBadge(true);
  expect(tab.active).toBe(true);
  tab.destroy();
  setBadge(false);
  expect(tab.active).toBe(true);
});
