import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, it } from "vitest";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { EVERYBODY, readPlaces } from "#scripts/game_data/tables/places";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { loadTablesFromFolder } from "#server/load_tables";
import { references } from "./table_rules";

const folder = new URL("../../assets/resources/ClientConfig/", import.meta.url);
const read = (file: string) => readFileSync(new URL(file, folder), "utf8");
const source = (file: string) =>
  readFileSync(new URL(`../../assets/scripts/game_data/${file}`, import.meta.url), "utf8");

type Row = Record<string, unknown>;
const tables = loadTablesFromFolder() as Record<string, Row[]>;
const texts = readdirSync(folder)
  .filter((file) => file.endsWith(".tsv"))
  .flatMap((file) => read(file).trimEnd().split("\n").slice(1))
  .map((line) => line.split("\t"));
const textKeys = new Set(texts.map(([key]) => key));

function columnsOf(places: string): [table: string, column: string][] {
  if (places === "*") return Object.keys(tables).map((table) => [table, "*"]);
  return places.split(" ").map((place) => place.split(".") as [string, string]);
}

/** Every name that looks like `looks` and does not exist. */
function gaps(what: string, exists: Set<string>, looks: RegExp, where: string): string[] {
  const found: string[] = [];
  for (const [table, column] of columnsOf(where)) {
    for (const row of [tables[table]].flat()) {
      if (column !== "*" && !(column in row)) throw new Error(`${table} has no column ${column}`);
      for (const [name] of JSON.stringify(column === "*" ? row : row[column]).matchAll(looks)) {
        if (!exists.has(name)) found.push(`${table} ${row.ID}: no ${what} ${name}`);
      }
    }
  }
  return found;
}

function valuesOf(places: string): Set<string> {
  return new Set(
    columnsOf(places).flatMap(([table, column]) => tables[table].map((row) => String(row[column]))),
  );
}

describe("the data tables", () => {
  it("have whole rows, and each id once", () => {
    const faults = readdirSync(folder).filter((file) => {
      if (!file.endsWith(".json")) return false;
      const [columns, ...rows] = [JSON.parse(read(file))].flat();
      if (!Array.isArray(columns)) return false;
      const ids = new Set(rows.map((row) => row[0]));
      return (
        new Set(columns).size < columns.length ||
        rows.some((row) => row.length !== columns.length) ||
        (columns[0] === "ID" && ids.size < rows.length)
      );
    });
    expect(faults).toEqual([]);
  });

  it("have the columns that their row types name", () => {
    const types = source("tables/table_rows.ts").matchAll(/^ {2}(\w+): \{([^}]*?)\};?$/gm);
    const named = new Map(
      [...types].map(([, table, body]) => [table, [...body.matchAll(/(\w+):/g)].map(([, column]) => column)]),
    );
    for (const [table, [row]] of Object.entries(tables).filter(([, rows]) => Array.isArray(rows))) {
      if (table !== "GuideConfigData") expect(named.get(table), table).toEqual(Object.keys(row));
    }
  });

  it("name only texts and properties that exist", () => {
    const properties = new Set(Object.keys(GameDataConst.FightBaseProp));
    expect(gaps("text", textKeys, /i18n_\d+/g, "*")).toEqual([]);
    expect(gaps("property", properties, /[A-Z]\w*Prop(?=:)/g, "*")).toEqual([]);
  });

  it("name only things that exist", () => {
    const found = references.flatMap(({ what, exists, looks, where }) =>
      gaps(what, valuesOf(exists), looks, where),
    );
    expect(found).toEqual([]);
  });

  it.each([
    ["ArenaRewardData", "rankLevel"],
    ["ChampionRewardsConfigData", "DanId"],
    ["MineFightRewardsConfigData", "DanId"],
    ["UltimateAdventurerRewardConfigData", "ActId"],
  ])("%s has a prize for whoever is last, however many compete", (table, league) => {
    const lastRows = new Map(tables[table].map((row) => [row[league], row]));
    const lastPlace = ({ rankEnd, Ranking }: Row) => rankEnd ?? readPlaces(String(Ranking)).last;
    expect(new Set([...lastRows.values()].map(lastPlace))).toEqual(new Set([EVERYBODY]));
  });

  it("give every box in the bag its contents", () => {
    const boxes = valuesOf("BoxConfigData.ID");
    const items = tables.ItemConfigData as unknown as TableRow<"ItemConfigData">[];
    expect(items.filter((item) => item.itemType === 2 && !boxes.has(String(item.ID)))).toEqual([]);
  });

  it("hold each skill at every level that can be reached", () => {
    const skills = valuesOf("SkillDataConfigData.ID");
    const books = tables.SkillConfigData as unknown as TableRow<"SkillConfigData">[];
    const gloops = tables.GloopHandBookData as unknown as TableRow<"GloopHandBookData">[];
    const stars = tables.GloopPromoteConfigData as unknown as TableRow<"GloopPromoteConfigData">[];
    const reached = books.flatMap((book) =>
      Array.from({ length: book.MaxLevel }, (_, i) => book.GroupID * 1000 + i + 1),
    );
    for (const gloop of gloops) {
      for (const star of stars.filter(({ quality }) => quality === gloop.quality)) {
        if (gloop.selfbreakSkillID && star.skillLevel)
          reached.push(gloop.selfbreakSkillID * 1000 + star.skillLevel);
        const extra = gloop.selfextraSkillID[star.extraIndex - 1];
        if (extra) reached.push(extra * 1000 + star.extraLevel);
      }
    }
    expect(reached.filter((skill) => !skills.has(String(skill)))).toEqual([]);
  });
});

