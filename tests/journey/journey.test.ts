import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { DungeonResultWindow } from "#scripts/dungeon/dungeon_result_window";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { RewardItem } from "#scripts/global/items/reward_item";
import type { FightWestJourneyView } from "#scripts/journey/fight_west_journey_view";
import journey from "#scripts/journey/tiangong_data";
import type { TianGongFightResultLose } from "#scripts/journey/tiangong_fight_result_lose";
import type { TianGongMainWindow } from "#scripts/journey/tiangong_main_window";
import { TianGongRewardCell } from "#scripts/journey/tiangong_reward_cell";
import type { FightMountView } from "#scripts/mounts/fight_mount_view";
import { GameDataMount } from "#scripts/mounts/gamedata_mount";
import type { MountDetailWindow } from "#scripts/mounts/mount_detail_window";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, getOrCreateStack } from "#server/game/bag";
import { setLineup } from "#server/game/fights/lineups";
import { GEM_ID } from "#server/game/items";
import { JOURNEY_TICKET_ID, MOUNT_FEED_ID, TRIAL_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const {
  WestJourney: JOURNEY,
  MountType: MOUNT_TRIAL,
  MainFieldType,
  SpecialAssistanceGloopId: LENT_GLOOP_ID,
} = AppConst;
const HERO_ID = 19010001;
/** Daily quest that counts won dungeons of any kind. */
const DUNGEON_QUEST_ID = 51001006;
const MOUNT_AD_ID = 108;

let game: OpenGame;
let services: RealServices;
let record: Awaited<ReturnType<typeof playUnlockedGame>>["player"]["record"];

beforeAll(async () => {
  game = await openGame();
  const { services: started, player } = await playUnlockedGame(game);
  services = started;
  record = player.record;
  record.UgcManager.serverOpenTime = 0;
  const { GameSimpleTaskManager: quests } = record;
  const quest = Object.assign(new GameEntity.GameSimpleTask(), { ID: 51010037 });
  quests.remove(51010001);
  quests.add(quest.ID, quest);
  weakenEnemies(ConfigLoad.WestJourneyRewardsConfigData.getOne(3) as object, 1e-30);
  weakenEnemies(ConfigLoad.DungeonMountConfigData.getOne(5) as object, 1e-30);
  setLineup(record, JOURNEY, [HERO_ID, LENT_GLOOP_ID, 0, 0, 0, 0]);
  setLineup(record, MOUNT_TRIAL, [HERO_ID]);
  services.service.settleOnlinePlayers();
  await game.play(1);
});

beforeEach(() => resetGame(game));

const isOpen = (name: string) => ViewFactory.findView(name).length > 0;
const isOnMainLine = () => FightManager.getCurrentType() === MainFieldType;

/** Scales the enemies' power in a table row, so that a player can win without a month of progress. */
function weakenEnemies(row: object, factor: number) {
  for (const [name, value] of Object.entries(row))
    if (/(ATK|HP)Power$/.test(name)) Object.assign(row, { [name]: value * factor });
}

async function setTickets(count: number) {
  for (const ticket of [JOURNEY_TICKET_ID, TRIAL_TICKET_ID]) getOrCreateStack(record, ticket).Count = count;
  services.service.deliver();
  await game.play(0.2);
}

/** Returns the fight's HUD once it is shown. */
const waitForFightView = <View>(name: string) =>
  game.waitUntil(() => {
    const view = GameViewFactory.findView(name)[0]?.getMainComp() as { isShow: boolean } | undefined;
    return view?.isShow ? (view as View) : undefined;
  });

describe("the journey", () => {
  it("plays a floor round by round, then gives its reward and opens the next floor", {
    timeout: 90_000,
  }, async () => {
    record.DungeonMgr.Records.add(JOURNEY, 3);
    await setTickets(2);
    const gems = countItem(record, GEM_ID);
    const quest = record.GameSimpleTaskManager.get(DUNGEON_QUEST_ID);
    Object.assign(quest ?? {}, { count: 0 });
    const window = await game.openWindow<TianGongMainWindow>("tiangong_main_window");
    expect(getTextAt(window, "btm.enter:but.face.cost.count:lab")).toBe("2/50");
    game.tap(window.lineupButton.node);
    await game.findWindow("select_heroes_window3");
    ViewFactory.closeWindow("select_heroes_window3");
    await game.play(0.5);

    const offer = vi.spyOn(getFeature("gamedata_time_limit"), "checkGiftPop");
    const enter = findNodeAt(window, "btm.enter:but");
    game.tap(enter);
    game.tap(enter);
    const view = await waitForFightView<FightWestJourneyView>("fight_west_journey_view");
    expect(journey.bFighting).toBe(true);
    expect(isOpen("tiangong_main_window")).toBe(false);
    expect([view.fighters, view.helpers].map((cards) => cards.map(({ node }) => node.active))).toEqual([
      [true, false, false],
      [true, false, false],
    ]);
    const countLitRounds = () => view.rounds.filter(({ opacity }) => opacity === 255).length;
    const holdUntilNextScreen = vi.spyOn(screenReveal, "holdUntilNextScreen");
    for (const round of [1, 2, 3]) await game.waitUntil(() => countLitRounds() === round);
    // The screen must not freeze between rounds, because the player couldn't skip the fight in the meantime.
    expect(holdUntilNextScreen).not.toHaveBeenCalled();
    const result = await game.findWindow("tiangong_fight_result_win");
    expect(getTextAt(result as never, "window.floor:lab")).toBe("Floor 3");
    expect(journey.bFighting).toBe(false);
    expect(journey.getTianGongLevel()).toBe(4);
    expect(countItem(record, GEM_ID) - gems).toBe(100);
    expect(offer.mock.calls).toEqual([[20]]);
    // The second tap didn't cost a ticket.
    expect(countItem(record, JOURNEY_TICKET_ID)).toBe(1);
    expect(quest?.count).toBe(1);
    await game.waitUntil(isOnMainLine);
    expect(view.isShow).toBe(false);
  });

  it("returns to the main line after a skipped defeat, and can replay the fight", async () => {
    record.DungeonMgr.Records.add(JOURNEY, 4);
    await setTickets(1);
    void journey.requestFightRecord();
    const skip = async () => {
      const view = await waitForFightView<FightWestJourneyView>("fight_west_journey_view");
      game.tap(findNodeAt(view, "board.skip:but"));
      return game.findWindow<TianGongFightResultLose>("tiangong_fight_result_lose");
    };
    const skipResult = await skip();
    await game.waitUntil(isOnMainLine);
    // Nothing from the skipped fight disturbs the next one.
    await game.play(2);
    expect(isOnMainLine()).toBe(true);
    expect(journey.bFighting).toBe(false);
    expect(journey.getTianGongLevel()).toBe(4);
    game.tap(findNodeAt(skipResult, "window.playback.inner:but"));
    await game.waitUntil(() => !isOnMainLine());
    game.tap(findNodeAt(await skip(), "window.retry:but"));
    await game.waitUntil(() => isOpen("msg_box_tip"));
    expect(journey.bFighting).toBe(false);
    expect(countItem(record, JOURNEY_TICKET_ID)).toBe(0);
  });

  it("ends when a page of the hall replaces its screen while the result is still shown", async () => {
    await setTickets(1);
    void journey.requestFightRecord();
    const view = await waitForFightView<FightWestJourneyView>("fight_west_journey_view");
    await game.waitUntil(() => view.victory.active || view.defeat.active);
    Jump.to(JumpTarget.PersonalView);
    await game.waitUntil(isOnMainLine);
    expect(view.isShow).toBe(false);
    expect(journey.bFighting).toBe(false);
  });

  it("doesn't continue a fight that the player leaves between two rounds", async () => {
    record.DungeonMgr.Records.add(JOURNEY, 3);
    await setTickets(1);
    void journey.requestFightRecord();
    const view = await waitForFightView<FightWestJourneyView>("fight_west_journey_view");
    expect(journey.bFightEnd()).toBe(false);
    Notifier.trigger(FightEventType.WEST_JOURNEY_FIGHT_ROUND);
    game.tap(findNodeAt(view, "board.skip:but"));
    await game.waitUntil(isOnMainLine);
    await game.play(2);
    expect(isOnMainLine()).toBe(true);
    expect(view.isShow).toBe(false);
    expect(journey.getTianGongLevel()).toBe(4);
  });

  it("shows its badge only while there is a floor left to fight", async () => {
    vi.spyOn(journey, "isOpen").mockReturnValue(true);
    core.Storage.setItem("LOCAL_TIANGONG_RED", 0);
    const hasBadge = async (floor: number) => {
      record.DungeonMgr.Records.add(JOURNEY, floor);
      await setTickets(0);
      return journey.isRed();
    };
    const last = Object.keys(ConfigLoad.WestJourneyRewardsConfigData.getAll()).length;
    expect(await hasBadge(last)).toBe(true);
    expect(await hasBadge(last + 1)).toBe(false);
    await hasBadge(4);
  });

  it("doesn't start if the connection is lost, and can be started again later", async () => {
    await setTickets(3);
    const decodeMessage = vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
    const response = journey.requestFightRecord();
    services.disconnect();
    decodeMessage.mockRestore();
    expect(await response).toBe(false);
    expect(journey.bFighting).toBe(false);
    services.reconnect();
    await game.play(2);
    void journey.requestFightRecord();
    const view = await waitForFightView<FightWestJourneyView>("fight_west_journey_view");
    game.tap(findNodeAt(view, "board.skip:but"));
    await game.waitUntil(isOnMainLine);
  });
});

describe("the mount trial", () => {
  // Make the day's ad available again.
  beforeEach(() => record.ADSManager.ADSInfos.remove(MOUNT_AD_ID));

  const open = (selectedLv?: number) =>
    game.openWindow<MountDetailWindow>("mount_detail_window", { id: MOUNT_TRIAL, selectedLv });
  const enter = ({ goButton }: MountDetailWindow) => game.tap(goButton);
  const getClaimedStates = (node: Node) =>
    node.getComponentsInChildren(RewardItem).map(({ received }) => received.active);

  it("gives a higher reward for the first win on a level, and unlocks the next level", {
    timeout: 60_000,
  }, async () => {
    record.DungeonMgr.Records.add(MOUNT_TRIAL, 5);
    record.DungeonMgr.MaxRecords.add(MOUNT_TRIAL, 4);
    getOrCreateStack(record, MOUNT_FEED_ID).Count = 0;
    await setTickets(1);
    const window = await open(4);
    expect(getTextAt(window, "windowNode.c_content.progress.count:lab")).toBe("1/1");
    expect(getClaimedStates(window.firstWinRewards)).toEqual([true, true]);
    game.tap(window.rightButton.node);
    game.tap(window.rightButton.node);
    expect(window.levelLabel.text).toBe("5");
    expect(getClaimedStates(window.firstWinRewards)).toEqual([false, false]);
    enter(window);
    const view = await waitForFightView<FightMountView>("fight_mount_view");
    expect(getTextAt(view, "sign.name.level:lab")).toBe("Stage 5");
    const result = await game.findWindow<DungeonResultWindow>("dungeon_result_window");
    expect(countItem(record, MOUNT_FEED_ID)).toBe(10);
    expect(countItem(record, TRIAL_TICKET_ID)).toBe(0);
    expect(GameDataMount.bFighting).toBe(false);
    game.tap(findNodeAt(result, "window.ok:but"));
    const reopenedWindow = await game.findWindow<MountDetailWindow>("mount_detail_window");
    expect(reopenedWindow.levelLabel.text).toBe("6");
    expect(reopenedWindow.videoButton.active).toBe(true);
    expect(isOnMainLine()).toBe(true);
  });

  it("can be paid with an ad, and shows the same level after a defeat", { timeout: 60_000 }, async () => {
    record.DungeonMgr.Records.add(MOUNT_TRIAL, 6);
    await setTickets(0);
    const window = await open();
    game.tap(window.videoButton);
    const view = await waitForFightView<FightMountView>("fight_mount_view");
    game.tap(findNodeAt(view, "board.skip:but"));
    const reopenedWindow = await game.findWindow<MountDetailWindow>("mount_detail_window");
    expect(reopenedWindow.levelLabel.text).toBe("6");
    expect(countItem(record, TRIAL_TICKET_ID)).toBe(0);
    expect(record.ADSManager.ADSInfos.get(MOUNT_AD_ID)?.DayTimes).toBe(1);
    await game.waitUntil(isOnMainLine);
  });
});

it("shows the progress from a fight whose result was lost with the connection", async () => {
  for (const id of [JOURNEY, MOUNT_TRIAL]) record.DungeonMgr.Records.add(id, 3);
  await setTickets(1);
  const floors = await game.openWindow<TianGongMainWindow>("tiangong_main_window");
  // The last fight was on level 2, and the player has just moved on to the highest one.
  ConfigLoad.DungeonListData.saveSelectedLvById(MOUNT_TRIAL, 2);
  const trial = await game.openWindow<MountDetailWindow>("mount_detail_window", {
    id: MOUNT_TRIAL,
    selectedLv: 3,
  });
  const getShownLevels = () => {
    const cells = floors.list.node.getComponentsInChildren(TianGongRewardCell);
    return [cells.find(({ here }) => here.active)?.nameLabel.text, trial.levelLabel.text];
  };
  expect(getShownLevels()).toEqual(["Floor 3", "3"]);
  services.disconnect();
  for (const id of [JOURNEY, MOUNT_TRIAL]) record.DungeonMgr.Records.add(id, 4);
  await game.play(3);
  services.reconnect();
  await game.play(1);
  expect(getShownLevels()).toEqual(["Floor 4", "4"]);
});

it.each([
  ["journey", JOURNEY, () => journey.requestFightRecord(), "tiangong_main_window"],
  ["mount trial", MOUNT_TRIAL, () => GameDataMount.requestFightRecord(5), "dungeon_result_window"],
])("shows the delayed result of a %s even without its screen", async (_, type, fight, outcome) => {
  for (const id of [JOURNEY, MOUNT_TRIAL]) record.DungeonMgr.Records.add(id, id === JOURNEY ? 3 : 5);
  await setTickets(1);
  const onFightEnd = vi.fn();
  Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, onFightEnd, onFightEnd);
  vi.spyOn(GameViewFactory, "showView").mockImplementation((name) =>
    Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, `${name}`),
  );
  const send = core.TCP.sendMsg.bind(core.TCP);
  const request = vi.spyOn(core.TCP, "sendMsg").mockReturnValueOnce();
  void fight();
  await game.play(12);
  send(request.mock.calls[0][0]);
  await game.findWindow(outcome as never);
  await game.waitUntil(isOnMainLine);
  Notifier.ignoreScope(onFightEnd);
  expect(onFightEnd.mock.calls).toEqual([[type]]);
});
