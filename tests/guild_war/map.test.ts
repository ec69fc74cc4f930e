import { TIME_ONE_DAY_SEC, TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import "#scripts/client_core/main";
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Label } from "#engine/widgets/label";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Engine } from "#scripts/client_core/modules/engine";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGState } from "#scripts/entity/server_constants";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { GameDataGVG } from "#scripts/guild_war/gamedata_gvg";
import { GvgCityMarchCell } from "#scripts/guild_war/gvg_city_cells";
import { GVGCityMarchType, gvg_city_data } from "#scripts/guild_war/gvg_city_data";
import type { GvgCityMarchWindow } from "#scripts/guild_war/gvg_city_march_window";
import { createWarFightDetails } from "#scripts/guild_war/gvg_fight_details";
import { WarMapData } from "#scripts/guild_war/gvg_map_data";
import { WarPhase } from "#scripts/guild_war/gvg_phase";
import { gvg_player_data } from "#scripts/guild_war/gvg_player_data";
import type { GvgPvpReportWindow } from "#scripts/guild_war/gvg_pvp_report_window";
import type { GvgRankWindow } from "#scripts/guild_war/gvg_rank_window";
import { GvgRankType } from "#scripts/guild_war/gvg_ranking";
import { WarSchedule } from "#scripts/guild_war/gvg_schedule";
import { getCitySide } from "#scripts/guild_war/map/war_sides";
import { AppConst } from "#scripts/protocol/app_const";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { getNowInSeconds } from "#server/game/days";
import type { Player } from "#server/game/player";
import { getPhaseStart } from "#server/gvg/settings";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { resetGame } from "../support/real_services";
import { getOwnPlayer, goToPhase, startWarGame, type WarGame } from "./war_game";

