import "#scripts/client_core/main";
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { FightEventType } from "#scripts/fight/fight_events";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import type { PopUpOffer } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { GuildManager } from "#scripts/guild/gamedata_guild";
import { GameDataGVG } from "#scripts/guild_war/gamedata_gvg";
import type { GvgCityMarchCell } from "#scripts/guild_war/gvg_city_cells";
import { gvg_city_data } from "#scripts/guild_war/gvg_city_data";
import type { GvgCityDetailsWindow } from "#scripts/guild_war/gvg_city_details_window";
import type { GvgCityMarchWindow } from "#scripts/guild_war/gvg_city_march_window";
import type { GvgEntrance } from "#scripts/guild_war/gvg_entrance";
import { GVGPathfinding } from "#scripts/guild_war/gvg_pathfinding";
import type { GvgPopWindow } from "#scripts/guild_war/gvg_pop_window";
import type { GvgRankWindow } from "#scripts/guild_war/gvg_rank_window";
import { GvgRankType } from "#scripts/guild_war/gvg_ranking";
import type { GvgSetLineupWindow } from "#scripts/guild_war/gvg_setlineup_window";
import type { GvgSettlementWindow } from "#scripts/guild_war/gvg_settlement_window";
import { GVGUtil } from "#scripts/guild_war/gvg_util";
import type { GvgWindow } from "#scripts/guild_war/gvg_window";
import { getTileData } from "#scripts/guild_war/gvt_tile_data";
import type { GvgItemTip } from "#scripts/guild_war/hud/gvg_item_tip";
import { speedUpMarch } from "#scripts/guild_war/hud/speed_up";
import type { GuildGvgDetailsWindow } from "#scripts/guild_war/week/guild_gvg_details_window";
import { AppConst } from "#scripts/protocol/app_const";
import { getOrCreateStack } from "#server/game/bag";
import { addMember, removeMember } from "#server/game/guild/guild_members";
import { editGuild } from "#server/game/guild/guild_store";
import { GEM_ID } from "#server/game/items";
import { setArmyLineup } from "#server/gvg/war";
import { createTroops } from "#server/gvg/war_setup";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { resetGame } from "../support/real_services";
import { findNodeAt, getTextAt, isLit } from "../support/screen_contents";
import { getOwnPlayer, goToPhase, startWarGame, type WarGame } from "./war_game";

const { Signup, Preview, Scuffle, GVGEnd } = GVGTimeNodeType;
const { STAY, March, PVC, Relive, Embattle, DIE } = GVGState;
const REVIVAL_PILL_ID = 11023001;

let game: OpenGame;
let warGame: WarGame;
let window: GvgWindow;

const getHud = () => window.mainView;
const getArmies = () => warGame.getRoom().getCurrentWar()?.armies ?? [];
const getServerArmy = () =>
  getArmies().find(({ PlayerId }) => PlayerId === warGame.player.id) as GameGVGPlayer;
const getHomeId = () => GameDataGVG.getGuildData(getOwnPlayer().GuildId)?.HomeId ?? 0;

/** Changes an army on the server, and waits until the client has been notified. */
async function changeArmy(army: GameGVGPlayer, values: Partial<GameGVGPlayer>) {
  Object.assign(army, values);
  warGame.battle.service.stepWar();
  await game.play(0.3);
}

/** Begins the next week, signs the player's guild up for its war, and moves on to a phase. */
async function startWar(phase: GVGTimeNodeType, secondsIntoPhase?: number) {
  goToPhase(Signup, 0);
  warGame.getRoom().signUp(warGame.player.id);
  await warGame.waitForResponse(GuildManager.c2sGetMyGuildData());
  goToPhase(phase, secondsIntoPhase);
}

async function openMap() {
  if (!GameDataGVG.getGvgMainData()) await warGame.openMap();
  // Remove all other armies, so that nobody disturbs the player.
  for (const army of getArmies()) if (army.PlayerId !== warGame.player.id) army.State = DIE;
  Object.assign(getServerArmy(), { State: STAY, StateEndTime: 0, StayCityId: getHomeId() });
  warGame.battle.service.stepWar();
  window = await game.openWindow<GvgWindow>("gvg_window");
  await game.play(0.5);
}

