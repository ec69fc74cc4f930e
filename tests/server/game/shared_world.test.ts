import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { Accounts } from "#server/accounts";
import { serveGame } from "#server/game/game_service";
import { createPlayerCard } from "#server/game/inhabitants/player_card";
import { getPlayerDirectory } from "#server/game/inhabitants/player_directory";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { startDayIfDue } from "#server/game/settle";
import { WebServer } from "#server/http";
import { Store } from "#server/store";
import { createFighter } from "../../battle/fighter";
import { createEmptyWorld } from "../../support/create_empty_world";
import { sendRequest } from "./new_player";
import { PlayerClient } from "./player_client";

declare module "#server/game/shared_store" {
  interface SharedValues {
    bell: { rung: number };
  }
}

const folder = mkdtempSync(join(tmpdir(), "shared-"));
afterAll(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

describe("the world's inhabitants", () => {
  const players = createEmptyWorld();
  const people = getPlayerDirectory(players);

  it("are the same after a restart, have unique names, and grow every day", () => {
    const getInhabitantsAfterRestart = () =>
      getPlayerDirectory(createEmptyWorld())
        .getInhabitants()
        .map(({ id, name, power, guildId }) => ({ id, name, power, guildId }));
    const today = people.getInhabitants();
    expect(getInhabitantsAfterRestart()).toEqual(
      today.map(({ id, name, power, guildId }) => ({ id, name, power, guildId })),
    );
    expect(new Set(today.map(({ name }) => name)).size).toBe(today.length);
    const before = today.map(({ power }) => power);
    const now = clock.now();
    vi.spyOn(clock, "now").mockReturnValue(now + 3 * TIME_ONE_DAY_MSEC);
    expect(people.getInhabitants().every(({ power }, index) => power > before[index])).toBe(true);
    vi.restoreAllMocks();
  });

  it("are in the progress ranking, so that it is never empty", () => {
    const player = createPlayer(players, 77);
    const { RankIndex, RankInfo } = sendRequest(player, "Get_progress_rank");
    expect(RankIndex).toBeGreaterThan(300);
    expect(Object.keys(toSnapshot(RankInfo)).length).toBeGreaterThan(99);
  });

  it("count for the rank of a player who isn't in the visible part of the ranking", () => {
    const world = createEmptyWorld();
    const enter = (id: number, stage: number, power: number) => {
      const player = createPlayer(world, id);
      player.record.MaxProgress = stage;
      player.record.HpProp.Value = power;
      return player;
    };
    const first = 220101011;
    const last = 221010101;
    for (let id = 1; id <= 210; id++) enter(id, last, 1e12);
    const ranks = [enter(300, last, 1e11), enter(301, first, 1e13)].map((player) => {
      const { RankIndex, RankInfo } = sendRequest(player, "Get_progress_rank");
      const rows = Object.values(toSnapshot(RankInfo)).map((row) => {
        const entry = new GameEntity.ProgressRankInfo();
        entry.MsgReadFromBuffer(row as never);
        return entry.Uid;
      });
      expect(rows.length).toBe(200);
      expect(rows.includes(player.id)).toBe(false);
      return RankIndex;
    });
    expect(ranks, "ranks without and with inhabitants").toEqual([211, 312]);
  });

  it.each([90, 5000, 3e5])("surround a player with a power of %i", (power) => {
    const found = people.selectInhabitantsNear(power, 6, "me");
    const ratios = found.map((person) => person.power / power);
    expect(ratios.filter((ratio) => ratio < 1).length).toBe(3);
    expect(Math.min(...ratios)).toBeGreaterThan(0.4);
    expect(Math.max(...ratios)).toBeLessThan(2.5);
    expect(people.selectInhabitantsNear(power, 6, "me")).toEqual(found);
    expect(people.selectInhabitantsNear(power, 6, "you")).not.toEqual(found);
  });

  it("are found in the requested number, even at both ends of the power range", () => {
    expect([1, 1e30].map((power) => new Set(people.selectInhabitantsNear(power, 7, 1)).size)).toEqual([7, 7]);
  });

  it("have complete records, like players", () => {
    for (const { id, name, power, guildId, record } of people.selectInhabitantsNear(1e5, 9, 2)) {
      expect(record.PlayerUid).toEqual(id);
      expect(record.StringPropMgr.nick).toEqual(name);
      expect(getFightingPower(record) / power).toBeCloseTo(1);
      expect(record.GloopManager.get(record.LineupMgr.get(1)?.GloopIds.get(0) ?? 0)).toBeDefined();
      expect(record.MaxProgress).toBeGreaterThan(220101011);
      expect(guildId === 0 || people.findGuild(guildId)?.members.some((member) => member.id === id)).toBe(
        true,
      );
    }
  });

  it("are found in the same way as players, and all have a card", () => {
    const player = createFighter(40);
    const everybody = getPlayerDirectory(player.players);
    expect(everybody.find(player.id)?.record).toEqual(player.record);
    expect(everybody.find(12345)).toBeUndefined();
    const before = player.record.MsgWriteAll();
    for (const person of [everybody.find(player.id), everybody.selectInhabitantsNear(5000, 1, 1)[0]]) {
      if (!person) throw new Error("player or inhabitant not found");
      const card = new GameEntity.DisplayCardInfo();
      card.MsgReadFromBuffer(
        encodeSnapshot(createPlayerCard(person, { id: 5, name: "Owls", icon: 3 }).MsgWriteAll()),
      );
      const { MainFieldType, ArenaPVPType, WorldBossType } = AppConst;
      const [lineup, ...others] = [MainFieldType, ArenaPVPType, WorldBossType].map(
        (type) => card.LineupInfo.get(type)?.GloopIds.values() ?? [],
      );
      expect(others, "line-ups default to the main one").toEqual([lineup, lineup]);
      expect(card.RegionId > 0).toBe(person.id !== player.id);
      expect(card.PlayerUid).toEqual(person.id);
      expect(card.GuildName).toBe("Owls");
      expect(card.Fp).toEqual(person.power);
      expect(lineup.every((id) => card.GloopInfo.get(id))).toBe(true);
      expect(card.PartnerInfo.values().length).toBe(person.record.PartnerManager.BattleRecord.keys().length);
    }
    expect(player.record.MsgWriteAll()).toEqual(before);
  });

  it("and new players have different names before they choose one", () => {
    const { players } = createFighter(1);
    const names = [11, 12, 13].map((id) => createPlayer(players, id).record.StringPropMgr.nick);
    expect(new Set(names).size).toBe(3);
    expect(getPlayerDirectory(players).find(11)?.name).toBe(names[0]);
  });
});

it("a player's card only shows the VIP level if the player allows it", () => {
  const player = createFighter(1);
  const shownLevels = [0, 1].map((intData) => {
    sendRequest(player, "PersistClientSet", { type: 3001, intData });
    const card = new GameEntity.DisplayCardInfo();
    card.MsgReadFromBuffer(sendRequest(player, "DisplayCardInfo", { TargetUid: player.id }).Data);
    return card.Vip;
  });
  expect(shownLevels).toEqual([1, 0]);
});

describe("players who join or leave", () => {
  let now: number;
  beforeEach(() => {
    now = clock.now();
    vi.spyOn(clock, "now").mockImplementation(() => now);
  });
  afterEach(() => void vi.restoreAllMocks());

  function enter(players: Players, id: number, power: number) {
    const player = createPlayer(players, id);
    player.record.HpProp.Value = power;
    startDayIfDue(player);
    return player;
  }

  /** Lets days pass on which these players log in, and returns all inhabitants' power on each day. */
  function passDays(days: number, players: Players, activePlayers: readonly Player[]) {
    return Array.from({ length: days }, () => {
      now += TIME_ONE_DAY_MSEC;
      for (const player of activePlayers) startDayIfDue(player);
      return getPlayerDirectory(players)
        .getInhabitants()
        .map(({ power }) => power);
    });
  }

  it("don't change the inhabitants' strength if they only tried the game, and all find opponents", () => {
    const worlds = [0, 40].map((guests) => {
      const players = createEmptyWorld();
      const veteran = enter(players, 1, 1e30);
      for (let guest = 0; guest < guests; guest++) enter(players, 100 + guest, 300 + guest);
      return { players, strengths: passDays(9, players, [veteran]) };
    });
    expect(worlds[1].strengths).toEqual(worlds[0].strengths);
    for (const power of [1e4, 1e10, 1e20, 1e30]) {
      const ratios = getPlayerDirectory(worlds[1].players)
        .selectInhabitantsNear(power, 10, 1)
        .map((person) => person.power / power);
      expect([ratios[0] > 0.1, ratios[4] < 1, ratios[5] >= 1, ratios[9] < 10]).not.toContain(false);
    }
  });

  it("don't cause sudden changes of the other players' opponents, however strong they are", () => {
    const players = createEmptyWorld();
    const strongest = enter(players, 1, 1e30);
    const stepsAlone = passDays(3, players, [strongest]);
    const together = passDays(20, players, [strongest, enter(players, 2, 1e45)]);
    const days = [...stepsAlone, ...together, ...passDays(20, players, [strongest])];
    const changes = days.slice(1).flatMap((strengths, day) =>
      // Leave out the strongest inhabitants, who follow the leading player.
      strengths.flatMap((power, index) => (days[day][index] < 1e30 ? power / days[day][index] : [])),
    );
    expect(Math.min(...changes)).toBeGreaterThan(0.6);
    // The power of good players also grows, at most fivefold in a day.
    expect(Math.max(...changes)).toBeLessThan(5);
  });

  it("are the model for inhabitants with a similar power, who have different items", () => {
    const players = createEmptyWorld();
    for (const [id, strength, depth] of [
      [1, 1e6, 50_000],
      [2, 1e15, 9000],
    ]) {
      const { record } = enter(players, id, 0);
      record.MsgReadFromBuffer(createFighter(strength).record.MsgWriteAll(), true);
      record.PlayerUid = id;
      record.MineManager.Deep = depth;
      for (const item of [record.SkillManager.Skills, record.PartnerManager.Partners])
        for (const key of item.keys()) Object.assign(item.get(key) ?? {}, { ID: Number(key) });
    }
    const people = getPlayerDirectory(players);
    const depths = [1, 2].map((id) =>
      people
        .selectInhabitantsNear(people.find(id)?.power ?? 0, 8, 1)
        .map(({ record }) => record.MineManager.Deep),
    );
    expect(Math.min(...depths[0])).toBeGreaterThan(20_000);
    expect(Math.max(...depths[1])).toBeLessThan(12_000);
    const cards = people.selectInhabitantsNear(people.find(2)?.power ?? 0, 8, 1).map(({ record }) => ({
      depth: record.MineManager.Deep,
      leader: record.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.get(0),
      skills: record.SkillManager.WearSkillRecord.values().join(),
      pets: record.PartnerManager.BattleRecord.values().join(),
    }));
    const kinds = (["depth", "leader", "skills", "pets"] as const).map(
      (field) => new Set(cards.map((card) => card[field])).size,
    );
    expect(Math.min(...kinds)).toBeGreaterThan(1);
  });
});

it("shared data survives a restart, and notifications are sent immediately", async () => {
  const store = new Store(folder);
  const accounts = new Accounts(store);
  const webServer = new WebServer();
  const service = serveGame(webServer, accounts, store);
  const port = await webServer.listen(0, "127.0.0.1");
  const enter = async (UserId: number) => {
    const client = await PlayerClient.connect(port);
    const { authorCode } = accounts.login(UserId, "password") ?? {};
    await client.request("Login", { UserId, AuthorCode: authorCode });
    return client;
  };
  const ringer = await enter(1);
  const listener = await enter(2);

  const { shared } = service.players;
  expect(shared.read("bell")).toBeUndefined();
  shared.edit("bell", () => ({ rung: 0 })).rung++;
  const tickOut = listener.waitForMessage("TickOut");
  service.players.get(2)?.push("TickOut", { Reason: 9 });
  await ringer.request("HeartBeat");
  expect(await tickOut).toMatchObject({ Reason: 9 });

  service.close();
  webServer.server.closeAllConnections();
  webServer.server.close();
  expect(new Players(new Store(folder)).shared.read("bell")).toEqual({ rung: 1 });
});