const { Signup, Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
/** Tip about a defeat on the main line, whose fights go on in the background. */
const DEFEAT_TIP = "i18n_860";

let game: OpenGame;
let player: Player;
let warGame: WarGame;
let battle: WarGame["battle"];

const getRoom = () => warGame.getRoom();
const enter = () => warGame.openMap();
const leave = (wait?: number) => warGame.closeMap(wait);
const waitForResponse = <Answer>(response: Promise<Answer>) => warGame.waitForResponse(response);

beforeAll(async () => {
  game = await openGame();
  warGame = await startWarGame(game);
  ({ player, battle } = warGame);
  // A heartbeat that is on its way while a test moves the clock would turn the game's time back.
  Notifier.listen(FrameEvent.HEAD_BEAT, () => ServerTime.setime(clock.now()));
}, 60_000);
afterAll(() => battle.service.close());

/** Moves to a phase of the next war, for which the player has signed up. */
function goToWar(phase: GVGTimeNodeType) {
  goToPhase(Signup);
  getRoom().signUp(player.id);
  goToPhase(phase);
}

/** Opens the map while the player can fight. Keeps an open one, because it takes long to load. */
async function joinFight() {
  const isBrawl = getNowInSeconds() > getPhaseStart(Scuffle);
  if (!isBrawl || !getRoom().getCurrentWar()?.main.GVGPlayer.get(player.id)) {
    await leave();
    goToWar(Scuffle);
  }
  if (!GameDataGVG.getGvgMainData()) await enter();
}

const getWarTips = () => vi.mocked(GF.showTip).mock.calls.filter(([text]) => text !== DEFEAT_TIP);

beforeEach(async () => {
  battle.acceptsConnections = true;
  await resetGame(game);
});

describe("the times of the war", () => {
  it.each([
    [Preview, 0, Preview],
    [Safe, 0, Safe],
    [Scuffle, 0, Scuffle],
    [GVGEnd, 0, Scuffle],
    [GVGEnd, 1, GVGEnd],
  ])("phase %i, after %i seconds, is phase %i on the map", async (phase, secondsLater, expected) => {
    goToPhase(phase, secondsLater);
    const warPhase = new WarPhase(new WarSchedule());
    warPhase.current = phase === GVGEnd ? Scuffle : Preview;
    warPhase.update();
    expect(warPhase.current).toBe(expected);
  });

  it("are those of the current week, even in a game that stays open", () => {
    const before = GameDataGVG.convertTimeNode2ActTime(Preview)?.startTs ?? 0;
    device.shiftWallClock(1000 * TIME_ONE_WEEK_SEC);
    expect(GameDataGVG.convertTimeNode2ActTime(Preview)?.startTs).toBe(before + TIME_ONE_WEEK_SEC);
  });

  it("announce the war during the sign-up, but not between the sign-up and the evening", async () => {
    goToWar(Signup);
    const isReminded = () => GameDataGVG.tryToPopGvgTip();
    expect(await isReminded()).toBe(true);
    const promised = `${GameDataGVG.getGvgParamValue(GVGParamEnum.PVP_GAME_POP_WINDOW)}`.split(",");
    const prizes = [1, 2]
      .flatMap((type) => ConfigLoad.GVGAwardConfigData.getRewards(type) ?? [])
      .flatMap((row) => row.Items);
    expect(prizes.map((prize) => prize.split(":")[0])).toEqual(expect.arrayContaining(promised));
    goToPhase(GVGTimeNodeType.Grouping);
    expect(await isReminded()).toBe(false);
    openWindow("gvg_pop_window");
    await game.play(1);
    expect(ViewFactory.findWindow("gvg_pop_window"), "no next phase to announce").toEqual([]);
  });
});

describe("the connection to the battle", () => {
  it("opens with the first entry, and survives a quick exit and return", async () => {
    await leave();
    goToWar(Preview);
    expect(await enter()).toHaveBeenCalledOnce();
    expect(GameDataGVG.getGuildRank()).toHaveLength(6);
    const connectionCount = battle.connections.length;
    await leave(0.2);
    expect(GameDataGVG.getGvgMainData()).toBeUndefined();
    expect(await enter()).toHaveBeenCalledOnce();
    await game.play(1);
    expect(battle.connections.length).toEqual(connectionCount);
    expect(battle.connections.at(-1)?.isOpen).toBe(true);
    await leave();
    expect(battle.connections.at(-1)?.isOpen).toBe(false);
  });

  it("lets the player in once it is restored", async () => {
    await leave();
    goToWar(Scuffle);
    battle.acceptsConnections = false;
    const entered = await enter();
    expect(entered).not.toHaveBeenCalled();
    battle.acceptsConnections = true;
    await game.play(6);
    expect(entered).toHaveBeenCalledOnce();
  });

  it("requests a new ticket if the old one isn't valid any more", async () => {
    await joinFight();
    Object.assign(GameDataGVG.visit, { _actorId: 5 });
    expect(await enter()).toHaveBeenCalledOnce();
  });

  it("is restored without a message after a restart of the server", async () => {
    await joinFight();
    vi.spyOn(GF, "showTip");
    // An ID that the server issued before its restart.
    Object.assign(GameDataGVG.visit, { _actorId: 5 });
    warGame.services.disconnect();
    await game.play(2);
    const before = battle.connections.length;
    warGame.services.reconnect();
    await game.play(2);
    expect(battle.connections.length - before).toBe(1);
    expect(battle.connections.at(-1)?.isOpen).toBe(true);
    expect(getWarTips()).toEqual([]);
  });

  it("refuses requests immediately while it is lost, so that no caller waits forever", async () => {
    await joinFight();
    battle.acceptsConnections = false;
    battle.connections.at(-1)?.close();
    expect((await GameDataGVG.connection.sendRequest("GVGRank")).Code).toBe(CONNECTION_LOST);
    battle.acceptsConnections = true;
    await game.play(6);
    expect(battle.connections.at(-1)?.isOpen).toBe(true);
  });
});

describe("on the map", () => {
  beforeEach(async () => {
    await joinFight();
    const { main } = getRoom().getCurrentWar() ?? {};
    const army = main?.GVGPlayer.get(player.id);
    const StayCityId = main?.GVGGuild.get(army?.GuildId ?? 0)?.HomeId;
    Object.assign(army ?? {}, { State: GVGState.STAY, StateEndTime: 0, StayCityId });
    battle.service.stepWar();
    Notifier.trigger(GameEventType.GVG_MAP_INITED);
    await game.play(0.2);
  });

  it("a team marches by the clock, besieges a city, and continues by itself", async () => {
    const tip = vi.spyOn(GF, "showTip");
    const home = getOwnPlayer().getData()?.StayCityId ?? 0;
    const war = getRoom().getCurrentWar();
    const [target] = war?.rules.roads.getNeighbors(home) ?? [];
    const city = war?.main.GVGCity.get(target);
    Object.assign(city ?? {}, { GuildId: 0, CityHP: 30 });
    for (const army of war?.armies ?? []) if (army.PlayerId !== player.id) army.State = GVGState.DIE;
    battle.service.stepWar();
    await game.play(0.2);

    const path = getOwnPlayer().getMoveToCityPath(target);
    expect(path[0].uuid, "first tile").toBe(GameDataGVG.getSelfGuildTileData()?.uuid);
    expect(GameDataGVG.getBuildingsOfTile(path.at(-1)?.uuid ?? 0), "last tile").toBe(path.at(-1)?.uuid);
    await waitForResponse(GameDataGVG.c2sGVGMarch(target));
    await game.play(0.2);
    expect(getOwnPlayer().State).toBe(GVGState.March);
    await waitForResponse(GameDataGVG.c2sGVGMarch(home));
    expect(tip).toHaveBeenLastCalledWith("i18n_12444");
    await game.play(2 * path.length);
    expect(getOwnPlayer().State).toEqual(GVGState.STAY);
    expect(gvg_city_data.getCity(target)?.isPlayerInCity()).toBe(true);

    battle.service.stepWar();
    await waitForResponse(GameDataGVG.c2sGVGFightCity(target));
    await game.play(10.5);
    battle.service.stepWar();
    await game.play(2.5);
    expect(getOwnPlayer().State, "the attack repeats").toBe(GVGState.PVC);
    battle.acceptsConnections = false;
    battle.connections.at(-1)?.close();
    await game.play(13);
    expect(getOwnPlayer().State, "the third attack fails silently").toBe(GVGState.STAY);
    expect(tip).not.toHaveBeenCalledWith("i18n_11185");
    await GameDataGVG.c2sGVGFightCity(target);
    expect(tip, "a manual attack reports the bad connection").toHaveBeenLastCalledWith("i18n_11185");
    tip.mockClear();
    vi.spyOn(GameDataPlayer, "getItemCount").mockReturnValueOnce(1000);
    await GameDataGVG.c2sGVGSpeedUpMarch();
    expect(tip, "a speed-up without a response shows no message").not.toHaveBeenCalled();
    battle.acceptsConnections = true;
    await game.play(7.5);
    expect(getOwnPlayer().State, "the attack repeats again after the reconnect").toBe(GVGState.PVC);
    expect(tip, "the player is told that the city still stands").toHaveBeenCalledWith("i18n_12385");
    tip.mockClear();
    await game.play(10);
    battle.service.stepWar();
    await game.play(0.3);
    expect(gvg_city_data.getCity(target)?.GuildId).toBe(getOwnPlayer().GuildId);
    expect(tip).not.toHaveBeenCalledWith("i18n_12385");
  });

  it("a player who leaves before the response to an order sees no error", async () => {
    const home = GameDataGVG.getGuildData(getOwnPlayer().GuildId)?.HomeId ?? 0;
    const tip = vi.spyOn(GF, "showTip");
    Object.assign(battle.connections.at(-1) ?? {}, { send() {} });
    const order = GameDataGVG.c2sGVGMarch(home);
    expect(tip.mock.calls).toEqual([]);
    await leave();
    await order;
    expect(tip.mock.calls).toEqual([]);
  });

  it("a player is told when an order is refused because a road has just been closed", async () => {
    const war = getRoom().getCurrentWar();
    const enemy = war?.armies.find(({ GuildId }) => GuildId !== getOwnPlayer().GuildId)?.GuildId;
    const home = war?.main.GVGGuild.get(getOwnPlayer().GuildId)?.HomeId ?? 0;
    const neighborCities = war?.rules.roads.getNeighbors(home) ?? [];
    const [gate, far] = neighborCities.flatMap((id) => {
      const beyond = war?.rules.roads
        .getNeighbors(id)
        .find((next) => next !== home && !neighborCities.includes(next));
      return beyond ? [id, beyond] : [];
    });
    Object.assign(war?.main.GVGPlayer.get(player.id) ?? {}, { State: GVGState.STAY, StayCityId: home });
    for (const id of neighborCities)
      Object.assign(war?.main.GVGCity.get(id) ?? {}, { GuildId: id === gate ? 0 : enemy });
    battle.service.stepWar();
    await game.play(0.2);
    expect(getOwnPlayer().getMoveToCityPath(far)).not.toEqual([]);
    Object.assign(war?.main.GVGCity.get(gate) ?? {}, { GuildId: enemy });
    const tip = vi.spyOn(GF, "showTip");
    await waitForResponse(GameDataGVG.c2sGVGMarch(far));
    expect(tip.mock.calls).toEqual([["i18n_12447"]]);
  });

  it("the rankings show all players, and the player's own rank", async () => {
    const window = await game.openWindow<GvgRankWindow>("gvg_rank_window", {
      guildRank: GvgRankType.GvgBattleFieldRank,
    });
    await game.play(0.5);
    expect(window.title.text).toMatch(/War|i18n_12382/);
    window.onClickToggle(undefined, 1);
    await game.play(0.5);
    expect(window.ownPlayer.node.active).toBe(true);
    expect(window.ownPlayer.nameLabel.text).toBe("i18n_27");
  });

  it("a fight's report can be read and watched", async () => {
    const war = getRoom().getCurrentWar();
    const foe = war?.armies.find(({ GuildId }) => GuildId !== getOwnPlayer().GuildId);
    const state = { State: GVGState.STAY, StateEndTime: 0, StayCityId: getOwnPlayer().getData()?.StayCityId };
    for (const army of [foe, war?.main.GVGPlayer.get(player.id)]) Object.assign(army ?? {}, state);
    battle.service.stepWar();
    await game.play(0.2);
    const cityId = state.StayCityId ?? 0;
    const list = await game.openWindow<GvgCityMarchWindow>("gvg_city_march_window", { cityId, type: 0 });
    await game.play(0.5);
    const [cell] = list.node.getComponentsInChildren(GvgCityMarchCell);
    cell.onClickFight();
    await game.waitUntil(() => getOwnPlayer().getData()?.State === GVGState.PVP);
    // The list closes, so that the player sees the team fight.
    await game.waitUntil(() => !list.isShow);

    const window = await game.openWindow<GvgPvpReportWindow>("gvg_pvp_report_window");
    await game.play(0.5);
    const names = window.list.node.getComponentsInChildren<Label>("Label").map(({ text }) => text);
    expect(names).toContain(foe?.Name);

    const [fight] = getRoom().fights.createReport("").GameGVGReport.values();
    const load = vi.spyOn(Engine, "loadRemoteAsset");
    const failed = vi.fn();
    load.mockResolvedValue("no report");
    await GameDataGVG.replayBattleReport("http://war.example/1", undefined, failed);
    expect(failed).toHaveBeenCalledTimes(1);
    expect(GameDataGVG.getGvgMainData() !== undefined).toBe(true);
    load.mockResolvedValue(getRoom().fights.getFile(fight.URL) ?? "");
    const onEnterFight = vi.fn();
    Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, onEnterFight, onEnterFight, true);
    await GameDataGVG.replayBattleReport("http://war.example/2");
    expect(onEnterFight.mock.lastCall?.[0]).toBe(GameDataGVG.pvpBattleReport);
    expect(GameDataGVG.getGvgMainData()).toBeUndefined();
    expect(ViewFactory.findWindow("gvg_pvp_report_window")).toEqual([]);
    await game.waitUntil(() => FightManager._curCfg?.Type === AppConst.GuildGVGType);
    warGame.services.disconnect();
    FightManager.leaveReport();
    await game.play(2);
    warGame.services.reconnect();
    await game.play(2);
    expect(GameDataGVG.getGvgMainData(), "back on the map after the reconnect").toBeDefined();
  });

  it("a player whose guild shares another's home is at home there, and its teams are friends", async () => {
    const war = getRoom().getCurrentWar();
    const ownArmy = war?.main.GVGPlayer.get(player.id);
    const other = war?.armies.find(({ GuildId }) => GuildId !== ownArmy?.GuildId);
    const [guild, host] = [ownArmy, other].map((army) => war?.main.GVGGuild.get(army?.GuildId ?? 0));
    const before = guild?.HomeId;
    const getRelation = async (HomeId = 0) => {
      Object.assign(guild ?? {}, { HomeId });
      for (const army of [ownArmy, other])
        Object.assign(army ?? {}, { State: GVGState.STAY, StateEndTime: 0, StayCityId: host?.HomeId });
      battle.service.stepWar();
      await game.play(0.3);
      const city = gvg_city_data.getCity(host?.HomeId ?? 0);
      const lists = city?.getCityMarchs().map((list) => list.flatMap(({ pIds }) => pIds));
      const isAttacker = lists?.[GVGCityMarchType.Attack].includes(player.id);
      const isFoe = gvg_player_data.getPlayer(other?.PlayerId ?? 0).isCanBeFight();
      return { side: getCitySide(city), isAttacker, isFoe };
    };
    expect(await getRelation(before)).toEqual({ side: "other", isAttacker: true, isFoe: true });
    expect(await getRelation(host?.HomeId)).toEqual({ side: "own", isAttacker: false, isFoe: false });
    Object.assign(guild ?? {}, { HomeId: before });
  });

  it("a player whose connection was lost at the end sees the results", async () => {
    battle.acceptsConnections = false;
    battle.connections.at(-1)?.close();
    vi.spyOn(GF, "showTip");
    Object.assign(getRoom().getCurrentWar()?.main.GVGPlayer.get(player.id) ?? {}, { PlayerScore: 9999 });
    // The device is asleep until Monday.
    goToPhase(GVGEnd, 1.5 * TIME_ONE_DAY_SEC);
    battle.acceptsConnections = true;
    await game.play(8);
    expect(GameDataGVG.getGuildPlayerRank()[0].PlayerScore).toBe(9999);
    expect(getWarTips()).toEqual([]);
  });

  it("a player who comes too late sees no message when the connection is lost", async () => {
    await leave();
    goToPhase(GVGEnd, TIME_ONE_DAY_SEC);
    Object.assign(GameDataGVG.visit, { _actorId: 5, _url: "ws://late/gvg/" });
    expect(await enter()).not.toHaveBeenCalled();
    vi.spyOn(GF, "showTip");
    battle.connections.at(-1)?.close();
    await game.play(8);
    expect(getWarTips()).toEqual([]);
  });
});