const tapNode = async (node: Node, path: string) => {
  game.tap(node.find(path) as Node);
  await game.play(0.5);
};

beforeAll(async () => {
  game = await openGame();
  warGame = await startWarGame(game);
}, 60_000);
afterAll(() => warGame.battle.service.close());
beforeEach(() => resetGame(game));

it("the hall leads to the sign-up, even on a device that was asleep when it began", async () => {
  const entrance = engine.scene.getComponentInChildren("GvgEntrance") as GvgEntrance;
  await startWar(Signup);
  device.shiftWallClock(-2 * TIME_ONE_HOUR_MSEC);
  await game.play(1.2);
  Notifier.trigger(GameEventType.GUILD_ID_UPDATE);
  expect(entrance.node.active).toBe(false);
  device.shiftWallClock(2 * TIME_ONE_HOUR_MSEC);
  await game.play(1.2);
  expect(entrance.node.active).toBe(true);
  expect(entrance.timeLabel.text).toBe("76 Hours");
});

it("before the war, players who have signed up are notified, and can look at the map", async () => {
  await startWar(Preview, -2);
  GameDataGVG.enterGvgCount = 0;
  await game.play(1);
  expect(isLit(RedDotKey.GuildGvg)).toBe(false);
  await game.play(2.5);
  expect(isLit(RedDotKey.GuildGvg)).toBe(true);
  const offers: PopUpOffer[] = [];
  Notifier.listen(GameEventType.POP_WINDOW_COLLECT, (offer) => void offers.push(offer), offers);
  Notifier.trigger(GameEventType.POP_WINDOW_START);
  const offer = await game.waitUntil(() => offers.find(({ type }) => type === "guildwar"));
  Notifier.ignoreScope(offers);
  expect(offer.show).toBe(true);
  offer.popCallback();
  (await game.findWindow<GvgPopWindow>("gvg_pop_window")).close();
  await openMap();
  expect(GameDataGVG.enterGvgCount).toBe(1);
  expect(isLit(RedDotKey.GuildGvg)).toBe(false);
  const { ranksButton, rebirthButton, reportsButton, setLineUp, relive } = getHud();
  expect([ranksButton, rebirthButton, reportsButton, setLineUp, relive].map(({ active }) => active)).toEqual(
    Array(5).fill(false),
  );
  const getMapWidth = () => (GVGUtil.map ? GVGUtil.map.maxX - GVGUtil.map.minX : 0);
  // Leave the home, because it may be so close to the edge that a wide screen can't center it.
  GVGUtil.map?.lookAt({ px: 2000, py: 2000 });
  await game.play(0.6);
  const before = getMapWidth();
  const getCenterX = () => (GVGUtil.map ? GVGUtil.map.minX + before / 2 : 0);
  const position = getCenterX();
  for (const width of [2494, engine.designSize.width]) {
    engine.resize(width, engine.designSize.height);
    await game.play(0.1);
  }
  expect(getCenterX(), "the same place after turning the phone twice").toBeCloseTo(position);
  const getViewHeight = () => (GVGUtil.map ? GVGUtil.map.maxY - GVGUtil.map.minY : 0);
  const heightBefore = getViewHeight();
  GVGUtil.map?.lookAt({ px: 0, py: 0 });
  await game.play(0.6);
  engine.resize(engine.designSize.width, 1.2 * engine.designSize.height);
  await game.play(0.1);
  expect(getViewHeight() / heightBefore, "the view grows with the screen").toBeCloseTo(1.2);
  engine.resize(engine.designSize.width, engine.designSize.height);
  for (const share of [2, 1, 2]) {
    getHud().onClickZoom();
    await game.play(0.6);
    expect(getMapWidth() / before).toBeCloseTo(share);
  }
  // Two touches over a city move apart.
  touches.start(1, -40, 0);
  touches.start(2, 40, 0);
  touches.move(2, 160, 0);
  for (const finger of [1, 2]) touches.end(finger, 0, 0);
  await game.play(0.6);
  expect(Math.round(getMapWidth() / before)).toBe(1);
  expect(getHud().zoomText.text).toBe("Zoom Out");
  expect(ViewFactory.findWindow("gvg_city_details_window")).toEqual([]);
  await tapNode(getHud().node, "btn_back");
  expect(GVGUtil.map).toBeUndefined();
  expect(GameDataGVG.getGvgMainData()).toBeUndefined();
  expect(ViewFactory.findWindow("gvg_window")).toEqual([]);
});

