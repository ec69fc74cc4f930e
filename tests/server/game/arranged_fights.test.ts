import { afterAll, describe, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { repeatWhile } from "#server/repeat_while";
import { createEmptyWorld } from "../../support/create_empty_world";
import "#scripts/client_core/main";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { GloopWithHp } from "#scripts/entity/guild_war_records";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ReplayFight } from "#scripts/fight/replay_fight";
import { AppConst } from "#scripts/protocol/app_const";
import { pack, unpack } from "#scripts/protocol/message_pack";
import { addGloop } from "#server/game/bag";
import {
  type ArrangedFight,
  fightDuel,
  fightJourney,
  fightMountTrial,
  fightStage,
} from "#server/game/fights/arranged_fights";
import { setLineup } from "#server/game/fights/lineups";
import { getPlayerDirectory, type Person } from "#server/game/inhabitants/player_directory";
import { getPowerAtStep } from "#server/game/inhabitants/robots";
import { createFighter, GLOOP_IDS } from "../../battle/fighter";

const { ArenaPVPType, GuildGVGType, FarmStealType, WorldBossType, GuildBossType, DungeonTypeLampId } =
  AppConst;
const SIXTY_DAYS_MS = 60 * TIME_ONE_DAY_MSEC;
/** ID of a gloop whose skill gets stronger with the player's pets. */
const SOCK_PARADE_ID = 19010038;

const time = installFakeClock();
afterAll(time.restore);
const people = getPlayerDirectory(createEmptyWorld());
// After sixty days, the world has inhabitants of any strength.
time.advance(SIXTY_DAYS_MS);

/** Returns an inhabitant with about this power. `salt` selects which one. */
const findInhabitantNear = (power: number, salt: number) =>
  people.selectInhabitantsNear(power, 6, salt)[salt % 6] as Person;

interface ObservedFight {
  /** Health, by unit ID. */
  hp: Map<number, number>;
  fallen: number[][];
  /** Damage dealt, by side and gloop ID. */
  dealt: Record<string, number>;
  /** Damage taken, by side and gloop ID. */
  taken: Record<string, number>;
  winner?: unknown;
}

/** Sends a report as the server does, replays it, and returns what a client shows. */
function watchReplay(report: FightInfo[]): ObservedFight {
  const observed: ObservedFight = { hp: new Map(), fallen: [], dealt: {}, taken: {} };
  const units = new Map<number, FightUnit>();
  const add = (sums: Record<string, number>, id: number, amount: number) => {
    const unit = units.get(id);
    if (!unit?.isPlayer()) return;
    const key = `${unit._corp_id}:${unit._unit_sid}`;
    sums[key] = (sums[key] ?? 0) + amount;
  };
  const hit = (from: number, to: number, amount: number) => {
    add(observed.dealt, from, amount);
    add(observed.taken, to, amount);
  };
  const before = ClientCallBack.client_recall;
  ClientCallBack.client_recall = createListener({
    AddUnit(_client, unit) {
      units.set(unit._unit_id, unit);
      observed.hp.set(unit._unit_id, unit._props.Hp);
    },
    HpChange: (_client, unit, hp) => observed.hp.set(unit._unit_id, hp),
    UnitDead(_client, unit) {
      if (unit.isPlayer())
        observed.fallen.push([unit._corp_id, unit._unit_sid, observed.hp.get(unit._unit_id) ?? -1]);
    },
    AttackDamage: (_client, _attackId, _skillId, attackerId, _contextId, targetId, _stageId, amount) =>
      hit(attackerId, targetId, amount),
    DmgHandlerChange(_client, unitId, sourceId, _left, _max, change) {
      if (change < 0 && sourceId !== unitId) hit(sourceId, unitId, -change);
    },
    fightEnd(_client, winner) {
      observed.winner = winner;
    },
  });
  try {
    const replay = new ReplayFight(unpack(pack(report)) as FightInfo[]);
    repeatWhile(() => replay.playFightInfo());
  } finally {
    ClientCallBack.client_recall = before;
  }
  return observed;
}

function expectSameInReplay(fight: ArrangedFight) {
  const observed = watchReplay(fight.FightInfo);
  expect(observed.winner).toBe(fight.FightResult);
  for (const side of [1, 2]) {
    for (const [gloopId, , dealt, damageTaken] of fight.Statistisc[side]) {
      expect(observed.dealt[`${side}:${gloopId}`] ?? 0).toBeCloseTo(dealt);
      expect(observed.taken[`${side}:${gloopId}`] ?? 0).toBeCloseTo(damageTaken);
    }
    const fallen = observed.fallen.filter(([corp]) => corp === side);
    const deadGloops = fight.remainingHealth[side - 1].filter(([, percent]) => percent === 0);
    expect(fallen.map(([, gloopId]) => gloopId)).toEqual(deadGloops.map(([gloopId]) => gloopId));
    expect(fallen.every(([, , hp]) => hp === 0)).toBe(true);
  }
}

