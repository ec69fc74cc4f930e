import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { EFieldState } from "#scripts/battle/definitions/fight_enum";
import { FightField, handleEnd } from "#scripts/battle/field/fight_field";
import { createTimeOutHandler } from "#scripts/battle/skill_script/game_event_manager";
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

const LIMITED_STAGE = 2;

let clock: FightClock;
let field: FightField;

function startFight(stageId = 1) {
  prepareField(field, createPlayer(GLOOP_IDS, { attack: 0, hp: 1e9, speed: 0 }), stageId).nextFight();
  clock.calls.length = 0;
}

beforeAll(() =>
  useStages([createStageRow(1), createStageRow(LIMITED_STAGE, { LastTime: 30, UnitIDs: "21001001" })]),
);

beforeEach(() => {
  clock = new FightClock();
  field = new FightField(5, clock.manager);
  field._fight_id = 1;
});

describe("the end of a fight", () => {
  it.each([
    { fallen: 2, tablesAreSound: true, result: 1 },
    { fallen: 2, tablesAreSound: false, result: 2 },
    { fallen: 1, tablesAreSound: true, result: 2 },
  ])(
    "has the result $result when side $fallen is dead, valid tables: $tablesAreSound",
    ({ fallen, tablesAreSound, result }) => {
      startFight();
      clock.areTablesValid = tablesAreSound;
      const units = getSideUnits(field, fallen);
      for (const unit of units) {
        expect(field._fight_result).toBe(-100);
        killUnit(field, unit);
      }
      expect(field._fight_result).toEqual(result);
      expect(field._field_state).toEqual(EFieldState.EFieldState_WaitClose);
      expect(field._ent_next_state_time).toBe(clock.now);
    },
  );

  it("leaves 1 health to the dead gloop", () => {
    startFight();
    const [hero] = getSideUnits(field, 1);
    killUnit(field, hero);
    expect(hero._props.Hp).toBe(1);
  });

  it("comes at the first tick after the time limit", () => {
    startFight(LIMITED_STAGE);
    clock.run(29_900);
    expect(field._fight_result).toBe(-100);
    clock.run(100);
    expect(field._fight_result).toBe(2);
  });

  it("never comes by time on a stage without a limit", () => {
    startFight();
    clock.run(100_000, 1000);
    expect(field._fight_result).toBe(-100);
  });
});

describe("the field's clock", () => {
  it("ticks only once after a long frame, and again at least 100 ms later", () => {
    startFight();
    const ticks: number[] = [];
    const note = () => {
      ticks.push(clock.now - field._start_time);
      createTimeOutHandler(field._event_manager, 0, field, note);
    };
    createTimeOutHandler(field._event_manager, 0, field, note);
    clock.run(500, 500);
    clock.run(280, 70);
    expect(ticks).toEqual([500, 640, 780]);
  });

  it("counts its run time in whole seconds or milliseconds", () => {
    expect(field.getFieldRunTime()).toBe(0);
    startFight();
    clock.run(1234.9, 1234.9);
    expect(field.getFieldRunTime(2)).toBe(1234);
    expect(field.getFieldRunTime(1)).toBe(1);
    expect(field.fieldRunTimeSecs).toBe(1);
  });

  it("continues after a listener has failed", () => {
    startFight();
    createTimeOutHandler(field._event_manager, 0, field, () => {
      throw new Error("no such picture");
    });
    expect(() => clock.run(100)).toThrow("no such picture");
    let reached = false;
    createTimeOutHandler(field._event_manager, 0, field, () => (reached = true));
    clock.run(100);
    expect(reached).toBe(true);
  });

  it("doesn't run twice if the next fight begins during a tick", () => {
    startFight();
    createTimeOutHandler(field._event_manager, 0, field, () => field.nextFight());
    clock.run(100);
    expect(field._start_time).toBe(clock.now);
    let ticks = 0;
    const count = () => {
      ticks++;
      createTimeOutHandler(field._event_manager, 0, field, count);
    };
    createTimeOutHandler(field._event_manager, 0, field, count);
    clock.run(1000);
    expect(ticks).toBe(10);
  });
});

describe("closing", () => {
  it("reports that the fight was aborted, clears the field and stops its clock", () => {
    startFight();
    handleEnd(field);
    expect(field._controllers.size).toBe(3);
    clock.run(100);
    const lead = field._fight_controller?._unit;
    expect(clock.takeCalls("EnterNextFight")).toEqual([[1, 2, lead, 1, 1, 3]]);
    expect(field._controllers.size).toBe(0);
    expect(field._units.size).toBe(0);
    clock.run(1000);
    expect(clock.calls).toEqual([]);
  });

  it("is final: no unit can be added, and the fight can't start any more", () => {
    startFight();
    field.closeField();
    expect(field.createFightUnit(field.createUnitController(), 21001001, 2, null)).toBeUndefined();
    field.nextFight();
    clock.run(200);
    expect(field.createFightUnit(field.createUnitController(), 21001001, 2, null)).toBeUndefined();
  });
});
