import { readdirSync, readFileSync } from "node:fs";
import { resolve } from "node:path";
import { expect, it } from "vitest";

const FOLDER = "assets/resources/ClientConfig/";
const TYPES_PATH = "assets/scripts/game_data/tables/table_columns.ts";

/** Returns the type of a column with these values. Objects and empty lists count as "object". */
function getType(values: unknown[]): string {
  const lists = values.filter(Array.isArray);
  const types = new Set<string>(values.filter((value) => !Array.isArray(value)).map((value) => typeof value));
  if (lists.length > 0) types.add(`${getType(lists.flat()).replace(/.* .*/, "($&)")}[]`);
  return [...types].sort().join(" | ") || "object";
}

/** Returns the type of a table's rows. */
function getRowType(table: string) {
  const [columns, ...rows]: unknown[][] = JSON.parse(readFileSync(`${FOLDER}${table}.json`, "utf8"));
  const special = `SpecialColumns["${table}"]`;
  if (!Array.isArray(columns)) return special;
  const lines = columns.map((column, index) => {
    const type = getType(rows.map((row) => row[index]));
    return `    ${column}: ${type.includes("object") ? `${special}["${column}"]` : type};\n`;
  });
  return `{\n${lines.join("")}  }`;
}

it("the types of the data tables are up to date", async () => {
  // The `i18` files belong to a language.
  const tables = readdirSync(FOLDER).flatMap((file) => /^(?!i18)(\w+)\.json$/.exec(file)?.[1] ?? []);
  const types = tables.sort().map((table) => `  ${table}: ${getRowType(table)};\n`);
  await expect(
    `import type { SpecialColumns } from "./table_rows";

/** Columns of the data tables. \`npx vitest run tests/game_data -u\` generates this file from them. */
export interface TableRows {
${types.join("")}}
`,
    "A table has other columns or types of values than before. If you meant to change them, run " +
      "`npx vitest run tests/game_data -u`, which renews their types.",
  ).toMatchFileSnapshot(resolve(TYPES_PATH));
});