it("a player can enter even if the client hasn't received the guild's data yet", async () => {
  await startWar(Preview);
  Object.assign(GuildManager, { guild: undefined });
  const details = await game.openWindow<GuildGvgDetailsWindow>("guild_gvg_details_window");
  await game.tapAndWait(findNodeAt(details, "bg.btm.btn_enter"));
  await game.findWindow("gvg_window");
  await warGame.closeMap();
});

describe("in the war", () => {
  beforeAll(() => startWar(Scuffle));
  beforeEach(openMap);

  it("a team marches where the player has sent it, on time and along its road", async () => {
    const [target] = warGame.getRoom().getCurrentWar()?.rules.roads.getNeighbors(getHomeId()) ?? [];
    const details = await game.openWindow<GvgCityDetailsWindow>("gvg_city_details_window", {
      cityId: target,
    });
    const getPinHeight = () => window.map.selfMark.pin.y;
    expect(getPinHeight(), "the pin is above the buildings").toBeGreaterThan(100);
    await tapNode(details.node, "window.btn_march");
    expect(getOwnPlayer().State).toEqual(March);
    expect(getServerArmy().StayCityId).toEqual(target);

    const [from, to] = [getHomeId(), target].map(
      (id) => gvg_city_data.getCity(id)?.getCityTileData()?.uuid ?? 0,
    );
    const path = GVGPathfinding.moveTo(from, to, warGame.player.id).flatMap(
      ({ uuid }) => getTileData(uuid) ?? [],
    );
    const getMarchingNodes = () =>
      window.node.find("map_view.map.armies")?.children.filter(({ active }) => active) ?? [];
    const expectOnRoad = (tileTime: number) => {
      const tilesLeft =
        ((getOwnPlayer().getData()?.StateEndTime ?? 0) - ServerTime.getServerTimeMS()) / tileTime;
      const next = path.length - 1 - Math.floor(tilesLeft);
      const tileFraction = tilesLeft % 1;
      const [army] = getMarchingNodes();
      expect(army.x).toBeCloseTo(path[next].px + (path[next - 1].px - path[next].px) * tileFraction, -1.5);
      expect(army.y).toBeCloseTo(path[next].py + (path[next - 1].py - path[next].py) * tileFraction, -1.5);
    };
    expectOnRoad(2000);
    await game.play(2.6);
    expectOnRoad(2000);
    expect(getPinHeight(), "the pin is right above the team").toBeLessThan(90);
    // The phone was asleep for a while.
    device.advance(3000);
    await game.play(0.3);
    expectOnRoad(2000);
    getOrCreateStack(warGame.player.record, GEM_ID).Count = 1000;
    warGame.services.service.deliver();
    await game.play(0.3);
    await warGame.waitForResponse(GameDataGVG.c2sGVGSpeedUpMarch());
    await game.play(0.3);
    expect(getOwnPlayer().Speed).toBe(1);
    expectOnRoad(1000);
    await game.play(path.length);
    expect(getOwnPlayer().State).toEqual(STAY);
    expect(getMarchingNodes()).toEqual([]);

    // When the team has already arrived, the player isn't asked to pay for speed.
    device.advance(6000);
    getOwnPlayer().setNeedPopSpeedupTip(true);
    const c2sGVGSpeedUpMarch = vi.spyOn(GameDataGVG, "c2sGVGSpeedUpMarch");
    speedUpMarch();
    await game.play(0.1);
    expect(c2sGVGSpeedUpMarch).not.toHaveBeenCalled();
    getOwnPlayer().setNeedPopSpeedupTip(false);
  });

  it("after a lost connection, the player sees the team's remaining energy", async () => {
    warGame.services.disconnect();
    await game.play(1);
    getServerArmy().EnergyNum = 35;
    warGame.services.reconnect();
    await game.play(2);
    expect(getHud().counts[1].text).toBe("35%");
  });

  it("a player who attacks walls repeatedly can stop at any time", async () => {
    const [target] = warGame.getRoom().getCurrentWar()?.rules.roads.getNeighbors(getHomeId()) ?? [];
    Object.assign(warGame.getRoom().getCurrentWar()?.main.GVGCity.get(target) ?? {}, {
      GuildId: 0,
      CityHP: 1000,
    });
    await changeArmy(getServerArmy(), { StayCityId: target });
    await warGame.waitForResponse(GameDataGVG.c2sGVGFightCity(target));
    const details = await game.openWindow<GvgCityDetailsWindow>("gvg_city_details_window", {
      cityId: target,
    });
    expect(getOwnPlayer().State).toEqual(PVC);
    expect(details.attackButton.active).toBe(false);
    expect(details.auto.active).toBe(true);
    await game.play(10.5);
    expect(getOwnPlayer().State).toEqual(STAY);
    expect(details.attackButton.active).toBe(true);
    await tapNode(details.node, "window.auto.tick:tog");
    await game.play(3);
    expect(getOwnPlayer().State).toBe(STAY);
    getOwnPlayer().setAutoFightCity(true);

    // The player sends the team on just as it attacks again.
    Object.assign(getServerArmy(), { State: PVC, StateEndTime: ServerTime.getServerTimeMS() + 9000 });
    const tip = vi.spyOn(GF, "showTip");
    await warGame.waitForResponse(GameDataGVG.c2sGVGMarch(getHomeId()));
    expect(tip.mock.calls).toEqual([["i18n_12445"]]);
  });

  it("an enemy who arrives while the list is open can be attacked immediately", async () => {
    const enemy = getArmies().find(({ GuildId }) => GuildId !== getOwnPlayer().GuildId) as GameGVGPlayer;
    const list = await game.openWindow<GvgCityMarchWindow>("gvg_city_march_window", {
      cityId: getHomeId(),
      type: 0,
    });
    const arrival = ServerTime.getServerTimeMS() + 3000;
    await changeArmy(enemy, { State: March, StateEndTime: arrival, StayCityId: getHomeId() });
    await game.play(0.5);
    const cell = list.node.getComponentInChildren("gvg_city_march_cell_1") as GvgCityMarchCell;
    expect(cell.stateLabel.text).toEqual(expect.stringContaining("00:0"));
    expect(cell.button.active).toBe(false);
    await game.play(4);
    expect(cell.stateLabel.text).toBe("");
    expect(cell.button.active).toBe(true);
    await changeArmy(enemy, { State: DIE });
  });

  it("a defeated team comes back with a pill and a new line-up", async () => {
    const tip = vi.spyOn(GF, "showTip");
    await changeArmy(getServerArmy(), {
      State: Relive,
      RevivalTimes: 0,
      StateEndTime: ServerTime.getServerTimeMS(),
    });
    expect(getHud().relive.active).toBe(true);
    expect(getHud().reliveTimeLabel.text).toBe("No free revivals left");
    expect(getHud().reliveCostLabel.text, "a revival costs one pill").toBe("1");
    getOrCreateStack(warGame.player.record, REVIVAL_PILL_ID).Count = 0;
    warGame.services.service.deliver();
    await game.play(0.3);
    await tapNode(getHud().relive, "relive_btn");
    expect(tip.mock.lastCall?.[0]).toMatch(/^i18n_12417/);
    getOrCreateStack(warGame.player.record, REVIVAL_PILL_ID).Count = 1;
    warGame.services.service.deliver();
    await game.play(0.3);
    await tapNode(getHud().relive, "relive_btn");
    expect(getOwnPlayer().State).toEqual(Embattle);
    expect(getHud().relive.active).toBe(false);
    expect(getHud().setLineUp.active).toBe(true);

    const { GloopManager } = warGame.player.record;
    const fighter = Number(GloopManager.keys()[0]);
    const helper = 19010002;
    GloopManager.add(helper, Object.assign(new GameEntity.GameGloop(), { ID: helper }));
    setArmyLineup(getServerArmy(), createTroops(warGame.player, [fighter, 0, 0, helper]));
    await changeArmy(getServerArmy(), {});
    getHud().onClickLineUp();
    const lineup = await game.findWindow<GvgSetLineupWindow>("gvg_setlineup_window");
    expect(GameDataLineup.selectList).toEqual([fighter, 0, 0, helper, 0, 0]);
    lineup.onClickOptimize();
    lineup.onClickSave();
    await game.play(0.5);
    expect(getOwnPlayer().State).toEqual(STAY);
    expect(getHud().setLineUp.active).toBe(false);
    expect(getOwnPlayer().getLineUpRoles()[0].length).toBeGreaterThan(0);
  });

  it("a rebirth needs a confirmation, and is refused if a fight has begun in the meantime", async () => {
    const tip = vi.spyOn(GF, "showTip");
    const reborn = vi.spyOn(GameDataGVG, "c2sGVGReborn");
    getHud().onClickRebirth();
    const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
    await changeArmy(getServerArmy(), { State: PVC, StateEndTime: ServerTime.getServerTimeMS() + 9000 });
    box.onClickRight();
    expect(tip).toHaveBeenLastCalledWith("i18n_12418");
    expect(reborn).not.toHaveBeenCalled();
  });

  it("enemies at home trigger the alarm until they are gone", async () => {
    const enemy = getArmies().find(({ GuildId }) => GuildId !== getOwnPlayer().GuildId) as GameGVGPlayer;
    // The second time, the enemy marches away while the phone is asleep.
    for (const end of [{ State: DIE }, { StayCityId: 0 }]) {
      await changeArmy(enemy, { State: STAY, StateEndTime: 0, StayCityId: getHomeId() });
      await game.play(1);
      expect(getHud().alert.active).toBe(true);
      await changeArmy(enemy, end);
      await game.play(1);
      expect(getHud().alert.active).toBe(false);
    }
    await changeArmy(enemy, { State: DIE });
  });

  it("a long list of enemies keeps its scroll offset while armies come and go", async () => {
    const enemies = getArmies().filter(({ GuildId }) => GuildId !== getOwnPlayer().GuildId);
    for (const army of enemies)
      Object.assign(army, { State: STAY, StateEndTime: 0, StayCityId: getHomeId() });
    await changeArmy(enemies[0], {});
    const opening = { cityId: getHomeId(), type: 0 };
    const { list } = await game.openWindow<GvgCityMarchWindow>("gvg_city_march_window", opening);
    list.scrollToIndexItem(5);
    const position = list.getScrollOffset().y;
    await changeArmy(enemies[0], { State: DIE });
    await game.play(0.5);
    expect(list.getCellDatalist()?.length).toEqual(enemies.length - 1);
    expect(list.getScrollOffset().y).toEqual(position);
    for (const army of enemies) army.State = DIE;
    await changeArmy(enemies[0], {});
  });

  it("a city's list is updated once for many changes, and not for an arrival", async () => {
    const city = gvg_city_data.getCity(getHomeId()) as gvg_city_data;
    await game.openWindow("gvg_city_march_window", { cityId: getHomeId(), type: 1 });
    const read = vi.spyOn(city, "getCityMarchs");
    const pId = warGame.player.id;
    const changeState = (oldState: GVGState, newState: GVGState) =>
      Notifier.trigger(GameEventType.GVG_PLAYER_STATE_CHANGE, { pId, oldState, newState });
    changeState(March, STAY);
    await game.play(0.3);
    expect(read).not.toHaveBeenCalled();
    for (let i = 0; i < 5; i++) changeState(STAY, PVC);
    await game.play(0.3);
    expect(read).toHaveBeenCalledOnce();
  });

  it("a ranking that stays open is updated", async () => {
    const ranks = await game.openWindow<GvgRankWindow>("gvg_rank_window", {
      guildRank: GvgRankType.GvgBattleFieldRank,
    });
    await game.tapAndWait(findNodeAt(ranks, "bg.TOP.togglebg.toggleContainer.toggle1"));
    const getFirstScore = () => getTextAt(ranks.list.cellItemList[0], "score:lab");
    await changeArmy(getServerArmy(), { PlayerScore: 987 });
    await game.play(4);
    expect(getFirstScore()).toBe("987");
    expect(ranks.ownPlayer.scoreLabel.text).toBe("987");
    ranks.close();
  });

  it("the tip for a counter appears next to it, and within the screen", async () => {
    const half = engine.visibleSize.width / 2;
    const pos = { x: half - 20, y: 500 };
    const tip = await game.openWindow<GvgItemTip>("gvg_item_tip", { pos, itemIdx: 1 });
    expect(tip.nameLabel.text).toBe("Energy");
    expect(tip.body.x + tip.body.width / 2).toEqual(half - 10);
  });

  it("a player who has watched a fight returns to the map", async () => {
    await warGame.closeMap();
    Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.GuildGVGType);
    await game.findWindow("gvg_window");
    expect(GVGUtil.map).toBeDefined();
  });
});

