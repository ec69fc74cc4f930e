import { beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { parseDateMs } from "#server/game/days";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { createFighter } from "../battle/fighter";
import { sendRequest } from "../server/game/new_player";

const TICKET_ID = 11021006;
const MONDAY_DATE = "2026-12-28";

function setTime(text: string) {
  vi.spyOn(clock, "now").mockReturnValue(parseDateMs(text));
}

const advanceHours = (hours: number) => {
  const now = clock.now();
  vi.spyOn(clock, "now").mockReturnValue(now + hours * TIME_ONE_HOUR_MSEC);
};

function readList({ RankList }: { RankList?: SentSnapshot }) {
  return Object.values(toSnapshot(RankList)).map((encodedEntry) => {
    const entry = new GameEntity.CommonRankScore();
    entry.MsgReadFromBuffer(encodedEntry as Uint8Array);
    return entry;
  });
}

const getOfferedOpponents = ({ record }: Player) => record.ArenaInfo.CurrChallengeList.keys().map(Number);
const countItem = ({ record }: Player, item: number) => record.BagManager.get(item)?.Count ?? 0;
const setItemCount = ({ record }: Player, item: number, Count: number) =>
  record.BagManager.add(item, Object.assign(new GameEntity.GameItem(), { ItemId: item, Count }));
/** Returns the player's mails with arena rewards. */
const getArenaMails = ({ record }: Player) =>
  record.MailMgr.Mails.values().filter(({ ConfId }) => [2, 9, 10].includes(ConfId));

let player: Player;

beforeEach(() => {
  vi.restoreAllMocks();
  setTime(`${MONDAY_DATE} 09:00:00`);
  player = createFighter(60);
  player.record.MaxProgress = 220301011;
});

describe("a league", () => {
  it("is full of players of similar strength, whose scores change over time", () => {
    const response = sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
    const list = readList(response);
    expect(response.Code).toBe(Code.Ok);
    expect(list.length).toBe(51);
    expect(response.CurrScore).toBe(1000);
    expect(list.map(({ ID }) => ID)).toContain(player.id);
    expect(new Set(list.map(({ Name }) => Name)).size).toBe(51);
    const ownPower = list.find(({ ID }) => ID === player.id)?.fp ?? 0;
    const ratios = list.map(({ fp }) => fp / ownPower);
    expect(Math.min(...ratios)).toBeLessThan(1);
    expect(Math.max(...ratios)).toBeGreaterThan(1);
    const getScores = () =>
      readList(sendRequest(player, "ArenaRankInfo", { kingRank: 0 })).map(({ ID, Score }) => [ID, Score]);
    const before = getScores();
    expect(getScores()).toEqual(before);
    advanceHours(24);
    expect(getScores()).not.toEqual(before);
  });

  it("keeps its members until Sunday, and a much stronger player doesn't speed up their growth", () => {
    player = createFighter(1e30);
    player.record.MaxProgress = 220301011;
    const getMembers = () =>
      readList(sendRequest(player, "ArenaRankInfo", { kingRank: 0 })).filter(({ ID }) => ID !== player.id);
    let before = new Map(getMembers().map(({ ID, fp }) => [ID, fp]));
    const giant = createPlayer(player.players, 9);
    for (let day = 0; day < 6; day++) {
      advanceHours(24);
      startDayIfDue(giant);
      giant.record.HpProp.Value = 1e45;
      const now = getMembers();
      const growth = now.map(({ ID, fp }) => fp / (before.get(ID) ?? 0)).sort((a, b) => a - b);
      expect(growth[0]).toBeGreaterThan(0.6);
      expect(growth[20]).toBeLessThan(4);
      expect(growth[49]).toBeLessThan(10);
      before = new Map(now.map(({ ID, fp }) => [ID, fp]));
    }
  });

  it("shares its scores with the ranking of the kings, which is full from the first day", () => {
    player = createFighter(1e30);
    player.record.MaxProgress = 220301011;
    setTime(`${MONDAY_DATE} 21:00:00`);
    const getScores = (kingRank: number) =>
      readList(sendRequest(player, "ArenaRankInfo", { kingRank })).map(
        ({ ID, Score }) => [ID, Score] as const,
      );
    const ownScores = new Map(getScores(0));
    const kings = getScores(1);
    expect(kings).toHaveLength(100);
    const shared = kings.filter(([id]) => ownScores.has(id));
    expect(shared.length).toBeGreaterThan(0);
    expect(shared).toEqual(shared.map(([id]) => [id, ownScores.get(id)]));
  });

  it.each([
    ["before it unlocks", `${MONDAY_DATE} 09:00:00`, 220101011, Code.Locked],
    ["at night", "2026-12-29 23:00:00", 220301011, Code.EventOver],
    ["on the last evening", "2027-01-03 20:30:00", 220301011, Code.EventOver],
  ])("admits nobody %s", (_, time, progress, code) => {
    setTime(time);
    player.record.MaxProgress = progress;
    expect(sendRequest(player, "ArenaRankInfo", { kingRank: 0 }).Code).toBe(code);
    expect(player.record.ArenaInfo.CurrGroupId).toBe(0);
  });
});

describe("a challenge", () => {
  beforeEach(() => void sendRequest(player, "ArenaRankInfo", { kingRank: 0 }));

  it("is fought, and changes both scores, the battle record and the counters", () => {
    const [TargetPlayerId] = getOfferedOpponents(player);
    const response = sendRequest(player, "ArenaChallenge", { TargetPlayerId, RevengeRecordId: 0 });
    expect(response).toMatchObject({ Code: Code.Ok, EnemyScore: -response.SelfScore });
    expect(response.SelfScore > 0).toBe(response.FightResult === 1);
    expect(response.PlayerInfo.PlayerId).toEqual(player.id);
    expect(response.TargetInfo.PlayerId).toEqual(TargetPlayerId);
    const end = response.FightInfo.findLast((entry: object) => "CorpID" in entry);
    expect(end.CorpID).toBe(response.FightResult);
    const { ArenaInfo, CycleManager } = player.record;
    expect(ArenaInfo.CurrScore).toEqual(1000 + response.SelfScore);
    expect(CycleManager.get("1_1001")?.CurrValue).toBe(1);
    expect(ArenaInfo.BattleRecord.values()).toMatchObject([
      { TargetId: TargetPlayerId, Score: response.SelfScore, Corp: 1, RevengeFlag: 0 },
    ]);
  });

  it("costs a ticket after the free ones, and is refused without one", () => {
    const challenge = () =>
      sendRequest(player, "ArenaChallenge", {
        TargetPlayerId: getOfferedOpponents(player)[0],
        RevengeRecordId: 0,
      }).Code;
    expect([1, 2, 3, 4].map(challenge)).toEqual([Code.Ok, Code.Ok, Code.Ok, Code.Ok]);
    const score = player.record.ArenaInfo.CurrScore;
    expect(challenge()).toBe(Code.TooFewItems);
    expect(player.record.ArenaInfo.CurrScore).toEqual(score);
    setItemCount(player, TICKET_ID, 1);
    expect(challenge()).toBe(Code.Ok);
    expect(countItem(player, TICKET_ID)).toBe(0);
  });

  it("offers weaker opponents to a player who keeps losing", () => {
    setItemCount(player, TICKET_ID, 20);
    setItemCount(player, GEM_ID, 1000);
    // High health alone gives a lot of power, but wins no fights.
    player.record.AttackProp.Level = 1;
    const people = getPlayerDirectory(player.players);
    /** Returns the total power of the five opponents that are offered for the same random seed. */
    function sumOpponentPower() {
      seedRandom(1);
      sendRequest(player, "ArenaRefreshList");
      seedRandom();
      return getOfferedOpponents(player).reduce((sum, id) => sum + (people.find(id)?.power ?? 0), 0);
    }
    const before = sumOpponentPower();
    const fight = () =>
      sendRequest(player, "ArenaChallenge", {
        TargetPlayerId: getOfferedOpponents(player)[0],
        RevengeRecordId: 0,
      }).FightResult;
    const won = Array.from({ length: 20 }, fight).filter((result) => result === 1).length;
    expect(won).toBeLessThan(5);
    expect(sumOpponentPower()).toBeLessThan(0.7 * before);
  });

  it("is only possible by day, and only against an offered opponent", () => {
    const challenge = (claims: object) => sendRequest(player, "ArenaChallenge", claims).Code;
    const stranger = readList(sendRequest(player, "ArenaRankInfo", { kingRank: 0 })).find(
      ({ ID }) => !getOfferedOpponents(player).includes(ID) && ID !== player.id,
    );
    expect(challenge({ TargetPlayerId: stranger?.ID, RevengeRecordId: 0 })).toBe(Code.NotServed);
    expect(challenge({ TargetPlayerId: player.id, RevengeRecordId: 0 })).toBe(Code.NotServed);
    expect(challenge({ TargetPlayerId: 0, RevengeRecordId: 12345 })).toBe(Code.NotServed);
    setTime(`${MONDAY_DATE} 22:00:00`);
    expect(challenge({ TargetPlayerId: getOfferedOpponents(player)[0], RevengeRecordId: 0 })).toBe(
      Code.JustEnded,
    );
  });

  it("avenges a lost fight once", () => {
    const { BattleRecord } = player.record.ArenaInfo;
    const lostFight = Object.assign(new GameEntity.GameArenaRecord(), {
      TargetId: getOfferedOpponents(player)[0],
      Score: -9,
      Corp: 2,
    });
    BattleRecord.add(77, lostFight);
    const revenge = () =>
      sendRequest(player, "ArenaChallenge", { TargetPlayerId: 0, RevengeRecordId: 77 }).Code;
    expect(revenge()).toBe(Code.Ok);
    expect(BattleRecord.get(77)?.RevengeFlag).toBe(1);
    expect(revenge()).toBe(Code.NotServed);
  });

  it("offers other opponents, at a price that rises during the day", () => {
    setItemCount(player, GEM_ID, 350);
    const refresh = () => {
      const before = getOfferedOpponents(player);
      const { Code } = sendRequest(player, "ArenaRefreshList");
      const after = getOfferedOpponents(player);
      return [Code, countItem(player, GEM_ID), after.length, after.some((id) => before.includes(id))];
    };
    expect([1, 2, 3, 4, 5].map(refresh)).toEqual([
      [Code.Ok, 350, 5, false],
      [Code.Ok, 350, 5, false],
      [Code.Ok, 250, 5, false],
      [Code.Ok, 50, 5, false],
      [Code.TooFewItems, 50, 5, true],
    ]);
  });
});

/** Receives all pending attacks. Each call of `settle` delivers one. */
function receiveAll() {
  for (let check = 0; check < 6; check++) settle(player);
}

it("other players attack an offline player by day, and the battle record lists these fights", () => {
  sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
  advanceHours(24);
  receiveAll();
  const { ArenaInfo } = player.record;
  const fights = ArenaInfo.BattleRecord.values();
  expect(fights.length).toBe(3);
  expect(fights.every(({ Corp }) => Corp === 2)).toBe(true);
  expect(ArenaInfo.CurrScore).toBe(1000 + fights.reduce((sum, { Score }) => sum + Score, 0));
});

it("attacks on an online player are simulated one at a time, and wait while the player is away", () => {
  sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
  const deferredWork: (() => void)[] = [];
  player.players.runWhenIdle = (work) => void deferredWork.push(work);
  advanceHours(24);
  const countFights = () => player.record.ArenaInfo.BattleRecord.size;
  player.isOnline = true;
  for (let message = 0; message < 3; message++) settle(player);
  expect(countFights()).toBe(0);
  expect(deferredWork.length).toBe(1);
  deferredWork.pop()?.();
  settle(player);
  expect(countFights()).toBe(1);
  expect(deferredWork.length).toBe(1);
  player.isOnline = false;
  deferredWork.pop()?.();
  expect(countFights()).toBe(1);
});

it("mails rewards every day and at the end of the season, and promotes successful players", () => {
  sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
  const { ArenaInfo } = player.record;
  if (player.serverState.arena) player.serverState.arena.now.score = 5000;
  setTime("2027-01-02 12:00:00");
  receiveAll();
  // There is a single mail for Tuesday to Saturday. The player was first every day.
  expect(
    getArenaMails(player).map(({ ConfId, MailRewards }) => [ConfId, MailRewards.get(GEM_ID)?.Count]),
  ).toEqual([[9, 500]]);
  setTime("2027-01-06 12:00:00");
  sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
  expect(
    getArenaMails(player).map(({ ConfId, MailRewards }) => [ConfId, MailRewards.get(GEM_ID)?.Count]),
  ).toEqual([
    [9, 500],
    [9, 200],
    [2, 1000],
  ]);
  expect(ArenaInfo.CurrLevel).toBe(2);
  expect(ArenaInfo.CurrScore).toBe(1000);
  expect(ArenaInfo.CurrSeason).toBe(270104);
});

it("also rewards the last of 51 players in a league of 50", () => {
  sendRequest(player, "ArenaRankInfo", { kingRank: 0 });
  if (player.serverState.arena) player.serverState.arena.now.score = 0;
  setTime("2026-12-31 12:00:00");
  expect(sendRequest(player, "ArenaRankInfo", { kingRank: 0 }).CurrRanking).toBe(51);
  receiveAll();
  expect(getArenaMails(player).map(({ ConfId }) => ConfId)).toEqual([9]);
});

it("players of the same strength share a league, and an attack appears in the other's battle record", () => {
  const other = createPlayer(player.players, 8);
  other.record.MsgReadFromBuffer(player.record.MsgWriteAll());
  other.record.PlayerUid = 8;
  settle(other);
  for (const each of [other, player]) sendRequest(each, "ArenaRankInfo", { kingRank: 0 });
  expect(readList(sendRequest(player, "ArenaRankInfo", { kingRank: 0 })).map(({ ID }) => ID)).toContain(8);
  player.record.ArenaInfo.CurrChallengeList.add(8, 1);
  const { SelfScore } = sendRequest(player, "ArenaChallenge", { TargetPlayerId: 8, RevengeRecordId: 0 });
  const { BattleRecord, CurrScore } = other.record.ArenaInfo;
  expect(BattleRecord.values()).toMatchObject([{ TargetId: player.id, Corp: 2, Score: -SelfScore }]);
  expect(CurrScore).toBe(1000 - SelfScore);
});
