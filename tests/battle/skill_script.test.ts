import "#scripts/entity/game_entity";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { FightField, FightUnit, SkillState } from "#scripts/battle/definitions/battle_types";
import { GameRandom } from "#scripts/battle/field/game_random";
import { parseActions, parseConditions, parseNumbers } from "#scripts/battle/skill_script/script_list";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import { Log } from "#scripts/client_core/reports/log";
import { FightProps } from "#scripts/entity/fight_props";
import { loadTablesFromFolder } from "#server/load_tables";

const BOSS = 2;

let random: GameRandom;
let units: FightUnit[];
let context: SkillActionContext;
let errorLog: ReturnType<typeof vi.spyOn>;

const createUnit = (id: number, field: FightField) =>
  ({
    _unit_id: id,
    _fight_field: field,
    _props: new FightProps(),
    _unit_states: [] as SkillState[],
    isBoss: () => id === BOSS,
  }) as unknown as FightUnit;

beforeEach(() => {
  random = new GameRandom(5);
  const field = {
    _rand: random,
    getFightUnit: (id: number) => units.find((unit) => unit._unit_id === id),
  } as unknown as FightField;
  units = [1, BOSS].map((id) => createUnit(id, field));
  context = new SkillActionContext(field);
  context._src_unit_id = 1;
  context._dest_unit_id = BOSS;
  context._target_count = 3;
  errorLog = vi.spyOn(Log, "e").mockImplementation(() => {});
});

afterEach(() => vi.restoreAllMocks());

/** Runs the statements of a table cell for the first unit, and returns the last result. */
const run = (script: string, params: number[] | null = null, unit = units[0]) =>
  parseActions(script).reduce((_, action) => action.doSkillAction(unit, context, params), Number.NaN);

const isConditionMet = (script: string, params: number[] | null = null, unit = units[0]) =>
  parseConditions(script).every((condition) => condition.checkSkillCondition(unit, context, params));

describe("an expression", () => {
  it.each([
    ["Ex(1+2*3)", 7],
    ["Ex((1+2)*3)", 9],
    ["Ex(10-4-3)", 3],
    ["Ex(12/4/2)", 1.5],
    ["Ex(7%4*2)", 6],
    ["Ex(-7%4)", -3],
    ["Ex(-2+5)", 3],
    ["Ex(-(2+5))", -7],
    ["Ex(4*-2)", -8],
    ["Ex((Ex(-1))*(Ex(2+3)))", -5],
    ["Ex( 1 + 2 )", 3],
    ["Ex(1+(GetSkillTargetCount))", 4],
    ["Ex(p(1,0)/p(0,0))", 2],
    ["Ex(p(5,8)+p(6))", 8],
    ["Ex(p(1,0)-(2+1))", -3], // After a reference, a minus is read as the sign of the next number.
    ["Ex(p(1,0)-5)", Number.NaN],
    ["Ex((-1))", Number.NaN],
    ["Ex(1+2", Number.NaN],
    ["Ex1", Number.NaN],
    ["Min,0.3,(Ex(2*3))", 0.3],
    ["Max,(Min,4,5),-6", 4],
  ])("%s returns %d", (script, value) => {
    expect(run(script, [2, 4])).toBe(value);
  });

  it("with an error causes one log line and no endless loop", () => {
    for (const script of ["Ex((1)+x)", "Ex(1+GetNum,5)", "Ex(p(x)+1)", "Ex(2+&)"]) {
      errorLog.mockClear();
      expect(run(script), script).toBeNaN();
      expect(errorLog, script).toHaveBeenCalledTimes(1);
    }
  });
});

describe("numbers stored in a fight", () => {
  it("are kept in the context, and set with a single equals sign", () => {
    expect(run("$7=(Ex(2*4));$7")).toBe(8);
    expect(run("$8")).toBe(0);
    expect(run("#3")).toBe(0);
    expect(isConditionMet("Cmp,($7),==,8")).toBe(true);
    expect(isConditionMet("Cmp,($7==9),==,8")).toBe(true);
  });

  it("are kept on the unit that the script names", () => {
    run("SetNum,913012,1,EUnitContext_Other;SetNum,913202,20;SetSkillSkinIdx,9,4");
    const stored = units.map((unit) =>
      [913012, 913202, 900].map((key) => unit._props.NumberStorage.get(key)),
    );
    expect(stored).toEqual([
      [undefined, 20, 4],
      [1, undefined, undefined],
    ]);
    expect(run("GetNum,913012")).toBe(0);
    expect(run("GetNum,913012,EUnitContext_Other")).toBe(1);
  });

  it("can be counted up, in two separate sets", () => {
    expect(run("AddSkillCount,5,(Ex(p(0,0)));AddSkillCount,5,2")).toBeNaN();
    run("AddSkillCountUnit,5,10,EUnitContext_Other");
    const read = () => ["GetSkillCount,5", "GetSkillCountUnit,5,EUnitContext_Other"].map((text) => run(text));
    expect(run("AddSkillCount,5,1", [3])).toEqual(Number.NaN);
    expect(read()).toEqual([3, 10]);
    expect(run("ClearSkillCount,5")).toBe(0);
    expect(run("ClearSkillCountUnit,5,EUnitContext_Other")).toBe(0);
    expect(read()).toEqual([0, 0]);
  });

  it("are -1 without a counter or a unit", () => {
    context._dest_unit_id = 0;
    const scripts = [
      "GetSkillCount,-1",
      "AddSkillCount,5,1,EUnitContext_Other",
      "GetNum,5,EUnitContext_Other",
    ];
    expect(scripts.map((script) => run(script))).toEqual([-1, -1, -1]);
  });
});

