import { afterEach, beforeEach, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { playerFields } from "#scripts/entity/player_props";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import { stackOf } from "#server/game/bag";
import { seedChance } from "#server/game/chance";
import { timeOf } from "#server/game/days";
import { faceOf } from "#server/game/inhabitants/faces";
import { Player } from "#server/game/player";
import { COUNTERS, settle } from "#server/game/upkeep";
import { Client } from "../../tools/lives/client";
import { Fighter, levelsWon } from "../../tools/lives/fights";
import { Habits } from "../../tools/lives/habits";
import { mine } from "../../tools/lives/home";
import { Resident } from "../../tools/lives/resident";
import { newcomer } from "../server/game/newcomer";

const FIRST_STAGE = 220101011;
const LATE_STAGE = 220901011;

let time = fakeClock();
beforeEach(() => {
  time.restore();
  time = fakeClock();
  seedChance(7);
});
afterEach(() => {
  time.restore();
  seedChance();
});

it("a simulated player tells of his fights as his client would, and the services lead him on", () => {
  const me = new Resident(newcomer());
  const fighter = new Fighter(me, time.advance);
  new Habits(me, fighter).visit(300, 3);
  expect(levelsWon(me.record.MaxProgress)).toBeGreaterThan(20);
  expect(me.gains[11011002].road).toBeGreaterThan(0);
  expect(Object.keys(fighter.client.longest)).toEqual(
    expect.arrayContaining(["road", "boss rush", "coin cave"]),
  );
});

it("who goes straight down the mine, and leaves no tool behind, gets a row deeper with each pickaxe", () => {
  const me = new Resident(newcomer());
  const { record } = me;
  record.MaxProgress = LATE_STAGE;
  me.does("MineOpen");
  const [first, then] = [0, 1].map(() => {
    stackOf(record, MineTool.Pickaxe).Count = 1000;
    mine(me);
    return record.MineManager.Deep;
  });
  expect((then - first) / 1000).toBeGreaterThan(0.7);
  expect((then - first) / 1000).toBeLessThan(1.4);
});

it("a life ends with a report that the port would refuse", () => {
  const me = new Resident(newcomer());
  const client = new Client(me, time.advance, 200);
  client.enter("main_fight_multiple_roles", me.player.id);
  expect(() => client.fight()).toThrow(
    /^Day 1, road, stage 220101011: the report has \d{3,} bytes, the port takes 200$/,
  );
});

/** The services take each race that he tells of for a lost one. */
class Doubted extends Resident {
  override tell(request: ClientRequest) {
    const answer = super.tell(request);
    return request.info.className === "CheckChampionFightResult" ? { ...answer, Pass: 0 } : answer;
  }
}

it("a life ends with an honest victory in a race that the services do not believe", () => {
  time.restore();
  time = fakeClock(timeOf("2026-12-25 06:00:00"));
  const me = new Doubted(newcomer());
  const { record } = me;
  record.MaxProgress = LATE_STAGE;
  record.UgcManager.serverOpenTime = timeOf("2026-12-23 06:00:00");
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 1e7;
  me.settle();
  expect(() => new Fighter(me, time.advance).race()).toThrow(/^Day 1, race, stage \d+: .* do not believe/);
});

/** Message after message he is what somebody would be for whom everything is worked out for the first time. */
class Examined extends Resident {
  /** Messages after which little had to be worked out, and all. */
  readonly looks = { routine: 0, all: 0 };
  /** Parts of the record that messages of the first kind have changed. */
  readonly counters = new Set<string>();

  override ask(name: MessageName, claims: object = {}) {
    const answer = super.ask(name, claims);
    this.examine(name);
    return answer;
  }

  override tell(request: ClientRequest) {
    const { player, record, counters } = this;
    // What hangs on the time is found by a look at everybody, not by what he tells.
    settle(player);
    const before = [...record._changes];
    const answer = super.tell(request);
    if (player.hasOnlyCounted)
      for (const { slot, _prop_name } of playerFields)
        if (record._changes[slot] !== before[slot]) counters.add(_prop_name);
    this.examine(request.info.className);
    return answer;
  }

  private examine(message: string) {
    const { player, record, looks } = this;
    if (record._isClean) return;
    const { hasOnlyCounted } = player;
    player.hasOnlyCounted = false;
    settle(player, hasOnlyCounted);
    takeDelta(record);
    looks.all++;
    if (hasOnlyCounted) looks.routine++;
    // What has once gone wrong stays wrong for a while, and a twin takes his time.
    if (looks.all % 3) return;
    const twin = new Player(new GameEntity.GamePlayer(), structuredClone(player.notes), player.players);
    twin.record.MsgReadFromBuffer(structuredClone(record.MsgWriteAll()), true);
    settle(twin);
    const seen = ({ record: each }: Player) => JSON.stringify([each.MsgWriteAll(), faceOf(each)]);
    if (seen(player) !== seen(twin)) expect(record.MsgWriteAll(), message).toEqual(twin.record.MsgWriteAll());
  }
}

it("what was worked out before holds until what it follows from changes, whatever a player does", () => {
  const me = new Examined(newcomer());
  const fighter = new Fighter(me, time.advance);
  const habits = new Habits(me, fighter);
  for (let visit = 0; visit < 2; visit++) {
    habits.visit(200, 2);
    time.advance(11 * TIME_ONE_HOUR_MSEC);
  }
  // What he wins for the second time only counts.
  me.record.CurProgress = FIRST_STAGE;
  fighter.walk(300);
  expect(me.looks.routine).toBeGreaterThan(50);
  expect(me.looks.all).toBeGreaterThan(1000);
  expect([...me.counters].sort(), "else each victory on the road costs ten times as much").toEqual(
    [...COUNTERS].sort(),
  );
}, 180_000);
