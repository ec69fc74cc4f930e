import { describe, expect, it, vi } from "vitest";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad, rebuildAccessors, registerAccessor } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { loadTablesFromFolder } from "#server/load_tables";

const tables = loadTablesFromFolder();
const loaded = structuredClone(tables);
rebuildAccessors(tables);

describe("ConfigLoad", () => {
  it("doesn't change the loaded rows, because their checksums are compared after each fight", () => {
    expect(tables).toEqual(loaded);
  });

  it("builds empty accessors without tables, and uses those that other folders register", () => {
    const error = vi.spyOn(Log, "e").mockImplementation(() => {});
    registerAccessor("MailConfigData", () => "registered" as never);
    rebuildAccessors({});
    expect(ConfigLoad.MailConfigData).toBe("registered");
    expect(ConfigLoad.TaskConfigData.getAllDailyTask()).toEqual({});
    expect(ConfigLoad.GVGMapData.getMaxX()).toBe(0);
    expect(ConfigLoad.ProficiencyConfigData.getNodeLayers(1, 1)).toEqual([]);
    rebuildAccessors(tables);
    error.mockRestore();
  });

  it("indexes two tables by a column other than the ID", () => {
    expect(ConfigLoad.GVGWarIdShowConfigData.getOne(3)?.WarId).toBe(3);
    expect(ConfigLoad.GVGCityRandomConfigData.getOne(2)?.MapId).toBe(2);
  });
});

describe("the player's properties", () => {
  it("rise with each level, and so does their price in coins", () => {
    const { MainPlayerData } = ConfigLoad;
    expect([1, 2, 11].map((level) => MainPlayerData.getPropValue("AttackProp", level))).toEqual([10, 14, 50]);
    expect([1, 2, 10].map((level) => MainPlayerData.getPropExpend("AttackProp", level))).toEqual([3, 8, 95]);
  });

  it("have levels if the hall shows them", () => {
    const upgraded = Object.keys(GameDataConst.FightBaseProp).filter(
      (name) => GameDataConst.FightBaseProp[name].show,
    );
    expect(upgraded).toHaveLength(8);
    for (const name of upgraded) expect(ConfigLoad.MainPlayerData.getPropMaxLevel(name)).toBeGreaterThan(0);
    expect(ConfigLoad.MainPlayerData.getPropMaxLevel("MissProp")).toBe(0);
  });
});

describe("stars", () => {
  const { GloopPromoteConfigData: stars } = ConfigLoad;

  it("cost items and fragments", () => {
    expect(stars.getItemConsume("SS", 4)).toEqual([[11012002, 50]]);
    expect(stars.getFragmentConsume("SS", 4)).toBe(5);
    expect(stars.getMaxLevel("SS", 4)).toBe(180);
    expect(stars.getMaxStar("SS")).toBe(9);
    expect(stars.getMaxStar("A")).toBe(0);
    expect(stars.getOneByQualityAndStar("A", 1)).toBeUndefined();
    expect(stars.getItemConsume("A", 1)).toEqual([]);
  });

  it("raise the gloop's own skill, then unlock the extra ones, which keep their levels", () => {
    expect([2, 3].map((star) => stars.getSkillLevel("SS", star))).toEqual([0, 2]);
    expect([3, 5, 8].map((star) => stars.getExtraSkillRealIds("SS", star, [913202, 913402]))).toEqual([
      [],
      [913202002],
      [913202003, 913402002],
    ]);
  });

  it("count the extra skills of an SSS gloop after its passive one", () => {
    expect(stars.getPassiveSkillLevels("SSS", 3)).toEqual([2]);
    expect(stars.getPassiveSkillLevels("SS", 3)).toEqual([]);
    expect(stars.getExtraSkillLevel("SSS", 5, 2)).toBe(2);
    expect(stars.getExtraSkillLevel("SS", 5, 1)).toBe(2);
    expect([0, 1, 2, 4].map((skill) => stars.getSkillAllLevels("SSS", skill))).toEqual([
      [1, 2],
      [1, 2],
      [1, 2, 3],
      [],
    ]);
    expect([1, 2].map((level) => stars.getPassiveSkillLevelUnlockStar("SSS", 1, level))).toEqual([0, 3]);
    expect(stars.getExtraSkillLevelUnlockStar("SSS", 3, 2)).toBe(8);
  });

  it("never unlock a skill without a star", () => {
    expect(stars.getSkillLevelUnlockStar("SS", 3)).toBe(999);
    expect(stars.getExtraSkillLevelUnlockStar("A", 1, 1)).toBe(999);
  });
});

