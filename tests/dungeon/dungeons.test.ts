import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { EditBox } from "#engine/widgets/edit_box";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { DungeonWindow } from "#scripts/dungeon/dungeon_detail_window";
import { DungeonItem } from "#scripts/dungeon/dungeon_item";
import { DungeonView } from "#scripts/dungeon/dungeon_view";
import { GameEntity } from "#scripts/entity/game_entity";
import { currentFight } from "#scripts/fight/current_fight";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager, fightPlayers } from "#scripts/fight/fight_manager";
import { returnToMainLine } from "#scripts/fight/main_line";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { addGloop, countItem, getOrCreateStack } from "#server/game/bag";
import { GameService } from "#server/game/game_service";
import { COIN_ID, GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { PACT_SCROLL_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const {
  DungeonTypeBossRushId: BOSS_RUSH_ID,
  DungeonTypeCoinId: COIN_CAVE_ID,
  DungeonTypeLampId: LAMP_DUNGEON_ID,
} = AppConst;
const TICKET_IDS = { [BOSS_RUSH_ID]: 11021001, [COIN_CAVE_ID]: 11021002, [LAMP_DUNGEON_ID]: 11021004 };
const COIN_AD_PLACEMENT = 102;
/** Stage with the guild's boss. */
const GUILD_BOSS_STAGE_ID = 370101001;

let game: OpenGame;
let services: RealServices;
let record: Awaited<ReturnType<typeof playUnlockedGame>>["player"]["record"];
let bottomBar: Node;
let page: DungeonView;

beforeAll(async () => {
  game = await openGame();
  const { services: started, player, hall } = await playUnlockedGame(game);
  Object.assign(SystemInfo, { guideOpen: 0 });
  services = started;
  record = player.record;
  record.UgcManager.serverOpenTime = 0;
  const { GameSimpleTaskManager: quests } = record;
  // The Coin Cave opens when this quest is done.
  const quest = Object.assign(new GameEntity.GameSimpleTask(), { ID: 51010037, count: 1 });
  quests.remove(51010001);
  quests.add(quest.ID, quest);
  strengthen(50_000);
  bottomBar = hall.bottomBar.node;
  // Wait for the window about the sudden gain in power, which opens on top of all others.
  await game.play(5);
});

/** Opens the list of dungeons. The player is at the first levels, and has only cleared that of the Coin Cave. */
beforeEach(async () => {
  await resetGame(game);
  for (const id of [BOSS_RUSH_ID, COIN_CAVE_ID]) {
    record.DungeonMgr.Records.add(id, 1);
    ConfigLoad.DungeonListData.saveSelectedLvById(id, 0);
  }
  record.DungeonMgr.MaxRecords.remove(BOSS_RUSH_ID);
  record.DungeonMgr.MaxRecords.add(COIN_CAVE_ID, 1);
  record.ADSManager.ADSInfos.remove(COIN_AD_PLACEMENT);
  services.service.deliver();
  returnToMainLine();
  Jump.to(JumpTarget.Dungeon);
  page = (await game.waitUntil(() => GameViewFactory.findView("dungeon_view")[0]?.getMainComp())) as never;
  await game.waitUntil(() => page.list.isItemInitCompleted());
  // A reward that was open has opened the window of its dungeon.
  closeAllWindows();
  await game.play(0.5);
});

function strengthen(level: number) {
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = level;
  services.service.settleOnlinePlayers();
}

function setTickets(id: keyof typeof TICKET_IDS, count: number) {
  getOrCreateStack(record, TICKET_IDS[id]).Count = count;
  services.service.deliver();
}
const openDungeon = (id: number) => game.openWindow<DungeonWindow>("dungeon_detail_window", { id });
const isOpen = (name: string) => ViewFactory.findView(name).length > 0;
const enterDungeon = (window: DungeonWindow) =>
  game.tap(findNodeAt(window, "windowNode.b_content.Layout.btn_go"));

/** Wins a dungeon fight while the server is slow. Returns a function that lets the reward arrive. */
async function winWithDelayedReward(id: keyof typeof TICKET_IDS) {
  setTickets(id, 1);
  await game.play(0.2);
  const { DungeonListData: config } = ConfigLoad;
  const finish = config.requestFinishWar.bind(config);
  let deliverReward: (() => void) | undefined;
  vi.spyOn(config, "requestFinishWar").mockImplementationOnce(async (...args) => {
    await new Promise<void>((resolve) => {
      deliverReward = resolve;
    });
    return finish(...args);
  });
  enterDungeon(await openDungeon(id));
  return game.waitUntil(() => deliverReward);
}

const isOnMainLine = () => FightManager.getCurrentType() === AppConst.MainFieldType;

it("lists the dungeons in order, each with a button to its window", async () => {
  const cells = page.list.node.getComponentsInChildren(DungeonItem);
  const shown = cells.sort((a, b) => b.node.y - a.node.y).map((cell) => cell.getZoneID());
  expect(shown.slice(0, 4)).toEqual([1001, 1002, 1003, 1004]);
  game.tap(cells[1].getBtnGoNode());
  const window = await game.findWindow<DungeonWindow>("dungeon_detail_window");
  expect(getTextAt(window.node, "windowNode.t_content.name:lab")).toBe("Coin Cave");
});

it("keeps its scroll offset when the player returns to the list", async () => {
  page.list.scrollToOffset({ y: 150 });
  for (const target of [JumpTarget.PersonalView, JumpTarget.Dungeon]) {
    Jump.to(target);
    await game.play(1);
  }
  expect(page.node.activeInHierarchy).toBe(true);
  expect(page.list.getScrollOffset().y).toBe(150);
});

describe("a fight", () => {
  it("leads through all bosses to the reward, and then to the next level", { timeout: 60_000 }, async () => {
    for (const friend of [19010002, 19010004]) addGloop(record, friend);
    setTickets(BOSS_RUSH_ID, 1);
    const gems = countItem(record, GEM_ID);
    enterDungeon(await openDungeon(BOSS_RUSH_ID));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
    const shownTexts = ["name:lab", "stands.count:lab"].map((path) =>
      getTextAt(page.node, `bottom.fightState.${path}`),
    );
    const watching = page.stands.gloops.filter(({ node }) => node.active);
    expect([...shownTexts, watching.length]).toEqual(["Boss Rush 1", "100", 2]);
    expect(bottomBar.active).toBe(false);
    expect(GameDataMain.isInForbidJumpFightType()).toBe(true);
    const result = await game.findWindow("dungeon_result_window");
    expect(countItem(record, GEM_ID)).toBe(gems + 100);
    expect(countItem(record, TICKET_IDS[BOSS_RUSH_ID])).toBe(0);
    game.tap(findNodeAt(result, "window.ok:but"));
    const window = await game.findWindow("dungeon_detail_window");
    expect(getTextAt(window.node, "windowNode.c_content.lv_node.lv:lab")).toBe("2");
    expect(
      ConfigLoad.DungeonListData.getSelectedLvById(BOSS_RUSH_ID),
      "the selected level is remembered",
    ).toBe(2);
    expect(bottomBar.active).toBe(true);
    expect(GameDataMain.challengeInstanceId).toBe(0);
    await game.waitUntil(isOnMainLine);
  });

  it("continues after a lost connection", { timeout: 60_000 }, async () => {
    setTickets(BOSS_RUSH_ID, 1);
    enterDungeon(await openDungeon(BOSS_RUSH_ID));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
    await game.play(4);
    services.disconnect();
    await game.play(3);
    services.reconnect();
    const result = await game.findWindow("dungeon_result_window");
    expect(countItem(record, TICKET_IDS[BOSS_RUSH_ID])).toBe(0);
    game.tap(findNodeAt(result, "window.ok:but"));
    await game.waitUntil(isOnMainLine);
    const cells = page.list.node.getComponentsInChildren(DungeonItem);
    expect(cells.find((cell) => cell.getZoneID() === BOSS_RUSH_ID)?.recordLabel.text).toBe("Stage 2");
  });

  it("that is lost costs nothing and leads back to its window", { timeout: 60_000 }, async () => {
    setTickets(COIN_CAVE_ID, 1);
    strengthen(1);
    enterDungeon(await openDungeon(COIN_CAVE_ID));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
    await game.findWindow("dungeon_detail_window");
    expect(isOpen("dungeon_result_window")).toBe(false);
    expect(countItem(record, TICKET_IDS[COIN_CAVE_ID])).toBe(1);
    strengthen(50_000);
    await game.waitUntil(isOnMainLine);
  });

  it.each([
    ["takes too long", () => Notifier.trigger(GameEventType.DUNGEON_TIME_OUT)],
    [
      "is refused by the server",
      () => Object.assign(getOrCreateStack(record, TICKET_IDS[BOSS_RUSH_ID]), { Count: 0 }),
    ],
  ])("that %s leads back to its window, without a reward", async (_, end) => {
    setTickets(BOSS_RUSH_ID, 1);
    const gems = countItem(record, GEM_ID);
    enterDungeon(await openDungeon(BOSS_RUSH_ID));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
    end();
    await game.findWindow("dungeon_detail_window");
    await game.waitUntil(isOnMainLine);
    expect(findNodeAt(page, "bottom.fightState").active).toBe(false);
    expect(bottomBar.active).toBe(true);
    expect(isOpen("dungeon_result_window")).toBe(false);
    expect(countItem(record, GEM_ID)).toEqual(gems);
  });

  it("can be left, and late messages about it are ignored", async () => {
    setTickets(COIN_CAVE_ID, 1);
    enterDungeon(await openDungeon(COIN_CAVE_ID));
    const runAway = await game.waitUntil(() => {
      const button = findNodeAt(page, "bottom.fightState.btn_runAway");
      return button.activeInHierarchy ? button : undefined;
    });
    // In the meantime, another dungeon's window has changed the selection.
    (page as unknown as { config: { selectedId: number } }).config.selectedId = BOSS_RUSH_ID;
    game.tap(runAway);
    const window = await game.findWindow("dungeon_detail_window");
    expect(getTextAt(window.node, "windowNode.t_content.name:lab")).toBe("Coin Cave");
    const request = vi.spyOn(core.TCP, "sendMsg");
    Notifier.trigger("DungeonCheck", { End: 2, CurrProcess: 0 });
    expect(request).not.toHaveBeenCalled();
  });
});

it("shows the lamp's trial, which the server simulates, and its score", { timeout: 60_000 }, async () => {
  setTickets(LAMP_DUNGEON_ID, 1);
  const scrolls = countItem(record, PACT_SCROLL_ID);
  enterDungeon(await openDungeon(LAMP_DUNGEON_ID));
  const view = await game.findWindow("fight_lamp_view");
  await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
  expect(findNodeAt(page, "bottom.fightState.btn_runAway").active).toBe(false);
  await game.play(3);
  game.tap(findNodeAt(view, "skip:but"));
  const result = await game.findWindow("dungeon_result_window2");
  const level = record.DungeonMgr.MaxRecords.get(LAMP_DUNGEON_ID) ?? 0;
  expect(level).toBeGreaterThan(0);
  expect(countItem(record, PACT_SCROLL_ID)).toBe(scrolls + 20 + level);
  expect(getTextAt(result.node, "window.level:lab")).toBe(`Stage ${level}`);
  game.tap(findNodeAt(result, "window.ok:but"));
  await game.findWindow("dungeon_detail_window");
  await game.waitUntil(isOnMainLine);
});

it("returns to the dungeons if the player skips the lamp's trial immediately", async () => {
  const deliverReward = await winWithDelayedReward(LAMP_DUNGEON_ID);
  await game.waitUntil(() => currentFight.type === AppConst.DungeonTypeLamp);
  const view = ViewFactory.findView("fight_lamp_view")[0].getMainComp() as never;
  game.tap(findNodeAt(view, "skip:but"));
  await game.play(0.2);
  expect(findNodeAt(page, "bottom.fightState").active).toBe(false);
  expect(bottomBar.active).toBe(true);
  deliverReward();
  await game.findWindow("dungeon_result_window2");
});

it("shows the lamp's reward even if another fight has replaced the trial", async () => {
  setTickets(LAMP_DUNGEON_ID, 1);
  enterDungeon(await openDungeon(LAMP_DUNGEON_ID));
  await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
  Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.WestJourney);
  await game.play(0.5);
  expect(findNodeAt(page, "bottom.fightState").active).toBe(false);
  expect(isOpen("dungeon_result_window2")).toBe(true);
  FightManager.leaveReport();
  await game.waitUntil(isOnMainLine);
});

it("shows the lamp's reward even if the player enters another dungeon before the trial has arrived", async () => {
  for (const id of [LAMP_DUNGEON_ID, COIN_CAVE_ID] as const) setTickets(id, 1);
  await game.play(0.2);
  const scrolls = countItem(record, PACT_SCROLL_ID);
  await services.delayResponses(async () => {
    for (const id of [LAMP_DUNGEON_ID, COIN_CAVE_ID]) {
      enterDungeon(await openDungeon(id));
      await game.play(0.5);
    }
  });
  game.tap(findNodeAt(await game.findWindow("fight_lamp_view"), "skip:but"));
  await game.findWindow("dungeon_result_window2");
  expect(countItem(record, PACT_SCROLL_ID)).toBeGreaterThan(scrolls);
  await game.waitUntil(isOnMainLine);
});

it("starts no other dungeon while the images of the lamp's trial load", async () => {
  for (const id of [LAMP_DUNGEON_ID, COIN_CAVE_ID] as const) setTickets(id, 1);
  await game.play(0.2);
  const load = vi.spyOn(fightPlayers, "loadReplayRes").mockImplementationOnce(() => {});
  for (const id of [LAMP_DUNGEON_ID, COIN_CAVE_ID]) {
    enterDungeon(await openDungeon(id));
    await game.play(0.5);
  }
  expect(isOnMainLine()).toBe(true);
  load.mock.calls[0][0](undefined);
  game.tap(findNodeAt(await game.findWindow("fight_lamp_view"), "skip:but"));
  await game.findWindow("dungeon_result_window2");
  await game.waitUntil(isOnMainLine);
});

it("simulates the lamp's trial in the client if the server doesn't, one level per health bar", {
  timeout: 60_000,
}, async () => {
  SystemInfo.serverLampFight = false;
  setTickets(LAMP_DUNGEON_ID, 1);
  const scrolls = countItem(record, PACT_SCROLL_ID);
  enterDungeon(await openDungeon(LAMP_DUNGEON_ID));
  const result = await game.findWindow("dungeon_result_window2");
  SystemInfo.serverLampFight = true;
  const level = services.players.get(1001)?.serverState.dungeonRun?.level ?? 0;
  expect(level).toBeGreaterThan(1);
  expect(getTextAt(result.node, "window.level:lab")).toBe(`Stage ${level}`);
  expect(countItem(record, PACT_SCROLL_ID)).toEqual(scrolls + 20 + level);
  game.tap(findNodeAt(result, "window.ok:but"));
  await game.findWindow("dungeon_detail_window");
  await game.waitUntil(isOnMainLine);
});

it("lets the player leave if the lamp's trial is refused", async () => {
  setTickets(LAMP_DUNGEON_ID, 1);
  const window = await openDungeon(LAMP_DUNGEON_ID);
  getOrCreateStack(record, TICKET_IDS[LAMP_DUNGEON_ID]).Count = 0;
  enterDungeon(window);
  expect(GameDataMain.challengeInstanceId).toBe(AppConst.DungeonTypeLamp);
  await game.waitUntil(() => GameDataMain.challengeInstanceId === 0);
  expect(bottomBar.active).toBe(true);
  expect(isOnMainLine()).toBe(true);
});

it("shows the lamp's trial and its reward even if the connection is lost at each response", {
  timeout: 60_000,
}, async () => {
  setTickets(LAMP_DUNGEON_ID, 1);
  const scrolls = countItem(record, PACT_SCROLL_ID);
  const { service } = services;
  const { serverState } = services.players.get(1001) as Player;
  const getRun = () => serverState.dungeonRun;
  /** Cuts the connection when the server has done its work, but before it can respond. */
  const loseResponse = (isDone: () => unknown) =>
    vi.spyOn(service, "deliver").mockImplementation((...response) => {
      if (!isDone()) return GameService.prototype.deliver.apply(service, response);
      vi.mocked(service.deliver).mockRestore();
      services.disconnect();
    });
  delete serverState.dungeonRun;
  loseResponse(() => serverState.lampSeed);
  enterDungeon(await openDungeon(LAMP_DUNGEON_ID));
  await game.waitUntil(getRun);
  await game.play(3);
  loseResponse(() => getRun()?.rewards);
  services.reconnect();
  await game.waitUntil(() => getRun()?.rewards);
  await game.play(3);
  services.reconnect();
  game.tap(findNodeAt(await game.findWindow("fight_lamp_view"), "skip:but"));
  const result = await game.findWindow("dungeon_result_window2");
  const level = getRun()?.level ?? 0;
  expect(getTextAt(result.node, "window.level:lab")).toBe(`Stage ${level}`);
  expect(countItem(record, PACT_SCROLL_ID)).toEqual(scrolls + 20 + level);
  expect(countItem(record, TICKET_IDS[LAMP_DUNGEON_ID])).toBe(0);
});

describe("the entry", () => {
  /** Returns the price text, and whether the buttons for a ticket and for an ad are visible. */
  const getEntryState = (window: DungeonWindow) => [
    getTextAt(window.node, "windowNode.c_content.progress.count:lab"),
    ...["btn_go", "btn_vedio"].map(
      (name) => findNodeAt(window, `windowNode.b_content.Layout.${name}`).active,
    ),
  ];

  it("costs a ticket, then an ad, and then stays closed until there is a ticket", async () => {
    setTickets(COIN_CAVE_ID, 1);
    const window = await openDungeon(COIN_CAVE_ID);
    expect(getEntryState(window)).toEqual(["1/2", true, false]);
    setTickets(COIN_CAVE_ID, 0);
    await game.play(0.2);
    expect(getEntryState(window)).toEqual(["2/2", false, true]);
    const cells = page.list.node.getComponentsInChildren(DungeonItem);
    expect(cells.find((cell) => cell.getZoneID() === COIN_CAVE_ID)?.adMark.active, "no ad mark").toBe(false);
    game.tap(findNodeAt(window, "windowNode.b_content.Layout.btn_vedio"));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
    page.onClickRunAway();
    const again = await game.findWindow<DungeonWindow>("dungeon_detail_window");
    // A player who runs away keeps the ticket that the ad has granted.
    expect(getEntryState(again)).toEqual(["1/2", true, false]);
    (record.ADSManager.ADSInfos.get(COIN_AD_PLACEMENT) as { DayTimes: number }).DayTimes = 2;
    setTickets(COIN_CAVE_ID, 0);
    await game.play(0.2);
    expect(getEntryState(again)).toEqual(["0/2", true, false]);
    enterDungeon(again);
    await game.play(0.5);
    expect(findNodeAt(page, "bottom.fightState").active).toBe(false);
  });
});

it("sweeps cleared levels, with tickets and the remaining ads", async () => {
  // This card allows sweeps.
  const card = Object.assign(new GameEntity.PrivilegeItem(), { ExpirtionTime: -1 });
  record.PrivilegeMgr.add(3, card);
  setTickets(COIN_CAVE_ID, 1);
  await game.play(0.2);
  const coins = countItem(record, COIN_ID);
  const entrance = await openDungeon(COIN_CAVE_ID);
  game.tap(entrance.sweepButton);
  const sweep = await game.findWindow("dungeon_sweep_window");
  // By default, the window uses everything: one ticket and two ads.
  expect(sweep.node.find("window.count")?.getComponent<EditBox>("EditBox")?.text).toBe("3");
  game.tap(findNodeAt(sweep, "window.less"));
  game.tap(findNodeAt(sweep, "window.sure:but"));
  const result = await game.findWindow("dungeon_result_window");
  expect(getTextAt(result.node, "window.sweeps.text:lab")).toBe("(Sweeps *2)");
  expect(countItem(record, COIN_ID)).toBeGreaterThanOrEqual(coins + 400_000);
  expect(countItem(record, TICKET_IDS[COIN_CAVE_ID])).toBe(0);
  expect(record.ADSManager.ADSInfos.get(COIN_AD_PLACEMENT)?.DayTimes).toBe(1);

  // The last sweep only costs an ad.
  game.tap(findNodeAt(result, "window.ok:but"));
  await game.play(0.5);
  await game.tapAndWait(entrance.sweepButton);
  await game.tapAndWait(findNodeAt(await game.findWindow("dungeon_sweep_window"), "window.sure:but"));
  expect(entrance.costCountLabel.text).toBe("0/2");
});

it.each([
  ["leave before it arrives", undefined],
  ["have begun another fight", BOSS_RUSH_ID],
] as const)("shows the reward of a won fight, also to players who %s", async (_, next) => {
  const deliverReward = await winWithDelayedReward(COIN_CAVE_ID);
  game.tap(findNodeAt(page, "bottom.fightState.btn_runAway"));
  await game.waitUntil(isOnMainLine);
  if (next) {
    setTickets(next, 1);
    enterDungeon(await openDungeon(next));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
  }
  deliverReward();
  const result = await game.findWindow("dungeon_result_window");
  expect(countItem(record, TICKET_IDS[COIN_CAVE_ID])).toBe(0);
  expect(isOnMainLine()).toEqual(!next);
  if (!next) return;
  expect(findNodeAt(page, "bottom.fightState").active, "the other fight continues").toBe(true);
  game.tap(findNodeAt(result, "window.ok:but"));
  await game.waitUntil(isOnMainLine);
  expect(countItem(record, TICKET_IDS[next])).toBe(0);
});

it("doesn't apply the result of an abandoned fight to the next one", async () => {
  for (const id of [COIN_CAVE_ID, BOSS_RUSH_ID] as const) setTickets(id, 1);
  await services.delayResponses(async () => {
    enterDungeon(await openDungeon(COIN_CAVE_ID));
    await game.waitUntil(() => ClientMessageHandle.countUnconfirmedFights("DungeonCheck") > 0);
    game.tap(findNodeAt(page, "bottom.fightState.btn_runAway"));
    await game.findWindow("dungeon_detail_window");
    enterDungeon(await openDungeon(BOSS_RUSH_ID));
    await game.waitUntil(() => findNodeAt(page, "bottom.fightState").active);
  });
  await game.play(1);
  expect(findNodeAt(page, "bottom.fightState").active).toBe(true);
  expect(isOpen("dungeon_result_window")).toBe(false);
  game.tap(findNodeAt(page, "bottom.fightState.btn_runAway"));
  await game.waitUntil(isOnMainLine);
});

it("lets the guild's boss replace a dungeon's fight, and shows the late reward without ending the new fight", async () => {
  const deliverReward = await winWithDelayedReward(COIN_CAVE_ID);
  const isWithBoss = () => FightManager.getCurrentType() === AppConst.GuildBossType;
  Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, [
    "switch_fight",
    AppConst.GuildBossType,
    GUILD_BOSS_STAGE_ID,
  ]);
  await game.waitUntil(isWithBoss);
  deliverReward();
  await game.findWindow("dungeon_result_window");
  expect(isWithBoss()).toBe(true);
  returnToMainLine();
  await game.waitUntil(isOnMainLine);
  expect(findNodeAt(page, "bottom.fightState").active).toBe(false);
});

