import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { WALKING } from "#scripts/battle/definitions/fight_const";
import { ChampionShipFightField } from "#scripts/battle/field/champion_ship_fight_field";
import { AppConst } from "#scripts/protocol/app_const";
import {
  createPlayer,
  createStageRow,
  FightClock,
  GLOOP_IDS,
  getSideUnits,
  killUnit,
  prepareField,
  useStages,
} from "./field_fixture";

const Type = AppConst.TournamentType;

let clock: FightClock;
let race: ChampionShipFightField;
let runner: FightUnit;

beforeAll(() =>
  useStages([
    createStageRow(1, { Type, HighLevel: 0, LowLevel: 19, LastTime: 1 }),
    createStageRow(2, { Type, HighLevel: 20, LowLevel: 99 }),
    createStageRow(3, { Type, ParentID: 2, Refresh: -1 }),
  ]),
);

beforeEach(() => {
  clock = new FightClock();
  race = new ChampionShipFightField(5, clock.manager);
  race._fight_id = Type;
  race.initSubstituteUnitIds([GLOOP_IDS[1]]);
  prepareField(race, createPlayer(GLOOP_IDS, { attack: 0, hp: 1e9, speed: 0 }), 1).nextFight();
  runner = race.getRole() as FightUnit;
});

const clearCourse = () => {
  for (const monster of getSideUnits(race, 2)) killUnit(race, monster);
};

it("a race starts at the stage for the player's score", () => {
  expect([0, 19, 20, 100].map((score) => race.getFirstZoneId(score))).toEqual([1, 1, 2, -1]);
});

it("a race is won at the finish, not with the last monster's death, and never lost by time", () => {
  runner._cur_pos = 4;
  const run = vi.spyOn(runner, "runMove").mockImplementation(() => {});
  clearCourse();
  expect(run.mock.calls).toEqual([[11]]);
  expect(race._fight_result).toBe(-100);
  clock.run(1_000_000);
  expect(race._fight_result).toBe(-100);
  runner._cur_pos = 10;
  clock.run(1000);
  expect(race._fight_result).toBe(1);
});

it("a race shows the run to the finish", () => {
  runner._cur_pos = 4;
  clock.calls.length = 0;
  clearCourse();
  const [walk, run] = clock.calls.filter(([name]) => name === "fightUnitMove" || name === "RoleRun");
  expect(walk.slice(1, 5)).toEqual([1, Type, runner._unit_id, 1]);
  expect(walk.slice(6, 8)).toEqual([4, 11]);
  expect(run).toEqual(["RoleRun", 10]);
});

it("a race also shows the run of a gloop that already walks", () => {
  runner._is_move = WALKING;
  clearCourse();
  expect(clock.takeCalls("RoleRun")).toEqual([[10]]);
});

it("a race is won immediately if the runner is already past the finish", () => {
  runner._cur_pos = 12;
  clearCourse();
  expect(race._fight_result).toBe(1);
});

it("a race continues with the next gloop, which runs when the course is clear", () => {
  runner._cur_pos = 4;
  clearCourse();
  clock.calls.length = 0;
  killUnit(race, runner);
  expect(clock.takeCalls("ChangeRole")).toEqual([[race.getRole(), true]]);
  expect(race.getRole()?._unit_sid).toEqual(GLOOP_IDS[1]);
  expect(race._fight_result).toBe(-100);
});

it("a lost race counts the distance at which the last gloop died", () => {
  race.initSubstituteUnitIds([]);
  runner._cur_pos = 7.5;
  killUnit(race, runner);
  expect(race._fight_result).toBe(2);
  expect(race._runDistance).toBe(7.5);
});

it("a race continues at any stage that the server chooses", () => {
  runner._cur_pos = 12;
  clearCourse();
  for (const _ of "twice") race._fight_controller?.handleNotifyEndField(1, 2, 3);
  expect(clock.takeCalls("PrepareFight")).toEqual([[1, race, 3]]);
  expect(race.getRole()).toBe(runner);
});
