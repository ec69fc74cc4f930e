import { EventEmitter } from "node:events";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { clock, installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGCity, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GVGPVPRet, GVGState } from "#scripts/entity/server_constants";
import { GVGTimeNodeType, WarRoads } from "#scripts/game_data/rules/guild_war_rules";
import { ClientProtocols, ClientProtocolsProto, type MessageName } from "#scripts/protocol/client_protocols";
import { orderFields, readResponse, splitFrames, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { getOrCreateStack } from "#server/game/bag";
import { getNowInSeconds } from "#server/game/days";
import { GameService } from "#server/game/game_service";
import { addMember, removeMember } from "#server/game/guild/guild_members";
import { addSignIn } from "#server/game/guild/guild_sign_ins";
import { createGuild, editGuild, type Guild, getGuilds } from "#server/game/guild/guild_store";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { tables } from "#server/game/tables";
import { BattleService } from "#server/gvg/battle_service";
import { getPhaseStart } from "#server/gvg/settings";
import { setArmyLineup, type War } from "#server/gvg/war";
import { WarFights } from "#server/gvg/war_fights";
import { getWarRoom, WarRoom } from "#server/gvg/war_room";
import { sendRequest } from "../server/game/new_player";
import { createEmptyWorld } from "../support/create_empty_world";

const { Signup, Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
const REVIVAL_PILL_ID = 11023001;
const SIGN_UP_QUEST_ID = 51082005;
/** Quest that is completed with 100 points. */
const SCORE_QUEST_ID = 51082004;

// biome-ignore lint/suspicious/noExplicitAny: a test knows what it asked for
type AnyResponse = Record<string, any>;

let time: ReturnType<typeof installFakeClock>;
let service: GameService;
let battle: BattleService;

beforeEach(() => {
  time = installFakeClock();
  // Make the inhabitants march the same way each time.
  vi.spyOn(Math, "random").mockReturnValue(0.4);
  service = new GameService(undefined as never, createEmptyWorld());
  battle = new BattleService(service);
});
afterEach(() => {
  battle.close();
  clearInterval((service as unknown as { timer: NodeJS.Timeout }).timer);
  time.restore();
  vi.restoreAllMocks();
});

const goToPhase = (phase: GVGTimeNodeType, secondsIntoPhase = 0) => {
  const week = 7 * TIME_ONE_DAY_SEC;
  const secondsLeft = getPhaseStart(phase) + secondsIntoPhase - getNowInSeconds();
  time.advance(1000 * (secondsLeft >= 0 ? secondsLeft : secondsLeft + week));
};

function createMember(id: number) {
  const player = createPlayer(service.players, id);
  getOrCreateStack(player.record, GEM_ID).Count = 10_000;
  return player;
}

/** A player on the map, with a copy of the map like a client's. */
class MapClient {
  readonly map = new GameEntity.GVGMain();
  readonly receivedNames: string[] = [];
  readonly socket = Object.assign(new EventEmitter(), {
    send: (bytes: Uint8Array) => this.receive(bytes),
    close: vi.fn(),
  });
  private lastResponse: AnyResponse = {};

  constructor(readonly player: Player) {
    battle.connect(this.socket as never, { headers: { host: "war.example" } });
  }

  enter() {
    const { Data: ActorId } = sendRequest(this.player, "GVGEnter");
    return this.sendOrder("GVGRegiser", { UserId: this.player.id, ActorId });
  }

  sendOrder(name: MessageName, fields: object = {}): AnyResponse {
    const info = ClientProtocols[name];
    this.socket.emit(
      "message",
      Buffer.from(writeFrame(info.protoId, 0, pack(orderFields(info, fields)))),
      true,
    );
    return this.lastResponse;
  }

  get army() {
    return this.map.GVGPlayer.get(this.player.id) as NonNullable<ReturnType<typeof this.map.GVGPlayer.get>>;
  }

  private receive(bytes: Uint8Array) {
    for (const { id, body } of splitFrames(bytes).frames) {
      const info = ClientProtocolsProto[-id];
      if (!info) throw new Error(`unknown message ${id}`);
      const response = readResponse(info, body) as AnyResponse;
      this.receivedNames.push(info.className);
      if (info.className === "GVGRegiser" || info.className === "GVGBroadcast")
        this.map.MsgReadFromBuffer(response.Data, true);
      if (info.className !== "GVGBroadcast") this.lastResponse = response;
    }
  }
}

/** Runs the war second by second, as the server does. */
function runWar(duration: number) {
  for (let passed = 0; passed < duration; passed++) {
    time.advance(1000);
    battle.stepWar();
  }
}

/** Signs up two players of one guild, and moves the clock to the preview. Returns the players' clients. */
function openWar() {
  goToPhase(Signup, 60);
  const players = [createMember(1), createMember(2)];
  const guild = createGuild(service.players, { icon: 1, joinType: 1, joinCondition: 1, founder: 1 });
  for (const { id } of players) addMember(service.players, guild, id);
  expect(sendRequest(players[0], "GVGSignUp").Code, "two members are not enough").toBe(Code.WarSignUpClosed);
  const friends = getPlayerDirectory(service.players)
    .getInhabitants()
    .filter((person) => !person.guildId);
  for (const { id } of friends.slice(0, 12)) addMember(service.players, guild, id);
  expect(sendRequest(players[0], "GVGSignUp").Code, "inactive members do not count").toBe(
    Code.WarSignUpClosed,
  );
  for (let day = 0; day < 10; day++) addSignIn(guild);
  for (const player of players) expect(sendRequest(player, "GVGSignUp").Code).toBe(Code.Ok);
  const war = getWarRoom(service.players).getCurrentWar();
  expect(war, "no war before all guilds had time to sign up").toBeUndefined();
  goToPhase(Preview, 10);
  return players.map((player) => new MapClient(player));
}

describe("a guild war", () => {
  it("runs from the sign-up to the prizes", () => {
    const [ownClient, friend] = openWar();
    expect(sendRequest(ownClient.player, "GVGSignUp").Code).toBe(Code.WarSignUpClosed);
    expect(ownClient.sendOrder("GVGRegiser", { UserId: 1, ActorId: 12345 }).Code).toBe(Code.InvalidPlayer);
    expect(friend.sendOrder("GVGRegiser", { UserId: 2 }).Code, "no entry without a ticket").toBe(
      Code.InvalidPlayer,
    );
    expect(ownClient.enter().Code).toBe(Code.Ok);
    expect(friend.enter().Code).toBe(Code.Ok);
    expect(ownClient.map.GVGGuild.size).toBe(6);
    const { StayCityId: home, GuildId } = ownClient.army;
    expect(ownClient.map.GVGGuild.get(GuildId)?.HomeId).toBe(home);
    expect(
      ownClient.sendOrder("GVGMarch", { TargetId: home + 1 }).Code,
      "no marches before the war starts",
    ).toBe(Code.Locked);

    goToPhase(Safe, 1);
    const target = findNeighborCity(home);
    expect(ownClient.sendOrder("GVGMarch", { TargetId: target, TimeLong: 1 }).Code).toBe(Code.Ok);
    const marchEnd = ownClient.army.StateEndTime;
    expect(friend.map.GVGPlayer.get(1)?.State, "the friend is notified").toBe(GVGState.March);
    expect(ownClient.sendOrder("GVGSpeedUpMarch").Code).toBe(Code.Ok);
    expect(getOrCreateStack(ownClient.player.record, GEM_ID).Count).toBe(9800);
    expect(ownClient.army.StateEndTime).toBeLessThan(marchEnd);
    const restoredArmy = new WarRoom(new Players(service.players.store))
      .getCurrentWar()
      ?.main.GVGPlayer.get(1);
    expect(restoredArmy?.StateEndTime, "the paid speed-up is saved immediately").toBe(
      ownClient.army.StateEndTime,
    );
    expect(ownClient.sendOrder("GVGMarch", { TargetId: home }).Code, "the army is still marching").toBe(
      Code.NotServed,
    );
    runWar(20);
    expect(ownClient.army.State).toEqual(GVGState.STAY);
    expect(ownClient.army.StayCityId).toEqual(target);

    const getWallHealth = () => ownClient.map.GVGCity.get(target)?.CityHP ?? 0;
    const wallHealth = getWallHealth();
    time.advance(500);
    ownClient.sendOrder("GVGFightCity", { TargetId: target });
    time.advance(10_050);
    ownClient.sendOrder("GVGFightCity", { TargetId: target });
    expect(getWallHealth(), "a finished attack counts").toBe(wallHealth - 10);
    runWar(11);

    const room = getWarRoom(service.players);
    for (let siege = 0; siege < 12 && ownClient.map.GVGCity.get(target)?.GuildId !== GuildId; siege++) {
      ownClient.sendOrder("GVGFightCity", { TargetId: target });
      runWar(11);
    }
    expect(ownClient.map.GVGCity.get(target)?.GuildId).toBe(GuildId);
    expect(ownClient.army.KillCityNum).toBe(1);
    expect(ownClient.army.PlayerScore).toBeGreaterThan(0);
    const comrades = ownClient.map.GVGPlayer.values().filter((army) => army.GuildId === GuildId);
    expect(ownClient.map.GVGGuild.get(GuildId)?.GuildScore, "the sum of all armies").toBe(
      comrades.reduce((sum, { PlayerScore }) => sum + PlayerScore, 0),
    );

    goToPhase(Scuffle, 60);
    runWar(5);
    expect(
      room.getCurrentWar()?.cities.filter((city) => city.GuildId).length,
      "inhabitants take cities",
    ).toBeGreaterThan(8);
    const getCityOwners = () => room.getCurrentWar()?.cities.map((city) => city.GuildId);
    runWar(10);
    const resumed = new WarRoom(service.players).getCurrentWar();
    expect(
      resumed?.cities.map((city) => city.GuildId),
      "the cities are kept after a restart",
    ).toEqual(getCityOwners());
    const findArmy = (each: WarRoom) => each.getCurrentWar()?.main.GVGPlayer.get(ownClient.player.id);
    Object.assign(findArmy(room) ?? {}, { PlayerScore: 777 });
    battle.close();
    expect(findArmy(new WarRoom(service.players))?.PlayerScore, "the latest score is saved").toBe(777);
    goToPhase(GVGEnd, 2);
    ownClient.receivedNames.length = 0;
    battle.stepWar();
    expect(ownClient.receivedNames, "the last changes come before the result").toEqual([
      "GVGBroadcast",
      "GVGSettlement",
    ]);
    expect(ownClient.player.record.MailMgr.Mails.size).toBeGreaterThan(1);
    const results = new GameEntity.GvGSettlement();
    const snapshot = sendRequest(ownClient.player, "GVGGetLastTimeRank", { GuildId }).Data;
    results.MsgReadFromBuffer(snapshot, true);
    expect(results.GuildGVGRank.size).toBe(6);
    expect(results.WarID).toBe(1);
    const quests = ownClient.player.record.GameSimpleTaskManager;
    expect([SIGN_UP_QUEST_ID, SCORE_QUEST_ID].map((id) => quests.get(id)?.count)).toEqual([1, 100]);
    battle.stepWar();
    expect(room.getCurrentWar(), "one war a week").toBeUndefined();
  }, 60_000);

  it("only admits clients of the player's latest login", () => {
    const [client] = openWar();
    const { Data: ActorId } = sendRequest(client.player, "GVGEnter");
    client.enter();
    client.player.record.Token = "of the next login";
    client.sendOrder("GVGBattleReport");
    expect(client.socket.close).toHaveBeenCalledOnce();
    expect(client.receivedNames, "the order is ignored").not.toContain("GVGBattleReport");
    const intruder = new MapClient(client.player);
    expect(intruder.sendOrder("GVGRegiser", { UserId: 1, ActorId }).Code).toBe(Code.InvalidPlayer);
    expect(intruder.enter().Code).toBe(Code.Ok);
  });

  it("lets teams fight, die and come back", () => {
    const [ownClient] = openWar();
    ownClient.enter();
    goToPhase(Scuffle, 1);
    const war = getWarRoom(service.players).getCurrentWar();
    const foe = war?.armies.find(({ GuildId }) => GuildId !== ownClient.army.GuildId);
    if (!war || !foe) throw new Error("no army of another guild in the war");
    const army = war.main.GVGPlayer.get(ownClient.player.id);
    const { StayCityId: home } = ownClient.army;
    const walls = war.main.GVGGuild.get(foe.GuildId)?.HomeId;
    for (const each of [army, foe]) Object.assign(each ?? {}, { State: GVGState.STAY, StayCityId: walls });
    expect(ownClient.sendOrder("GVGFightCity", { TargetId: walls }).Code, "the city is defended").toBe(
      Code.NotServed,
    );
    expect(ownClient.army.StayCityId, "the refusal brings the current position").toBe(walls);
    for (const each of [army, foe])
      Object.assign(each ?? {}, { State: GVGState.STAY, StateEndTime: 0, StayCityId: home });
    const { ret, Code: code } = ownClient.sendOrder("GVGFightPlayer", { TargetId: foe.PlayerId });
    expect(code).toBe(Code.Ok);
    expect(ownClient.army.PVPRet).toBe(ret ? GVGPVPRet.Victory : GVGPVPRet.Defeat);
    expect(ownClient.army.EnergyNum).toBe(95);
    const report = ownClient.sendOrder("GVGBattleReport").Data;
    const fights = new GameEntity.GvGReport();
    fights.MsgReadFromBuffer(report, true);
    const { URL = "" } = fights.GameGVGReport.get(0) ?? {};
    expect(URL).toMatch(/^http:\/\/war\.example\/gvg\/reports\//);
    const storedFights = new WarRoom(new Players(service.players.store)).fights.createReport("");
    expect(URL, "the report is kept after a restart").toContain(storedFights.GameGVGReport.get(0)?.URL);

    Object.assign(army ?? {}, { State: GVGState.PVP, PVPRet: GVGPVPRet.Defeat, RevivalTimes: 0 });
    runWar(70);
    expect(ownClient.army.State, "no free revival is left").toBe(GVGState.Relive);
    expect(ownClient.sendOrder("GVGRelive").Code).toBe(Code.TooFewItems);
    service.players.markActive(ownClient.player);
    getOrCreateStack(ownClient.player.record, REVIVAL_PILL_ID).Count = 1;
    service.deliver();
    vi.spyOn(console, "error").mockImplementationOnce(() => {});
    vi.spyOn(war, "revive").mockImplementationOnce((risen) => {
      risen.State = GVGState.STAY;
      throw new Error("no ground to stand on");
    });
    expect(ownClient.sendOrder("GVGRelive").Code).toBe(Code.IllegalParameter);
    expect(
      getOrCreateStack(ownClient.player.record, REVIVAL_PILL_ID).Count,
      "a failed revival costs nothing",
    ).toBe(1);
    battle.stepWar();
    expect(ownClient.army.State, "a failed revival changes nothing").toBe(GVGState.Relive);
    expect(ownClient.sendOrder("GVGRelive").Code).toBe(Code.Ok);
    expect(ownClient.army.State).toBe(GVGState.Embattle);
    const [gloop] = ownClient.player.record.GloopManager.keys();
    expect(ownClient.sendOrder("GVGSetLineup", { BlopIds: "999" }).Code).toBe(Code.GloopNotOwned);
    expect(ownClient.sendOrder("GVGSetLineup", { BlopIds: gloop }).Code).toBe(Code.Ok);
    expect(ownClient.army.State).toEqual(GVGState.STAY);
    expect(ownClient.army.Lineup.size).toBe(1);
    expect(ownClient.sendOrder("GVGReborn").Code).toBe(Code.Ok);
    expect(ownClient.army.State).toEqual(GVGState.Embattle);
    expect(ownClient.sendOrder("GVGReborn").Code, "the army has restarted already").toBe(Code.NotServed);
  }, 60_000);
});

it("a player who loses the guild in the meantime can still enter the map", () => {
  const [soldier] = openWar();
  battle.stepWar();
  expect(sendRequest(soldier.player, "GuildLeave").Code).toBe(Code.Ok);
  expect(soldier.enter().Code).toBe(Code.Ok);
  expect(soldier.player.record.GuildManager.GuildId).toBe(0);
  expect(soldier.army.GuildId).toBeGreaterThan(0);
});

it("a player without a guild when the teams are formed doesn't join the war with the next guild", () => {
  goToPhase(Signup, 60);
  const [guild, other] = [1, 2].map((founder) => {
    const founded = createGuild(service.players, { icon: 1, joinType: 1, joinCondition: 1, founder });
    addMember(service.players, founded, createMember(founder).id);
    return founded;
  });
  const room = getWarRoom(service.players);
  for (const id of [1, 2]) room.signUp(id);
  removeMember(service.players, other, 2);
  goToPhase(Preview);
  battle.stepWar();
  addMember(service.players, guild, 2);
  expect([1, 2].map(room.hasSignedUp)).toEqual([true, false]);
});

it("inhabitants attack players, but don't make up for the time when the server was down", () => {
  const [ownClient] = openWar();
  goToPhase(Scuffle, 1);
  const room = getWarRoom(service.players);
  const countFights = () => room.fights.createReport("").GameGVGReport.size;
  const meetEnemy = () => {
    const war = room.getCurrentWar();
    const army = war?.main.GVGPlayer.get(ownClient.player.id);
    const foe = war?.armies.find(({ GuildId }) => GuildId !== army?.GuildId);
    const StayCityId = foe?.StayCityId;
    for (const each of [army, foe]) Object.assign(each ?? {}, { State: GVGState.STAY, StayCityId });
  };
  meetEnemy();
  time.advance(600_000);
  battle.stepWar();
  expect(countFights()).toBe(0);
  meetEnemy();
  runWar(60);
  expect(countFights()).toBeGreaterThan(0);
});

it("the winner of a fight can continue, however close it was, even on maps from older versions", () => {
  settle(createMember(1));
  const people = getPlayerDirectory(service.players);
  const find = (id: number) => people.find(id);
  const fights = new WarFights(find, service.players.shared);
  const createArmy = (PlayerId: number, health: number) => {
    const army = Object.assign(new GameEntity.GameGVGPlayer(), { PlayerId, EnergyNum: 100 });
    const [id] = find(PlayerId)?.record.GloopManager.keys() ?? [];
    setArmyLineup(army, [{ id: Number(id), isHelper: false, level: 1, star: 0 }]);
    for (const gloop of army.Lineup.values()) gloop.HP = health;
    return army;
  };
  // A gloop that enters a fight with 1% of its health or less has even less when it wins, but must not be
  // left with 0%.
  for (const health of [1, 0])
    for (const { id } of people
      .getInhabitantsWeakestFirst()
      .slice(0, 100)
      .filter((_, index) => index % 10 === 0)) {
      const sides = [createArmy(1, health), createArmy(id, health)] as const;
      const winner = fights.fight(...sides, 0) ? sides[0] : sides[1];
      expect(winner.Lineup.get(0)?.HP).toBe(1);
    }
});

it("a war starts again if the changes of its first start are discarded", () => {
  openWar();
  service.deliver();
  const room = getWarRoom(service.players);
  room.getCurrentWar();
  service.players.rollBackTurn();
  expect(room.getCurrentWar()?.main.WarID).toBe(1);
  expect(room.results).toBeUndefined();
});

it("a guild of inhabitants can sign up on the first day of its world", () => {
  goToPhase(Signup, 60);
  const newPlayer = createPlayer(createEmptyWorld(), 1);
  const guild = editGuild(newPlayer.players, getGuilds(newPlayer.players)[0].id) as Guild;
  addMember(newPlayer.players, guild, 1);
  expect(sendRequest(newPlayer, "GVGSignUp").Code).toBe(Code.Ok);
});

it("each week has a war with a new number, other homes and a prize, and without old replays", () => {
  const room = getWarRoom(service.players);
  createMember(1);
  const guild = createGuild(service.players, { icon: 1, joinType: 1, joinCondition: 1, founder: 1 });
  addMember(service.players, guild, 1);
  const reports = service.players.shared.getCollection("warFights");
  reports.put("of the last war", { time: 0, entry: new Uint8Array(), file: "" });
  const wars = Array.from({ length: 12 }, () => {
    goToPhase(Signup, 60);
    room.signUp(1);
    goToPhase(Safe, 60);
    const { WarID, GVGGuild } = room.getCurrentWar()?.main ?? new GameEntity.GVGMain();
    const prize = tables.GVGAwardConfigData.findReward(1, WarID, 1);
    return { WarID, home: GVGGuild.get(guild.id)?.HomeId, prize };
  });
  expect(wars.map(({ WarID }) => WarID)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]);
  expect(wars[10].home).not.toBe(wars[9].home);
  expect(wars[10].prize).toBe(wars[9].prize);
  expect(reports.getAll()).toEqual([]);
});

it("guilds that share a home live in peace, march, conquer cities, and fall together", () => {
  goToPhase(Signup, 60);
  for (let id = 1; id <= 21; id++) {
    const guild = createGuild(service.players, { icon: 1, joinType: 1, joinCondition: 1, founder: id });
    addMember(service.players, guild, createMember(id).id);
    getWarRoom(service.players).signUp(id);
  }
  goToPhase(Safe, 1);
  const war = getWarRoom(service.players).getCurrentWar() as War;
  const [host, enemy, guest] = [1, 2, 21].map((id) => war.main.GVGPlayer.get(id) as GameGVGPlayer);
  const home = host.StayCityId;
  const getGuild = (army: GameGVGPlayer) => war.main.GVGGuild.get(army.GuildId);
  expect(guest.StayCityId).toEqual(home);
  expect(getGuild(guest)?.HomeId).toEqual(home);
  expect(war.main.GVGCity.get(home)?.GuildId).toBe(host.GuildId);
  war.payIncome(clock.now());
  expect(getGuild(guest)?.GuildScore).toBe(getGuild(host)?.GuildScore);

  goToPhase(Scuffle, 1);
  const getNow = () => clock.now();
  expect(() => war.attackArmy(guest, host.PlayerId, getNow())).toThrow();
  const target = findNeighborCity(home);
  war.march(host, target, getNow());
  expect(
    () => war.attackCity(guest, home, getNow()),
    "a guild can't attack the home that it shares",
  ).toThrow();

  const conquerCity = (army: GameGVGPlayer, cityId: number) => {
    const city = war.main.GVGCity.get(cityId) as GameGVGCity;
    city.CityHP = 1;
    Object.assign(army, { State: GVGState.STAY, StayCityId: cityId });
    war.attackCity(army, cityId, getNow());
    war.step(getNow() + 10_000);
    return city.GuildId;
  };
  Object.assign(host, { State: GVGState.STAY, StayCityId: home });
  war.march(guest, target, getNow());
  war.step(guest.StateEndTime);
  expect(conquerCity(guest, target)).toBe(guest.GuildId);
  host.StayCityId = target;
  expect(conquerCity(enemy, home)).toBe(enemy.GuildId);
  expect([host, guest, enemy].map((army) => getGuild(army)?.Alive)).toEqual([1, 1, 0]);
});

it("marches can end at the walls of others, but never lead through them", () => {
  const createRoad = (ID: number, FromCity: number, ToCity: number, Path: number[]) => ({
    ID,
    FromCity,
    ToCity,
    Path,
  });
  const roads = new WarRoads([
    createRoad(1, 1, 2, [10, 11, 20]),
    createRoad(2, 2, 3, [20, 21, 30]),
    createRoad(3, 3, 1, [30, 31, 32, 33, 34, 35, 10]),
  ]);
  const main = new GameEntity.GVGMain();
  const ownGuildId = 7;
  const other = 8;
  const findRouteTo = (to: number) => roads.findRoute(1, to, main, ownGuildId);
  expect(findRouteTo(3)).toEqual([10, 11, 20, 21, 30]);
  expect(findRouteTo(1)).toEqual([10]);
  main.GVGCity.add(2, Object.assign(new GameEntity.GameGVGCity(), { GuildId: other }));
  expect(findRouteTo(3)).toEqual([10, 35, 34, 33, 32, 31, 30]);
  expect(findRouteTo(2)).toEqual([10, 11, 20]);
  expect(findRouteTo(4)).toEqual([]);
  main.GVGGuild.add(
    ownGuildId,
    Object.assign(new GameEntity.GameGVGGuild(), { GuildID: ownGuildId, HomeId: 2 }),
  );
  expect(findRouteTo(3), "the path may cross a shared home").toEqual([10, 11, 20, 21, 30]);
});

const findNeighborCity = (city: number) =>
  getWarRoom(service.players).getCurrentWar()?.rules.roads.getNeighbors(city)[0] ?? 0;