describe("Random", () => {
  it("draws only if its number is used, never as a statement", () => {
    const drawn = new GameRandom(random._rand_seed).RandRange(1, 100);
    const seed = random._rand_seed;
    expect(run("Random,1,100")).toBe(0);
    expect(run("IfElse(CheckTargetIsBoss),(),(Random,1,100)")).toBe(0);
    expect(random._rand_seed).toBe(seed);
    expect(run("Ex((Random,1,100)+0)")).toBe(drawn);
  });
});

describe("conditions", () => {
  it.each([
    ["Cmp,p(2,0),==,8192", [0, 0, 8192], true],
    ["Cmp,p(2,0),!=,8192", [0, 0, 8192], false],
    ["Cmp,1,<,1", null, false],
    ["Cmp,1,<=,1", null, true],
    ["Cmp,1,<,2;Cmp,2,<,1", null, false],
    ["Cmp,p(0,0),==,1|Cmp,p(0,0),==,2", [2], true],
    ["Cmp,1,==,1&Cmp,p(0,0),==,1|Cmp,p(0,0),==,2", [2], true],
    ["Cmp,1,==,1&Cmp,p(0,0),==,1|Cmp,p(0,0),==,2", [3], false],
  ])("%s with %j is %s", (script, params, result) => {
    expect(isConditionMet(script, params)).toBe(result);
  });

  it("check the states of the unit that the script names", () => {
    units[1]._unit_states.push({ _state_sid: 9 } as SkillState, { _state_sid: 9 } as SkillState);
    const both = ["EUnitContext_Self", "EUnitContext_Other"];
    const ask = (script: string) => both.map((who) => isConditionMet(`${script},${who}`));
    expect(ask("CheckState,9,1")).toEqual([false, true]);
    expect(ask("CheckState,9,3")).toEqual([false, false]);
    expect(ask("CheckNotState,9")).toEqual([true, false]);
  });
});

describe("control flow", () => {
  it("runs one of two groups, and returns its last result", () => {
    const script = "IfElse(CheckTargetIsBoss),(SetNum,1,5&Ex(2)),(Ex(1))";
    expect(run(script, null, units[1])).toBe(2);
    expect(run(script)).toBe(1);
    expect(units.map((unit) => unit._props.NumberStorage.get(1))).toEqual([undefined, 5]);
    expect(run("IfElse(Cmp,1,==,1),()")).toBe(0);
    expect(run("IfElse(Cmp,1,==,2),(Ex(3))")).toBe(0);
    expect(run("CondAction(Cmp,1,==,1),(Ex(3)&Ex(4))")).toBe(4);
    expect(run("CondAction(Cmp,1,==,2),(Ex(3))")).toBe(0);
  });

  it("continues after arguments that an action doesn't read", () => {
    expect(run("IfElse(Cmp,1,==,1),(SetNum,1,5,EUnitContext_Self,7&Ex(2)),(Ex(1))")).toBe(2);
  });
});

describe("a mistake", () => {
  it.each<[script: string, ...lines: string[]]>([
    ["Unknown,1"],
    ["p(x,1)"],
    ["p(1,0"],
    ["CondAction(Cmp,1,<,2),()"],
    ["IfElse(What,1),(Ex(1))", "!!!1 skill config error:"],
    ["IfElse(Cmp,1,<,2),(Unknown,3)", "!!!2 skill config error:"],
    ["IfElse(Cmp,1,<,2),(Ex(1)),(IfElse(),())", "!!!1 skill config error:"],
  ])("in %s only skips that statement, and is logged if it is hard to find", (script, ...lines) => {
    expect(parseActions(`SetNum,1,2;${script};GetNum,1;`)).toHaveLength(2);
    expect(errorLog.mock.calls.map((call: unknown[]) => call.slice(0, 3))).toEqual(
      lines.map((line) => ["[Fight]", line, script]),
    );
  });

  it("in an argument uses its default value, and doesn't shift the others", () => {
    run("SetNum,(Unknown,1,2),6");
    expect(units[0]._props.NumberStorage.get(0)).toBe(6);
    expect(errorLog).toHaveBeenCalledTimes(1);
  });
});

it("reads every script in the game's tables without errors", () => {
  const { SkillDataConfigData, StateDataConfigData } = loadTablesFromFolder() as unknown as Record<
    string,
    Record<string, string>[]
  >;
  const count = (rows: Record<string, string>[], columns: string[], parse: (script: string) => unknown[]) => {
    for (const script of new Set(columns.flatMap((column) => rows.map((row) => String(row[column] ?? ""))))) {
      const pieces = script.split(";").filter((piece) => piece !== "");
      expect(parse(script).length, script).toBe(pieces.length);
    }
  };
  count(SkillDataConfigData, ["AttackerConditions", "TargetCondition"], parseConditions);
  const actions = ["AttackActions", "TargetAction", "AttackEndAction", "CloseActions", "AddOnDamage"];
  count(SkillDataConfigData, actions, parseActions);
  count(StateDataConfigData, ["Effects", "RoundActions"], parseActions);
  expect(errorLog).not.toHaveBeenCalled();
  expect(parseNumbers("4.5,(Ex(2)),-1").map((number) => number.getValue(units[0], context, null))).toEqual([
    4.5, 2, -1,
  ]);
});
