import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, it } from "vitest";
import * as fightWords from "#scripts/battle/definitions/fight_enum";
import * as skillWords from "#scripts/battle/definitions/skill_enum";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { LAST_RANK, parseRankRange } from "#scripts/game_data/tables/rank_ranges";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { loadTablesFromFolder } from "#server/load_tables";
import { references } from "./table_rules";

const resources = new URL("../../assets/resources/", import.meta.url);
const folder = new URL("ClientConfig/", resources);
const read = (file: string) => readFileSync(new URL(file, folder), "utf8");

type Row = Record<string, unknown>;
const tables = loadTablesFromFolder() as Record<string, Row[]>;
const texts = readdirSync(folder)
  .filter((file) => file.endsWith(".tsv"))
  .flatMap((file) => read(file).trimEnd().split("\n").slice(1))
  .map((line) => line.split("\t"));
const textKeys = new Set(texts.map(([key]) => key));

/** A negative price, chance, duration, strength or number of items. */
const NEGATIVE_VALUE =
  /"\w*(?:[Pp]rice|[Ww]eight|[Cc]ost|RunTime|RestTime|Power)":-[^,]+|\b1[12]\d{6}[:,]-\d+/g;

/** Items whose count can't be read because of a typo. */
const UNREADABLE_ITEMS = /"1[12]\d{6}:(?!\d+(?:,\d+:\d+)*")[^"]*"/g;

function parseColumns(columnList: string): [table: string, column: string][] {
  if (columnList === "*") return Object.keys(tables).map((table) => [table, "*"]);
  return columnList.split(" ").map((column) => column.split(".") as [string, string]);
}

function getDuplicates(names: unknown[]) {
  const seen = new Set();
  return names.filter((name) => {
    const isDuplicate = seen.has(name);
    seen.add(name);
    return isDuplicate;
  });
}

/** Describes where a fault is: table, row and column. */
const describeCell = (table: string, row: Row, value: string) =>
  `${table}, row ${row.ID}, column ${Object.keys(row).find((column) => JSON.stringify(row[column]).includes(value))}`;

/** Returns a message for each name that matches `pattern` but doesn't exist. */
function getMissingNames(description: string, exists: Set<string>, pattern: RegExp, where: string): string[] {
  const found: string[] = [];
  for (const [table, column] of parseColumns(where)) {
    for (const row of [tables[table]].flat()) {
      if (column !== "*" && !(column in row)) throw new Error(`${table} has no column ${column}`);
      for (const [name] of JSON.stringify(column === "*" ? row : row[column]).matchAll(pattern)) {
        if (!exists.has(name))
          found.push(`${describeCell(table, row, name)}: ${description} ${name} does not exist`);
      }
    }
  }
  return found;
}

function getValues(columnList: string): Set<string> {
  return new Set(
    parseColumns(columnList).flatMap(([table, column]) => tables[table].map((row) => String(row[column]))),
  );
}

describe("the data tables", () => {
  it("have complete rows, and unique IDs", () => {
    const faults = readdirSync(folder).flatMap((file) => {
      if (!file.endsWith(".json")) return [];
      const [columns, ...rows] = [JSON.parse(read(file))].flat();
      if (!Array.isArray(columns)) return [];
      return [
        ...getDuplicates(columns).map((column) => `${file}: duplicate column ${column}`),
        ...getDuplicates(columns[0] === "ID" ? rows.map(([id]) => id) : []).map(
          (id) => `${file}: duplicate ID ${id}`,
        ),
        ...rows
          .filter((row) => row.length !== columns.length)
          .map((row) => `${file}, row ${row[0]}: ${row.length} cells, but ${columns.length} columns`),
      ];
    });
    expect(faults).toEqual([]);
  });

  it("only use texts, properties and battle terms that exist", () => {
    const properties = new Set(Object.keys(GameDataConst.FightBaseProp));
    const words = new Set(Object.values({ ...fightWords, ...skillWords }).flatMap(Object.keys));
    expect(getMissingNames("battle constant", words, /\bE[A-Z]\w+_\w+/g, "*")).toEqual([]);
    expect(getMissingNames("text", textKeys, /i18n_\d+/g, "*")).toEqual([]);
    expect(getMissingNames("property", properties, /[A-Z]\w*Prop(?=:)/g, "*")).toEqual([]);
  });

  it("only refer to things that exist", () => {
    const found = references.flatMap(({ description, definedIn, pattern, usedIn }) =>
      getMissingNames(description, getValues(definedIn), pattern, usedIn),
    );
    expect(found).toEqual([]);
  });

  it("have an image for everything that they show", () => {
    const files = readdirSync(resources, { recursive: true }).map(String);
    const imagePaths = new Set(files.map((file) => file.replaceAll("\\", "/").replace(/\.\w+$/, "")));
    expect(getMissingNames("image", imagePaths, /(?:images|animation)\/[^"]+/g, "*")).toEqual([]);
    const shownColumns: [table: string, path: string, name: (row: Row) => unknown][] = [
      ["ItemConfigData", "images/item", ({ ID, itemIcon }) => itemIcon || `item_${ID}`],
      ["BoxConfigData", "images/item", ({ ID }) => `item_${ID}`],
      ["GloopHandBookData", "images/hall/decorate", ({ ID }) => ID],
      ["GloopHandBookData", "images/skill", ({ selfSkill }) => selfSkill],
      ["DecorationConfigData", "images/hall/decorate", ({ ID }) => ID],
      ["ActivityConfigData", "images/hall/activity/bannerlist", ({ BannerCDN }) => BannerCDN],
    ];
    const missing = shownColumns.flatMap(([table, path, name]) =>
      tables[table]
        .filter((row) => !imagePaths.has(`${path}/${name(row)}`))
        .map((row) => `${table}, row ${row.ID}: image ${path}/${name(row)} does not exist`),
    );
    expect(missing).toEqual([]);
  });

  it("have no negative prices, no unreadable counts, and nothing that ends before it begins", () => {
    const isAscending = (dates: string[]) => dates.every((date, i) => i === 0 || dates[i - 1] <= date);
    const faults = Object.entries(tables).flatMap(([table, rows]) =>
      [rows].flat().flatMap((row) => {
        const cells = JSON.stringify(row);
        const dates = cells.match(/\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/g) ?? [];
        return [
          ...(cells.match(NEGATIVE_VALUE) ?? []).map(
            (cell) => `${table}, row ${row.ID}: ${cell} is negative`,
          ),
          ...(cells.match(UNREADABLE_ITEMS) ?? []).map(
            (cell) => `${table}, row ${row.ID}: invalid items ${cell}`,
          ),
          ...(isAscending(dates) ? [] : [`${table}, row ${row.ID}: the end date is before the start date`]),
        ];
      }),
    );
    expect(faults).toEqual([]);
  });

  it("let gloops protect the one in front, because supporters are never attacked", () => {
    const { SkillDataConfigData: skills, StateDataConfigData: states } = tables;
    const protects = /RegDmgHandler|DecreasedDmgProp|AddHP/;
    const shields = states.filter((row) => protects.test(`${row.Effects} ${row.RoundActions}`));
    const protection = new RegExp(`AddHP|AddState,0,(${shields.map(({ ID }) => ID).join("|")}),`);
    const selfish = skills.filter(({ ID, AttackActions }) => {
      const isOfGloop = Number(ID) >= 913001001 && Number(ID) < 913500000;
      const skillActions = String(AttackActions).split(";");
      return (
        isOfGloop &&
        skillActions.some((gift) => protection.test(gift) && !gift.includes("EUnitContext_SelfPlayer"))
      );
    });
    expect(selfish.map(({ ID }) => ID)).toEqual([]);
  });

  it("use consecutive IDs for quests that follow each other", () => {
    const { TaskConfigData: quests, TaskPoolConfigData: pools } = tables;
    const faults = pools
      .filter(({ nextType }) => nextType === "next")
      .flatMap(({ ID }) => {
        const ids = quests.filter(({ poolId }) => poolId === ID).map((quest) => Number(quest.ID));
        return ids.slice(1).flatMap((id, i) => (id === ids[i] + 1 ? [] : [[id, ids[i]]]));
      });
    expect(
      faults.map(([id, before]) => `TaskConfigData: ID ${id} after ${before} must be ${before + 1}`),
    ).toEqual([]);
  });

  it("don't have more prizes in a hero pool than its page has slots", () => {
    const overfullBoards = tables.HeroDrawData.filter(({ ID }) => {
      const prizes = tables.HeroDrawProbData.filter(({ cardPoolId }) => cardPoolId === ID);
      return prizes.length > 10 || prizes.filter(({ special }) => special).length > 4;
    });
    expect(
      overfullBoards.map(
        ({ ID }) => `HeroDrawData, row ${ID}: more than 10 prizes, or more than 4 special ones`,
      ),
    ).toEqual([]);
  });

  it.each([
    ["MineFightRewardsConfigData", "DanId"],
    ["UltimateAdventurerRewardConfigData", "ActId"],
  ])("%s has a prize for the last rank, however many compete", (table, league) => {
    const lastRows = new Map(tables[table].map((row) => [row[league], row]));
    const getLastRank = ({ rankEnd, Ranking }: Row) => rankEnd ?? parseRankRange(String(Ranking)).last;
    expect(new Set([...lastRows.values()].map(getLastRank))).toEqual(new Set([LAST_RANK]));
  });

  it("have contents for every box in the bag", () => {
    const boxes = getValues("BoxConfigData.ID");
    const items = tables.ItemConfigData as unknown as TableRow<"ItemConfigData">[];
    const empty = items.filter((item) => item.itemType === 2 && !boxes.has(String(item.ID)));
    expect(empty.map(({ ID }) => `ItemConfigData, row ${ID}: BoxConfigData has no contents`)).toEqual([]);
  });

  it("contain each skill at every level that can be reached", () => {
    const skills = getValues("SkillDataConfigData.ID");
    const books = tables.SkillConfigData as unknown as TableRow<"SkillConfigData">[];
    const gloops = tables.GloopHandBookData as unknown as TableRow<"GloopHandBookData">[];
    const stars = tables.GloopPromoteConfigData as unknown as TableRow<"GloopPromoteConfigData">[];
    const reachedIds = books.flatMap((book) =>
      Array.from({ length: book.MaxLevel }, (_, i) => book.GroupID * 1000 + i + 1),
    );
    for (const gloop of gloops) {
      for (const star of stars.filter(({ quality }) => quality === gloop.quality)) {
        if (gloop.selfbreakSkillID && star.skillLevel)
          reachedIds.push(gloop.selfbreakSkillID * 1000 + star.skillLevel);
        const extra = gloop.selfextraSkillID[star.extraIndex - 1];
        if (extra) reachedIds.push(extra * 1000 + star.extraLevel);
      }
    }
    expect(reachedIds.filter((skill) => !skills.has(String(skill)))).toEqual([]);
  });
});

describe("the texts", () => {
  it("are unique, and exist in four languages, while further languages may lack some", () => {
    const isComplete = ([, english, ...others]: string[]) =>
      others.length >= 3 && !(english && others.slice(0, 3).includes(""));
    expect(texts.filter((cells) => !isComplete(cells))).toEqual([]);
    expect(getDuplicates(texts.map(([key]) => key))).toEqual([]);
  });

  it("contain the same numbers and placeholders in every language", () => {
    const getNumbers = (text: string) => {
      const plain = text
        .replace(/i18n_\d+|<[^>]*>|(?<=\d)[.,](?=\d{3}\b)/g, "")
        .replace(/(?<=\d),(?=\d)/g, ".");
      const numbers = plain.match(/%s|\d+%|\d+\.\d+|\d{2,}/g) ?? [];
      // Ignore numbers that may be spelled out: small ones, and in Chinese also 10 and 10,000.
      return numbers.filter((number) => number !== "10" && number !== "10000").sort();
    };
    const differing = texts.filter(
      ([, ...languages]) =>
        new Set(languages.filter(Boolean).map((text) => getNumbers(text).join())).size > 1,
    );
    expect(differing).toEqual([]);
  });

  it("state each skill's damage, number of hits and targets, and chances as the tables do", () => {
    const english = new Map(texts.map(([key, text]) => [key, text]));
    const skills = tables.SkillDataConfigData as unknown as TableRow<"SkillDataConfigData">[];
    const described = skills.filter(({ SkillInfo }) => SkillInfo);
    expect(described.length).toBeGreaterThan(2000);
    const untrue = described.filter((skill) => {
      const text = english.get(skill.SkillInfo) ?? "";
      const actions = `${skill.AttackActions};${skill.TargetAction}`;
      const matchesTable = (pattern: RegExp, truth: number) =>
        [undefined, String(Math.round(truth))].includes(text.match(pattern)?.[1]);
      // The tables contain the chance plus 1, because it is compared with a random number from 1 to 100.
      const chances = [...text.matchAll(/(\d+)% chance/g)].map(([, chance]) => `,${Number(chance) + 1}`);
      return !(
        matchesTable(/(?:Deals|for) (\d+)% attack (?:damage|each)/, 100 * skill.Damage) &&
        matchesTable(/up to (\d+) foes/, skill.TargetMax) &&
        matchesTable(/(\d+) times for/, skill.DamageTimes) &&
        chances.every((chance) => actions.includes(chance))
      );
    });
    expect(
      untrue.map(({ ID, SkillInfo }) => `${SkillInfo}: differs from SkillDataConfigData, row ${ID}`),
    ).toEqual([]);
  });

  it("state the same times, rounds and guarantees as the tables", () => {
    const english = new Map(texts.map(([key, text]) => [key, text]));
    const getCell = (table: string, id: unknown, column: string) =>
      tables[table].find(({ ID }) => ID === id)?.[column];
    const formatMinutes = (minutes: number) => (minutes < 60 ? `${minutes} minute` : `${minutes / 60} hour`);
    /** Row IDs in `GlobalConfigData`, by the text that contains their value. */
    const settings = {
      i18n_25: 5008,
      i18n_4389: 123,
      i18n_26000099: 111,
      i18n_26000132: 113,
      i18n_26000134: 8000013,
      i18n_26000135: 12041,
      i18n_31160010: 5021,
    };
    const seeds = tables.FarmSeedConfigData.filter(({ type }) => type === 1);
    const coinBags = tables.BoxConfigData.filter(({ type }) => type === "income_box");
    const statements = [
      ...Object.entries(settings).map(([key, row]) => [key, getCell("GlobalConfigData", row, "Value")]),
      ["i18n_14121", Number(tables.UltimateAdventurerConfigData[0].RankScoreLimit).toLocaleString("en")],
      ["i18n_26000101", Math.max(...tables.HeroDrawProbData.map(({ limit }) => Number(limit)))],
      ...seeds.map(({ ID, fruitID }) => [
        getCell("ItemConfigData", ID, "desc"),
        formatMinutes(Number(getCell("FarmCropConfigData", fruitID, "growTime")) / 60),
      ]),
      ...coinBags.map(({ des, rewards }) => [
        des,
        formatMinutes(Number(getCell("BoxRewardConfigData", (rewards as number[])[0], "fix"))),
      ]),
    ];
    const untrue = statements.filter(
      ([key, truth]) => !new RegExp(`\\b${truth}s?\\b`).test(english.get(`${key}`) ?? ""),
    );
    expect(untrue.map(([key, truth]) => `${key}: must contain "${truth}"`)).toEqual([]);
  });

  it("leave out the Chinese word for unlocking where the client appends it", () => {
    const chinese = new Map(texts.map(([key, , text]) => [key, text]));
    const locks = tables.UnlockSystemData.filter(({ UnlockServerOpen }) => UnlockServerOpen);
    expect(locks.filter(({ Desc }) => chinese.get(`${Desc}`)?.includes("解锁"))).toEqual([]);
  });

  it("contain the names of qualities and properties", () => {
    const keys = JSON.stringify(GameDataConst).match(/i18n_\d+/g) ?? [];
    expect(keys.filter((key) => !textKeys.has(key))).toEqual([]);
  });
});
