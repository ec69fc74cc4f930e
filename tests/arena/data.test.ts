import "#scripts/client_core/main";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import GameDataPvpArena from "#scripts/arena/gamedata_pvp_arena";
import pvp_data from "#scripts/arena/pvp_data";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { createFightDetails } from "#scripts/commons/fights/fight_details";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { FightManager } from "#scripts/fight/fight_manager";
import { getArenaMoment, getArenaStatus } from "#scripts/game_data/rules/arena_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Code } from "#server/game/request_error";
import { recordEvents } from "../hall/open_hall";
import { type OpenGame, openGame } from "../support/open_game";

const OWN_ID = 4_300_000_001;
const arena = GameDataPvpArena.instance;

let game: OpenGame;
let record: InstanceType<typeof GameEntity.GamePlayer>;

beforeEach(async () => {
  game = await openGame();
  record = new GameEntity.GamePlayer();
  record.PlayerUid = OWN_ID;
  core.Storage.setItem(`pvp_arena_${OWN_ID}`, "");
  Object.assign(record.ArenaInfo, { CurrLevel: 1, CurrGroupId: 1 });
  return () => vi.restoreAllMocks();
});

type Fight = Partial<InstanceType<typeof GameEntity.GameArenaRecord>>;

const addFight = (time: number, fight: Fight = {}) =>
  record.ArenaInfo.BattleRecord.add(
    time,
    Object.assign(new GameEntity.GameArenaRecord(), { TargetId: 5, Corp: 2, ...fight }),
  );

const sync = () => game.server.respond("SynData", { Buff: takeDelta(record) });

function encodeGroup(entries: [id: number, score: number, at: number][]) {
  const lines = entries.map(([ID, Score, UpdateTs]) => [
    ID,
    Object.assign(new GameEntity.CommonRankScore(), { ID, Score, UpdateTs, Name: `P${ID}` }).MsgWriteAll(),
  ]);
  return encodeSnapshot(Object.fromEntries(lines));
}

const respondWithRanking = (entries: [number, number, number][], kingRank = 0) =>
  game.server.respond("ArenaRankInfo", {
    CurrRanking: 2,
    CurrScore: 0,
    RankList: encodeGroup(entries),
    kingRank,
  });

describe("access to the season", () => {
  const settings = { openTime: [6, 0, 0], closeTime: [22, 0, 0], stopGroupTime: [20, 0, 0] } as never;
  // Times of a season that begins on Monday, December 28, and lasts a week.
  it.each([
    ["2026-12-29T12:00Z", "open", "open"],
    ["2026-12-29T05:59Z", "night", "open"],
    ["2026-12-29T22:00Z", "night", "open"],
    ["2027-01-03T19:59Z", "open", "open"],
    ["2027-01-03T21:00Z", "season", "open"],
    // The next season's number is already valid, but the season hasn't begun.
    ["2027-01-04T05:00Z", "season", "season"],
    ["2027-01-04T06:00Z", "open", "open"],
  ])("at %s: %s for new players, %s for members of a league", (time, newPlayer, member) => {
    const now = getArenaMoment(Date.parse(time), 0);
    const getStatus = (CurrGroupId: number) =>
      getArenaStatus(settings, { CurrSeason: 261228, CurrGroupId }, now);
    expect(getStatus(0)).toEqual(newPlayer);
    expect(getStatus(3)).toEqual(member);
  });

  it("uses the weekdays in the server's time zone", () => {
    const sunday = Date.parse("2027-01-03T20:00Z");
    expect(getArenaMoment(sunday, 8)).toEqual({ weekday: 1, hour: 4, season: 270104 });
    expect(getArenaMoment(sunday, -5)).toEqual({ weekday: 0, hour: 15, season: 261228 });
  });
});

it("sorts the league by score and time, and keeps the kings in a list of their own", async () => {
  await game.logIn(record);
  expect(arena.getPlayerInfoById(5)).toBe(null);
  expect(arena.getChallengeList()).toEqual([]);
  await respondWithRanking([
    [OWN_ID, 900, 3],
    [5, 1000, 9],
    [-6, 1000, 4],
  ]);
  await respondWithRanking([[8, 2000, 1]], 1);
  expect(arena.SortedRankList.map(({ ID }) => ID)).toEqual([-6, 5, OWN_ID]);
  expect(arena.KingRankList.length).toBe(1);
  expect(arena.MemberCount).toBe(3);
  expect(arena.CurrRanking).toBe(2);
  for (const [id, isOffered] of [
    [5, 1],
    [-6, 0],
    [99, 1],
  ])
    record.ArenaInfo.CurrChallengeList.add(id, isOffered);
  await sync();
  expect(arena.getChallengeList()).toEqual([5]);
  expect(arena.getMyRewardInfo()?.ID).toBe(102);
});

it("gives no reward to players without a rank", async () => {
  await game.logIn(record);
  await game.server.respond("ArenaRankInfo", { RankList: encodeGroup([]), kingRank: 0 });
  expect(arena.getMyRewardInfo()).toBeUndefined();
});