describe("a duel", () => {
  it.each([
    ["the arena", ArenaPVPType],
    ["the guild war", GuildGVGType],
    ["the farm", FarmStealType],
  ])("in %s looks the same in its replay", (_, kind) => {
    const fight = fightDuel(kind, findInhabitantNear(1e8, 1).record, findInhabitantNear(1e8, 4).record, {
      seed: 5,
    });
    const [loser] = fight.isWon ? [1] : [0];
    expect(fight.remainingHealth[loser].every(([, percent]) => percent === 0)).toBe(true);
    expect(fight.PlayerInfo.LineupGloopIds?.length).toBe(
      fight.Statistisc[1].length + countWaitingGloops(fight, 0),
    );
    expectSameInReplay(fight);
  });

  it("in a guild war continues with the gloops' remaining health, without the fallen ones", () => {
    const { record } = createFighter(20_000);
    record.GVGMgr.Energy = 100;
    for (const [index, Hp] of [0, 90, 40].entries())
      record.GVGMgr.GVGBattleArray.add(index, Object.assign(new GloopWithHp(), { ID: GLOOP_IDS[index], Hp }));
    const { remainingHealth, isWon } = fightDuel(GuildGVGType, record, findInhabitantNear(100, 1).record, {
      seed: 1,
    });
    const [front, waiting] = remainingHealth[0];
    expect(isWon).toBe(true);
    expect(front[0]).toEqual(GLOOP_IDS[1]);
    expect(front[1]).toBeLessThanOrEqual(90);
    expect(waiting).toEqual([GLOOP_IDS[2], 40]);
  });

  it("lets supporters help the fighting gloop with healing, a shield and dodges", () => {
    const { record } = createFighter(3000);
    const supporters = [19010005, 19010007, 19010023];
    for (const id of supporters) {
      addGloop(record, id);
      Object.assign(record.GloopManager.get(id) ?? {}, { Level: 200 });
    }
    setLineup(record, ArenaPVPType, [...GLOOP_IDS, ...supporters]);
    const { FightInfo } = fightDuel(ArenaPVPType, record, createFighter(3000, 8).record, { seed: 1 });
    const gloops = new Map<number, number>();
    const helped = new Map(supporters.map((id) => [id, new Set<number>()]));
    for (const info of FightInfo) {
      if (info._type === EFightInfo.EFightInfo_AddUnit) gloops.set(info.UnitID, info.UnitSid);
      if (info._type === EFightInfo.EFightInfo_AddState)
        helped.get(gloops.get(info.SrcID) ?? 0)?.add(gloops.get(info.UnitID) ?? 0);
    }
    for (const receivers of helped.values()) {
      expect(receivers).toContain(GLOOP_IDS[0]);
      expect(GLOOP_IDS).toEqual(expect.arrayContaining([...receivers]));
    }
  });

  it("isn't decided by a supporter whose skill grows with strong pets, and neither is a boss fight", () => {
    const createSide = (id: number, strength: number) => {
      const { record } = createFighter(3000, id);
      Object.assign(getPlayerProp(record, "PartnerDmgProp") ?? {}, { BaseVal: strength, Value: strength });
      // Remove the pets, because they themselves would do more damage.
      for (const slot of record.PartnerManager.BattleRecord.keys())
        record.PartnerManager.BattleRecord.remove(slot);
      return record;
    };
    const runFights = (strength: number) => {
      const ownSide = createSide(7, strength);
      addGloop(ownSide, SOCK_PARADE_ID);
      for (const kind of [ArenaPVPType, GuildBossType])
        setLineup(ownSide, kind, [...GLOOP_IDS, SOCK_PARADE_ID]);
      return [
        fightDuel(ArenaPVPType, ownSide, createSide(8, strength), { seed: 1 }).Statistisc[1],
        fightStage(GuildBossType, 370101001, ownSide, { seed: 1 }).Statistisc[1],
      ];
    };
    for (const stats of runFights(1))
      expect(stats.find(([gloopId]) => gloopId === SOCK_PARADE_ID)?.[2]).toBeGreaterThan(0);
    expect(runFights(256)).toEqual(runFights(1));
  });

  it("is the same for the same seed, whatever was fought in between, and changes nothing else", () => {
    const ownRecord = createFighter(300).record;
    const other = findInhabitantNear(1e5, 2).record;
    const before = ownRecord.MsgWriteAll();
    let callCount = 0;
    const real = ClientCallBack.client_recall;
    ClientCallBack.client_recall = () => void callCount++;
    const first = fightDuel(ArenaPVPType, ownRecord, other, { seed: 9 });
    const secondFight = fightDuel(ArenaPVPType, ownRecord, other, { seed: 10 });
    expect(fightDuel(ArenaPVPType, ownRecord, other, { seed: 9 })).toEqual(first);
    expect(secondFight.FightInfo).not.toEqual(first.FightInfo);
    ClientCallBack.client_recall = real;
    expect(ownRecord.MsgWriteAll()).toEqual(before);
    expect(callCount).toBe(0);
  });

  it.each([-1, 6, 14, 26, 40])(
    "at strength step %i has a watchable length, and is mostly won by the stronger side",
    (step) => {
      const power = getPowerAtStep(step);
      const bouts = Array.from({ length: 16 }, (_, seed) => {
        const strong = findInhabitantNear(4 * power, seed).record;
        const weak = findInhabitantNear(power, seed + 7).record;
        const isStrongAttacking = seed % 2 === 0;
        const sides = isStrongAttacking ? ([strong, weak] as const) : ([weak, strong] as const);
        return fightDuel(ArenaPVPType, ...sides, { seed }).isWon === isStrongAttacking;
      });
      expect(bouts.filter(Boolean).length).toBeGreaterThanOrEqual(13);
      for (let seed = 0; seed < 8; seed++) {
        const { duration } = fightDuel(
          ArenaPVPType,
          findInhabitantNear(power, seed).record,
          findInhabitantNear(power, seed + 3).record,
          { seed },
        );
        expect(duration).toBeGreaterThan(8000);
        expect(duration).toBeLessThan(50_000);
      }
    },
    30_000,
  );
});

