import { afterEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { FightConfigData } from "#scripts/battle/definitions/fight_config_data";
import { EEventType, ESkillStateType, EUnitType, getEnumValue } from "#scripts/battle/definitions/skill_enum";
import { FightLog } from "#scripts/battle/field/fight_log";
import { GameRandom } from "#scripts/battle/field/game_random";

describe("the fight's random numbers", () => {
  const draw = (random: GameRandom, count: number) =>
    Array.from({ length: count }, () => random.RandRange(1, 100_000));

  it("are the same for the same seed, even if a fight continues from a later seed", () => {
    const random = new GameRandom(4_000_000_000);
    const numbers = draw(random, 20);
    expect(draw(new GameRandom(4_000_000_000), 20)).toEqual(numbers);
    expect(draw(new GameRandom(random._rand_seed), 20)).toEqual(draw(random, 20));
    expect(draw(new GameRandom(1), 20)).not.toEqual(draw(new GameRandom(2), 20));
  });

  it("include both limits, and are evenly distributed", () => {
    const random = new GameRandom(7);
    const counts = [0, 0, 0, 0, 0];
    for (let i = 0; i < 50_000; i++) counts[random.RandRange(-2, 2) + 2]++;
    for (const count of counts) expect(count).toBeGreaterThan(9500);
    expect(random.RandRange(5, 5)).toBe(5);
    expect(random.RandRange(0, 0)).toBe(0);
  });
});

it("enum members are found by their names in the tables, and by nothing else", () => {
  expect(getEnumValue(EUnitType, "EUnitType_All")).toBe(255);
  expect(getEnumValue(ESkillStateType, "ESkillStateType_All")).toBe(2147483647);
  expect(getEnumValue(EEventType, "EEventType_Max")).toBe(64);
  for (const name of ["EUnitType_Water", "", "1", "toString"]) {
    expect(getEnumValue(EUnitType, name)).toBeUndefined();
  }
});

it("a table is indexed by ID, with converted rows, where a later row replaces an earlier one", () => {
  class Doubled extends FightConfigData<{ ID: number; value: number }> {
    protected override parseConfig(row: { ID: number; value: number }) {
      return { ...row, value: row.value * 2 };
    }
  }
  const rows = [1, 2, 1].map((ID, value) => ({ ID, value }));
  const table = new Doubled(rows);
  expect(table.getDataById(1)?.value).toBe(4);
  expect(table.getDataById(2)?.value).toBe(2);
  expect(table.getDataById(3)).toBeUndefined();
  expect(table.cfgs.length).toBe(3);
  expect(new Doubled().cfgs.length).toBe(0);
});

describe("the fight log", () => {
  afterEach(() => {
    FightLog.enableLog(false);
    vi.restoreAllMocks();
  });

  it("writes lines with a time, but only when it is enabled", () => {
    const log = vi.spyOn(console, "log").mockImplementation(() => {});
    const time = installFakeClock(new Date(2026, 0, 2, 9, 5, 3, 7).getTime());
    FightLog.d("silent");
    FightLog.enableLog(true);
    FightLog.d("recoverHp:", 5);
    time.restore();
    expect(log.mock.calls).toEqual([["【09:05:03:007】", "[Fight]", "recoverHp:", 5]]);
  });
});