it("marks attacks as new until the player has seen them", async () => {
  const now = Math.floor(clock.now() / 1000);
  record.timeManger.LastLoginTime = now;
  core.Storage.setItem(`pvp_arena_${OWN_ID}`, JSON.stringify({ openTime: now - 100 }));
  addFight(now - 200);
  await game.logIn(record);
  await sync();
  expect(arena.isHaveNewRecord()).toBe(false);
  addFight(now + 1, { Corp: 1 });
  await sync();
  expect(arena.isHaveNewRecord()).toBe(false);
  addFight(now + 2);
  await sync();
  expect(arena.isHaveNewRecord()).toBe(true);
  const window = await game.openWindow<{ close(): void } & never>("arena_pvp_record_window");
  expect(arena.isHaveNewRecord()).toBe(false);
  // Taking revenge changes the attack's record, but doesn't make the attack new again.
  Object.assign(record.ArenaInfo.BattleRecord.get(now + 2) as object, { RevengeFlag: 1 });
  await sync();
  expect(arena.isHaveNewRecord()).toBe(false);
  (window as { close(): void }).close();
  // A new season removes all attacks, including new ones.
  addFight(now + 3);
  await sync();
  record.ArenaInfo.BattleRecord.clear();
  await sync();
  expect(arena.isHaveNewRecord()).toBe(false);
});

describe("a challenge", () => {
  const fight = { TargetPlayerId: 5, RevengeRecordId: 0 };
  const takeChallenges = () => game.server.takeRequests().filter(({ name }) => name === "ArenaChallenge");

  it("isn't sent again before its response has arrived, or while a fight loads", async () => {
    await game.logIn(record);
    const events = recordEvents(GameEventType.ENTER_FIGHT_WITH_DATA);
    const done = vi.fn();
    void arena.c2sChallengeTarget(fight, done);
    void arena.c2sChallengeTarget({ ...fight, TargetPlayerId: 6 }, done);
    await game.play(0.2);
    expect(takeChallenges()).toEqual([{ name: "ArenaChallenge", ...fight }]);
    await game.server.respond("ArenaChallenge", { FightResult: 1, FightInfo: [[9]] as never });
    expect(events.length).toBe(1);
    expect(done).toHaveBeenCalledTimes(1);
    expect(arena.fightResult?.FightResult).toBe(1);
    FightManager.isLoading = true;
    await arena.c2sChallengeTarget(fight, done);
    FightManager.isLoading = false;
    expect(takeChallenges(), "no second challenge while a fight loads").toEqual([]);
  });

  it.each([
    ["is refused", () => game.server.respond("ErrorMsg", { Code: Code.IllegalParameter, Err_ProtoId: 5902 })],
    ["has no report", () => game.server.respond("ArenaChallenge", { FightResult: 1 })],
    [
      "loses its connection",
      () => {
        Notifier.trigger(FrameEvent.TCP_CLOSE);
        return game.play(0.1);
      },
    ],
  ])("that %s starts no fight, and enables the button again", async (_, response) => {
    await game.logIn(record);
    vi.spyOn(GF, "showTip").mockReturnValue(undefined);
    const events = recordEvents(GameEventType.ENTER_FIGHT_WITH_DATA);
    const done = vi.fn();
    let isOver = false;
    void arena.c2sChallengeTarget(fight, done).then(() => {
      isOver = true;
    });
    await game.play(0.2);
    await response();
    expect(isOver).toBe(true);
    expect(events).toEqual([]);
    expect(done.mock.calls).toEqual([]);
  });

  it("without a free fight or a ticket offers to buy tickets, and sends nothing", async () => {
    const used = Object.assign(new GameEntity.CycleItem(), { CurrValue: 4 });
    record.CycleManager.add("1_1001", used);
    await game.logIn(record);
    await game.server.respond("SynData", { Buff: takeDelta(record) });
    const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
    game.server.takeRequests();
    await arena.c2sChallengeTarget(fight);
    await game.findWindow("com_exchange_window");
    expect(tip.mock.calls).toEqual([["i18n_729"]]);
    expect(takeChallenges()).toEqual([]);
  });
});

it("the arena is closed to players who can no longer join the season, and says why", async () => {
  record.ArenaInfo.CurrGroupId = 0;
  await game.logIn(record);
  const box = vi.spyOn(GF, "msgBox").mockReturnValue(undefined);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  const setTime = (text: string) => {
    const time = ServerTime.getTimeStampByDate(text) * 1000;
    vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(time);
    return [pvp_data.isCanOpenWindow(true), box.mock.calls.length, tip.mock.lastCall];
  };
  expect(setTime("2026-12-27 20:00:00")).toEqual([false, 1, undefined]);
  expect(setTime("2026-12-29 22:00:00")).toEqual([false, 1, ["i18n_1016"]]);
  expect(setTime("2026-12-29 21:59:59")).toEqual([true, 1, ["i18n_1016"]]);
});

it("compares the gloops' statistics, separately for fighters and supporters", () => {
  const side = { NickName: "", url: "", headframe: "" };
  const details = createFightDetails({
    from: 2,
    attack: side,
    defense: side,
    battleURL: "",
    result: true,
    Statistisc: {
      1: [
        [11, 0, 5, 1, 0, 99],
        [12, 1, 2, 2, 2],
      ],
      2: [
        [21, 0, 3, 7, 0],
        [22, 0, 1, 1, 1],
        [23, 0, 1, 1, 1],
        [24, 1, 9, 0, 4],
      ],
    },
  });
  expect(details[1].fightInfo).toEqual({
    p1Roles: [{ roleId: 11, values: [5, 1, 0] }],
    p2Roles: [{ roleId: 12, values: [2, 2, 2] }],
  });
  expect(details[2].p1MaxVars).toEqual([5, 7, 2]);
  expect(details[2].p2MaxVars).toEqual([9, 0, 4]);
});
