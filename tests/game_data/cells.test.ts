import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, it } from "vitest";
import { loadTablesFromFolder } from "#server/load_tables";

const assets = new URL("../../assets/", import.meta.url);

interface Cell {
  /** Table, row and column of the cell. */
  place: string;
  value: unknown;
}

/** All cells, by table and column. */
const tables = new Map<string, Map<string, Cell[]>>();
for (const [table, rows] of Object.entries(loadTablesFromFolder() as Record<string, object[]>)) {
  // The steps of the tutorial have no columns.
  if (!Array.isArray(rows) || table === "GuideConfigData") continue;
  const columns = new Map<string, Cell[]>(Object.keys(rows[0]).map((column) => [column, []]));
  for (const row of rows) {
    const [id] = Object.values(row);
    for (const [column, value] of Object.entries(row))
      columns.get(column)?.push({ place: `${table}, row ${id}, column ${column}`, value });
  }
  tables.set(table, columns);
}

/** Whether a value has a type, by its name in `table_columns.ts`. Columns of other types aren't checked. */
const typeChecks: Record<string, (value: unknown) => boolean> = {
  number: (value) => typeof value === "number",
  string: (value) => typeof value === "string",
  "number[]": (value) => Array.isArray(value) && value.every(typeChecks.number),
  "string[]": (value) => Array.isArray(value) && value.every(typeChecks.string),
};

/** Kinds of texts that a column can hold, from the narrowest to the widest. */
const patterns: [description: string, pattern: RegExp][] = [
  // -1 stands for no items.
  ["items with their counts", /^(-1|1[12]\d{6}[:,]\d+([,;]1[12]\d{6}[:,]\d+)*)$/],
  ["numbers", /^-?[\d.]+(,-?[\d.]+)*$/],
  // Percentages are the same in every language.
  ["the key of a text", /^(i18n_\d+(\(.*\))?(,i18n_\d+)*|\d+%)$/],
  ["a date or the number of a day", /^(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d|\d+)$/],
];

/** Names of all images and figures, by folder. */
const images = new Map<string, Set<string>>();
for (const file of readdirSync(new URL("resources/", assets), { recursive: true })) {
  const path = String(file).replaceAll("\\", "/");
  const [, folder, name] = /^((?:images|animation).*)\/(.+)\./.exec(path) ?? [];
  if (folder) images.set(folder, (images.get(folder) ?? new Set()).add(name));
}

/** Returns all kinds of texts that a column can hold, each with the texts that are of another kind. */
function compareWithKinds(texts: string[]) {
  const byFolder = [...images].map(([folder, names]) => ({
    description: `an image in ${folder}`,
    // Each name may be followed by a colon and the name or number of a part.
    odd: texts.filter((text) => !text.split(",").every((name) => names.has(name.split(":")[0]))),
  }));
  return [
    ...patterns.map(([description, pattern]) => ({
      description,
      odd: texts.filter((text) => !pattern.test(text)),
    })),
    ...byFolder.sort((a, b) => a.odd.length - b.odd.length).slice(0, 1),
  ];
}

/** Returns the texts in a cell. A list of numbers counts as one text. */
function getTexts(value: unknown): string[] {
  const isNumberList = Array.isArray(value) && typeof value[0] === "number";
  const entries = isNumberList ? [value.join()] : [value].flat();
  return entries.filter((entry) => typeof entry === "string" && entry !== "") as string[];
}

/** Whether so few entries are odd that they are probably mistakes. */
const areRare = (odd: unknown[], all: unknown[]) => odd.length <= all.length / 5;

describe("a cell of the tables", () => {
  it("has the type that table_columns.ts declares for its column", () => {
    const declarations = readFileSync(new URL("scripts/game_data/tables/table_columns.ts", assets), "utf8");
    const faults: string[] = [];
    for (const [, table, row] of declarations.matchAll(/^ {2}(\w+): \{([^}]*?)\};?$/gm)) {
      for (const [, column, type] of row.matchAll(/(\w+): ([^;]+)/g)) {
        const isOfType = typeChecks[type.trim()] ?? (() => true);
        for (const { place, value } of tables.get(table)?.get(column) ?? [])
          if (!isOfType(value)) faults.push(`${place}: ${JSON.stringify(value)} must be a ${type}`);
      }
    }
    expect(faults).toEqual([]);
  });

  it("holds the same kind of text as the other rows", () => {
    const faults = [...tables.values()].flatMap((columns) =>
      [...columns.values()].flatMap((cells) => {
        const entries = cells.flatMap(({ place, value }) => getTexts(value).map((text) => ({ place, text })));
        const texts = [...new Set(entries.map(({ text }) => text))];
        for (const { description, odd } of compareWithKinds(texts)) {
          const found = entries.filter(({ text }) => odd.includes(text));
          if (!areRare(odd, texts) || !areRare(found, entries)) continue;
          const example = texts.find((text) => !odd.includes(text));
          return found.map(
            ({ place, text }) => `${place}: "${text}" must be ${description}, such as "${example}"`,
          );
        }
        return [];
      }),
    );
    expect(faults).toEqual([]);
  });
});