it("the client's copy of the map reports which records have changed, until the player leaves", async () => {
  // Leave the map, because the game's own copy would report the changes, too.
  await leave();
  const mapData = new WarMapData([]);
  mapData.init();
  const { GVG_CITY_DATA_UPDATE, GVG_PLAYER_DATA_UPDATE, GVG_GUILD_DATA_UPDATE, GVG_DATA_UPDATE } =
    GameEventType;
  const events: unknown[] = [];
  for (const event of [GVG_CITY_DATA_UPDATE, GVG_PLAYER_DATA_UPDATE, GVG_GUILD_DATA_UPDATE, GVG_DATA_UPDATE])
    Notifier.listen(event, (ids?: string[]) => events.push([event, ids]), mapData);
  const broadcastPlayers = (players: object) => Notifier.trigger("GVGBroadcast", { Data: { 2: players } });
  broadcastPlayers({ 7: { 0: 7 } });
  mapData.loadSnapshot({ 2: { 7: { 0: 7, 13: 5 }, 8: { 0: 8 } } });
  broadcastPlayers({ 7: { 13: 6 } });
  expect([7, 8].map((id) => mapData.getPlayerData(id)?.PlayerScore)).toEqual([6, 0]);
  mapData.clear();
  broadcastPlayers({ 7: { 13: 7 } });
  Notifier.ignoreScope(mapData);
  expect(events).toEqual([
    [GVG_PLAYER_DATA_UPDATE, ["7"]],
    [GVG_DATA_UPDATE, undefined],
  ]);
  expect(mapData.getPlayerData(7)).toBeUndefined();
});