/** Returns the number of a side's gloops that never entered the fight. */
function countWaitingGloops(fight: ArrangedFight, side: number) {
  const observed = fight.Statistisc[side + 1].map(([gloopId]) => gloopId);
  return fight.remainingHealth[side].filter(([gloopId]) => !observed.includes(gloopId)).length;
}

describe("against the monsters of a stage", () => {
  it("the lamp's boss takes damage from the smallest hit, and loses one health bar after another", () => {
    const [weak, strong] = [2, 30_000].map((strength) =>
      fightStage(DungeonTypeLampId, 340101001, createFighter(strength).record, { seed: 1 }),
    );
    expect(weak.isWon).toBe(true);
    expect(weak.FightLevel).toBe(0);
    expect(weak.FightDamage).toBeGreaterThan(0);
    expect(strong.FightLevel).toBeGreaterThan(3);
    expectSameInReplay(strong);
  });

  it.each([
    ["the world boss", "a new player", WorldBossType, 360100101, findInhabitantNear(1e10, 1).record, 1e9],
    ["the world boss", "hits beyond its health", WorldBossType, 360100101, createFighter(1e20).record, 1e20],
    [
      "the guild's boss",
      "hits beyond its health",
      GuildBossType,
      370101001,
      createFighter(1e20).record,
      1e20,
    ],
  ])(
    "%s survives the minute against %s, and all damage to it counts",
    (_boss, _blows, kind, stage, record, minDamage) => {
      const fight = fightStage(kind, stage, record, { seed: 1 });
      expect(fight.isWon).toBe(true);
      expect(watchReplay(fight.FightInfo).winner).toBe(1);
      expect(fight.duration).toBeGreaterThanOrEqual(60_000);
      expect(fight.FightDamage).toBeGreaterThan(minDamage);
    },
  );

  it("journeys and mount trials are fought in rounds, up to the first defeat", () => {
    const strong = fightJourney(findInhabitantNear(1e15, 1).record, 3, 1);
    expect(strong.isWon).toBe(true);
    expect(strong.FightInfo.length).toBe(3);
    for (const round of strong.rounds) expectSameInReplay(round);
    const weak = fightMountTrial(createFighter(5).record, 3, 1);
    expect(weak.isWon).toBe(false);
    expect(weak.FightResult).toBe(2);
    expect(weak.FightInfo.length).toBe(1);
    expect(watchReplay(weak.FightInfo[0][2]).winner).toBe(2);
  });
});