it("opens a dungeon at the last selected level, or at the highest available one", async () => {
  record.DungeonMgr.Records.add(BOSS_RUSH_ID, 5);
  services.service.deliver();
  await game.play(0.2);
  const dungeons = page["config" as never] as unknown as {
    saveSelectedLvById(id: number, level: number): void;
  };
  const getShownLevel = async (choice: number) => {
    dungeons.saveSelectedLvById(BOSS_RUSH_ID, choice);
    return getTextAt((await openDungeon(BOSS_RUSH_ID)).node, "windowNode.c_content.lv_node.lv:lab");
  };
  expect(await getShownLevel(3)).toBe("3");
  expect(await getShownLevel(7)).toBe("5");
  expect(await getShownLevel(0)).toBe("5");
});

it("opens its page before the window of the dungeon that a quest leads to", async () => {
  Jump.to(JumpTarget.PersonalView);
  await game.play(0.5);
  GameViewFactory.findView("dungeon_view")[0].destroy();
  const load = vi.spyOn(AssetsLoader, "loadPrefab").mockReturnValue(undefined as never);
  Jump.to("village");
  await game.play(1);
  expect(isOpen("dungeon_detail_window")).toBe(false);
  const [{ complete }] = load.mock.calls[0] as never as [{ complete(error: undefined, page: Prefab): void }];
  load.mockRestore();
  complete(undefined, await assets.load(DungeonView.resPath, "prefab"));
  await game.findWindow("dungeon_detail_window");
});