it("both sides of a fight share the maximum values, one set for fighters and one for helpers", () => {
  const fighter = { PlayerId: 1, Name: "", head: "" };
  const Statistisc = [
    undefined,
    [[11, 1, 5, 6, 7, 99]],
    [
      [12, 1, 9, 1, 1],
      [13, 0, 2, 2, 2],
    ],
  ] as const;
  const details = createWarFightDetails({
    Statistisc,
    scene: 2,
    battleURL: "",
    attack: fighter,
    defense: fighter,
    result: true,
  });
  expect(details[1].maxVars).toEqual([
    [2, 2, 2],
    [9, 6, 7],
  ]);
  expect(details[1].fightInfo).toEqual([[], [{ roleId: 11, fightVar: [5, 6, 7] }]]);
});

it("settings are returned as numbers if possible", () => {
  expect(GameDataGVG.getGvgParamValue(GVGParamEnum.REVIVE_CD)).toBe(45);
  expect(GameDataGVG.getGvgParamValue(GVGParamEnum.MARCH_SPEED_UP_COST)).toBe("11011001,200");
});

it("a player whose connection was lost on the way to a past war isn't led to the next one", async () => {
  const relogin = async () => {
    await game.play(2);
    warGame.services.reconnect();
    await game.play(2);
  };
  await leave();
  const entered = vi.fn();
  goToWar(Preview);
  warGame.services.disconnect();
  void GameDataGVG.fetchEnterData(entered);
  await game.play(0.2);
  goToPhase(GVGEnd, TIME_ONE_DAY_SEC);
  await relogin();
  goToWar(Preview);
  warGame.services.disconnect();
  await relogin();
  expect(entered).not.toHaveBeenCalled();
});

it("closing the map's window leaves the war, even if the connection is lost", async () => {
  goToWar(Preview);
  for (const isOnline of [true, false]) {
    expect(await enter()).toHaveBeenCalledOnce();
    openWindow("gvg_window");
    await game.play(1);
    battle.acceptsConnections = isOnline;
    if (!isOnline) battle.connections.at(-1)?.close();
    closeAllWindows();
    await game.play(1);
    battle.acceptsConnections = true;
    await game.play(6);
    expect(Boolean(GameDataGVG.getGvgMainData())).toBe(false);
    expect(battle.connections.at(-1)?.isOpen).toBe(false);
  }
});

it("a player who was admitted but never opened the map is admitted to the next war", async () => {
  for (const _war of [1, 2]) {
    goToWar(Preview);
    expect(await enter()).toHaveBeenCalledOnce();
  }
  await leave();
});
