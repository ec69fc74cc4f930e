import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { playerFields } from "#scripts/entity/player_props";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import { getOrCreateStack } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import { getSummary } from "#server/game/inhabitants/player_summary";
import { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { COUNTER_FIELDS, settle } from "#server/game/settle";
import { AutoPlayer } from "../../tools/simulation/auto_player";
import { FightClient } from "../../tools/simulation/client";
import { countWonLevels, Fighter } from "../../tools/simulation/fights";
import { Habits } from "../../tools/simulation/play_habits";
import { playMine } from "../../tools/simulation/territory";
import { createNewPlayer } from "../server/game/new_player";

const FIRST_STAGE_ID = 220101011;
const LATE_STAGE_ID = 220901011;

let time = installFakeClock();
beforeEach(() => {
  time.restore();
  time = installFakeClock();
  seedRandom(7);
});
afterEach(() => {
  time.restore();
  seedRandom();
});

it("a simulated player reports fights as a client does, and advances on the server", () => {
  const me = new AutoPlayer(createNewPlayer());
  const fighter = new Fighter(me, time.advance);
  new Habits(me, fighter).visit(300, 3);
  expect(countWonLevels(me.record.MaxProgress)).toBeGreaterThan(20);
  expect(me.gains[11011002].road).toBeGreaterThan(0);
  expect(Object.keys(fighter.client.longestReports)).toEqual(
    expect.arrayContaining(["road", "boss rush", "coin cave"]),
  );
});

it("a player who digs straight down, and uses all tools, gets about one row deeper with each pickaxe", () => {
  const me = new AutoPlayer(createNewPlayer());
  const { record } = me;
  record.MaxProgress = LATE_STAGE_ID;
  me.tryRequest("MineOpen");
  const [firstDepth, secondDepth] = [0, 1].map(() => {
    getOrCreateStack(record, MineTool.Pickaxe).Count = 1000;
    playMine(me);
    return record.MineManager.Deep;
  });
  expect((secondDepth - firstDepth) / 1000).toBeGreaterThan(0.7);
  expect((secondDepth - firstDepth) / 1000).toBeLessThan(1.4);
});

it("a simulation fails if the server would refuse the size of a report", () => {
  const me = new AutoPlayer(createNewPlayer());
  const client = new FightClient(me, time.advance, 200);
  client.enter("main_fight_multiple_roles", me.player.id);
  expect(() => client.fight()).toThrow(
    /^Day 1, road, stage 220101011: the report has \d{3,} bytes, the server accepts 200$/,
  );
});

/** A simulated player whose races the server always counts as lost. */
class RefusedRacer extends AutoPlayer {
  override report(request: ClientRequest) {
    const response = super.report(request);
    return request.info.className === "CheckChampionFightResult" ? { ...response, Pass: 0 } : response;
  }
}

it("a simulation fails if the server doesn't accept an honest victory in a race", () => {
  time.restore();
  time = installFakeClock(parseDateMs("2026-12-25 06:00:00"));
  const me = new RefusedRacer(createNewPlayer());
  const { record } = me;
  record.MaxProgress = LATE_STAGE_ID;
  record.UgcManager.serverOpenTime = parseDateMs("2026-12-23 06:00:00");
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 1e7;
  me.settle();
  expect(() => new Fighter(me, time.advance).runRaces()).toThrow(/^Day 1, race, stage \d+: .* rejected/);
});

/** A simulated player whose values are compared with those of a copy that computes them from scratch. */
class CheckedPlayer extends AutoPlayer {
  /** Number of all messages, and of routine messages, which require little recomputation. */
  readonly messageCounts = { routine: 0, all: 0 };
  /** Fields of the record that routine messages have changed. */
  readonly counters = new Set<string>();

  override request(name: MessageName, claims: object = {}) {
    const response = super.request(name, claims);
    this.examine(name);
    return response;
  }

  override report(request: ClientRequest) {
    const { player, record, counters } = this;
    // Settle first, so that changes caused by the passage of time aren't attributed to this message.
    settle(player);
    const before = [...record._changes];
    const response = super.report(request);
    if (player.hasOnlyIncome)
      for (const { slot, _prop_name } of playerFields)
        if (record._changes[slot] !== before[slot]) counters.add(_prop_name);
    this.examine(request.info.className);
    return response;
  }

  private examine(message: string) {
    const { player, record, messageCounts } = this;
    if (record._isClean) return;
    const { hasOnlyIncome } = player;
    player.hasOnlyIncome = false;
    settle(player, hasOnlyIncome);
    takeDelta(record);
    messageCounts.all++;
    if (hasOnlyIncome) messageCounts.routine++;
    // A wrong value stays wrong for a while, and comparing is slow, so every third message is enough.
    if (messageCounts.all % 3) return;
    const copiedPlayer = new Player(
      new GameEntity.GamePlayer(),
      structuredClone(player.serverState),
      player.players,
    );
    copiedPlayer.record.MsgReadFromBuffer(structuredClone(record.MsgWriteAll()), true);
    settle(copiedPlayer);
    const serializeState = ({ record: each }: Player) =>
      JSON.stringify([each.MsgWriteAll(), getSummary(each)]);
    if (serializeState(player) !== serializeState(copiedPlayer))
      expect(record.MsgWriteAll(), message).toEqual(copiedPlayer.record.MsgWriteAll());
  }
}

it("computed values stay correct until their sources change, whatever a player does", () => {
  const me = new CheckedPlayer(createNewPlayer());
  const fighter = new Fighter(me, time.advance);
  const habits = new Habits(me, fighter);
  for (let visit = 0; visit < 2; visit++) {
    habits.visit(200, 2);
    time.advance(11 * TIME_ONE_HOUR_MSEC);
  }
  // Repeated victories only change counters.
  me.record.CurProgress = FIRST_STAGE_ID;
  fighter.playMainLine(300);
  expect(me.messageCounts.routine).toBeGreaterThan(50);
  expect(me.messageCounts.all).toBeGreaterThan(1000);
  expect([...me.counters].sort(), "fields changed by a repeated victory").toEqual([...COUNTER_FIELDS].sort());
}, 180_000);