describe("the texts", () => {
  it("stand once, in four languages", () => {
    expect(texts.filter((cells) => cells.length !== 5)).toEqual([]);
    expect(textKeys.size).toBe(texts.length);
  });

  it("say the same numbers in every language, and leave the same places for others", () => {
    const numbersIn = (text: string) => {
      const plain = text
        .replace(/i18n_\d+|<[^>]*>|(?<=\d)[.,](?=\d{3}\b)/g, "")
        .replace(/(?<=\d),(?=\d)/g, ".");
      const numbers = plain.match(/%s|\d+%|\d+\.\d+|\d{2,}/g) ?? [];
      // Small ones may be words, and Chinese has signs for these.
      return numbers.filter((number) => number !== "10" && number !== "10000").sort();
    };
    const differing = texts.filter(
      ([, ...languages]) => new Set(languages.map((text) => numbersIn(text).join())).size > 1,
    );
    expect(differing).toEqual([]);
  });

  it("say of each skill how hard and how often it hits, how many, and with which luck", () => {
    const english = new Map(texts.map(([key, text]) => [key, text]));
    const skills = tables.SkillDataConfigData as unknown as TableRow<"SkillDataConfigData">[];
    const described = skills.filter(({ SkillInfo }) => SkillInfo);
    expect(described.length).toBeGreaterThan(2000);
    const untrue = described.filter((skill) => {
      const text = english.get(skill.SkillInfo) ?? "";
      const actions = `${skill.AttackActions};${skill.TargetAction}`;
      const says = (pattern: RegExp, truth: number) =>
        [undefined, String(Math.round(truth))].includes(text.match(pattern)?.[1]);
      // Luck is compared with a number from 1 to 100.
      const chances = [...text.matchAll(/(\d+)% chance/g)].map(([, chance]) => `,${Number(chance) + 1}`);
      return !(
        says(/(?:Deals|for) (\d+)% attack (?:damage|each)/, 100 * skill.Damage) &&
        says(/up to (\d+) foes/, skill.TargetMax) &&
        says(/(\d+) times for/, skill.DamageTimes) &&
        chances.every((chance) => actions.includes(chance))
      );
    });
    expect(untrue.map(({ ID }) => ID)).toEqual([]);
  });

  it("hold the names of qualities and properties", () => {
    const keys = JSON.stringify(GameDataConst).match(/i18n_\d+/g) ?? [];
    expect(keys.filter((key) => !textKeys.has(key))).toEqual([]);
  });
});