describe("growth trees", () => {
  const { ProficiencyConfigData: talents, GuildScieneConfigData: techniques } = ConfigLoad;

  it("have a variant for older servers", () => {
    expect(talents.getFirstNode(1, 1)).toBe(1011);
    expect(talents.getFirstNode(2, 1)).toBe(2011);
    expect(talents.getFirstNode(2, 2)).toBe(12011);
    expect(talents.getFirstNodeById(1211, 1)).toBe(1011);
    expect(techniques.getFirstNode(1)).toBe(1011);
  });

  it("consist of layers, beginning with the root", () => {
    const layers = talents.getNodeLayers(1, 1);
    expect(layers.slice(0, 3)).toEqual([[1011], [1021, 1022], [1031, 1032, 1033]]);
    expect(layers.length).toBe(44);
    expect(layers.flat().length).toBe(102);
    expect(talents.getNodeChildren(1, 1)[1011]).toEqual([1021, 1022]);
    expect(talents.getNodeChildren(1, 1)[layers.at(-1)?.[0] ?? 0]).toEqual([]);
  });

  it("describe the effect of a stage", () => {
    expect(talents.getAttrName(1021)).toBe("HpProp");
    expect(talents.getDescWithoutValue(1021, 3)).toEqual(["i18n_120", "i18n_1039"]);
    expect(talents.getDescValue(1021, 3)).toEqual(["+15.36%", "+15.36%"]);
    expect(talents.getDesc(1011, 0)).toBe("i18n_17 +0%");
    expect(talents.getDesc(1072, 2)).toBe("i18n_1053 +i18n_746(2)");
    expect(talents.getDesc(1, 1)).toBe("");
    expect(techniques.getColoredDesc(1011, 2, true)).toMatch(/^i18n_17 <color=#\w{6}>\+10%<\/color>$/);
  });
});

describe("tasks", () => {
  const { TaskConfigData: tasks } = ConfigLoad;

  it("take their type from their pool", () => {
    expect(tasks.isDailyTask("51001001")).toBe(true);
    expect(tasks.isMainTask(51010001)).toBe(true);
    expect(tasks.isMainTask(51001001)).toBe(false);
    expect(tasks.getTaskType(1)).toBeUndefined();
    expect(tasks.isTaskType(1, 3)).toBe(false);
    expect(tasks.getTaskActId(1)).toBe(0);
    expect(Object.values(tasks.getAllDailyTask()).every((task) => tasks.isDailyTask(task.ID))).toBe(true);
  });

  it("belong to the days of their event", () => {
    const pools = [1, 7].map(
      (day) => new Set(tasks.getSevenWelfareTaskByIndex(20, day).map((task) => task.poolId)),
    );
    expect(pools).toEqual([new Set([33]), new Set([39])]);
    expect(tasks.getSevenWelfareTaskByIndex(1, 8)).toEqual([]);
    expect(tasks.getSevenWelfareTaskByIndex(99, 1)).toEqual([]);
    const [task] = tasks.getSevenWelfareTaskByIndex(20, 1);
    expect(tasks.getTaskActId(task.ID)).toBe(20);
    expect(tasks.isSevenWelfareTask(task.ID)).toBe(true);
    expect(ConfigLoad.SevenTaskConfigData.getCfgsById(20)?.map((row) => row.ID)).toEqual([
      8, 9, 10, 11, 12, 13, 14,
    ]);
  });

  it("are listed by pool and by part of an event", () => {
    expect(Object.keys(tasks.getTasksByType(6))).toEqual(["12", "13"]);
    expect(Object.values(tasks.getBattlepassTask()).every((task) => tasks.isBattlepassTask(task.ID))).toBe(
      true,
    );
    const parts = [3, 13, 3].map(
      (part) => new Set(tasks.getCelebrationTaskList(part).map((task) => task.actChildId)),
    );
    expect(parts).toEqual([new Set([3]), new Set([13]), new Set([3])]);
  });
});

it("the guild war's map has its capital in the middle", () => {
  const { GVGMapData, GVGMapRelationConfigData } = ConfigLoad;
  expect(GVGMapData.getMaxX()).toBe(38);
  expect(GVGMapData.getMaxY()).toBe(32);
  const capital = GVGMapData.getOne(GVGMapRelationConfigData.getOne(1)?.Type ?? 0);
  expect(capital).toMatchObject({ x: 19, y: 16, uuid: GVGMapData.getCenterUuid() });
});