it("each announcement of the end shows the results, and closing the ranking leaves the war", async () => {
  await startWar(Scuffle);
  await openMap();
  goToPhase(GVGEnd);
  warGame.battle.service.stepWar();
  await game.play(0.5);
  const settlement = await game.findWindow<GvgSettlementWindow>("gvg_settlement_window");
  expect(settlement.best[0].scoreLabel.text).not.toBe("");
  settlement.close();
  await game.play(0.5);
  Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  const again = await game.findWindow<GvgSettlementWindow>("gvg_settlement_window");
  again.onClickRank();
  const ranks = await game.findWindow<GvgRankWindow>("gvg_rank_window");
  expect(ranks.list.getCellDatalist()).toHaveLength(6);
  ranks.onClickClose();
  await game.play(0.5);
  expect(GameDataGVG.getGvgMainData()).toBeUndefined();
  expect(ViewFactory.findWindow("gvg_window")).toEqual([]);
});

it("the window that leads to the map closes when the war ends", async () => {
  await startWar(GVGEnd, -4);
  const details = await game.openWindow<GuildGvgDetailsWindow>("guild_gvg_details_window");
  await game.play(1);
  expect(details.isShow).toBe(true);
  const tip = vi.spyOn(GF, "showTip");
  await game.play(4);
  expect(details.isShow).toBe(false);
  expect(tip.mock.calls).toEqual([["i18n_12416"]]);
  tip.mockClear();
  Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.GuildGVGType);
  await game.play(0.5);
  expect(tip.mock.calls, "the end of a replay does not lead back to the map").toEqual([["i18n_12416"]]);
});

it("the guild's page opens the sign-up once for each war, and not for a player who came for it", async () => {
  vi.spyOn(GuildManager, "warConditions", "get").mockReturnValue([]);
  const guild = await warGame.waitForResponse(GuildManager.c2sGetMyGuildData());
  const slow = vi
    .spyOn(GuildManager, "c2sGetMyGuildData")
    .mockImplementation(() => new Promise((response) => scheduler.once({}, () => response(guild), 2.8)));
  const isShown = () => ViewFactory.findWindow("guild_gvg_signup_window").length > 0;
  const { GuildView, PersonalView } = JumpTarget;
  const visibleStates: boolean[] = [];
  const recordState = async () => {
    await game.play(2);
    visibleStates.push(isShown());
    ViewFactory.closeWindow("guild_gvg_signup_window");
  };
  for (const _war of [1, 2]) {
    goToPhase(GVGEnd, 60);
    GameDataGVG.enterGvgCount++;
    goToPhase(Signup);
    // Opens the page, leaves it, and returns before the guild's data has arrived.
    for (const page of [GuildView, PersonalView, GuildView]) {
      Jump.to(page);
      await game.play(0.5);
    }
    await recordState();
    await recordState();
    expect(GuildManager.isGvgRed(), "the badge is lit for players of the last war").toBe(true);
    Jump.to(PersonalView);
    await game.play(1);
  }
  slow.mockRestore();
  (engine.scene.getComponentInChildren("GvgEntrance") as GvgEntrance).onClick();
  await recordState();
  await recordState();
  expect(visibleStates).toEqual([true, false, true, false, true, false]);
});

it("a player who loses the guild during the war stays on the map", async () => {
  const { player, services } = warGame;
  Jump.to(JumpTarget.GuildView);
  await startWar(Scuffle);
  await openMap();
  const tip = vi.spyOn(GF, "showTip");
  const guild = editGuild(services.players, player.record.GuildManager.GuildId);
  if (guild) removeMember(services.players, guild, player.id);
  onTestFinished(() => {
    if (guild) addMember(services.players, guild, player.id);
    services.service.deliver();
  });
  services.service.deliver();
  await game.waitUntil(() => tip.mock.lastCall);
  await game.play(0.5);
  expect(GuildManager.isJoinGuild()).toBe(false);
  expect(GameDataGVG.isInGvgScene()).toBe(true);
});
