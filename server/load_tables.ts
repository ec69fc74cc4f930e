import { readdirSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { convertTables } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { parseTable } from "./parse_table";

const tablesFolder = new URL("../assets/resources/ClientConfig/", import.meta.url);
/**
 * File that declares the type of each table. The server can read it, because it always runs from its source
 * files.
 */
const declarationsFile = new URL("../assets/scripts/game_data/tables/table_columns.ts", import.meta.url);

/**
 * Reads all data tables from the client's files. Throws an error that names the file if a table is missing or
 * damaged, because the game would lack everything that refers to it.
 */
export function loadTablesFromFolder(folder = tablesFolder): LoadedTables {
  const files: Record<string, unknown> = {};
  for (const file of readdirSync(folder)) {
    const [name, ending] = file.split(".");
    // Skip the `i18` files, which belong to a language.
    if (ending === "json" && !name.startsWith("i18")) files[name] = readTable(new URL(file, folder));
  }
  const missing = getDeclaredTables().filter((name) => !(name in files));
  if (missing.length > 0) {
    const names = missing.map((name) => `${name}.json`).join(", ");
    throw new Error(
      `${fileURLToPath(folder)} lacks ${names}. Restore it, or remove its type from table_columns.ts.`,
    );
  }
  return convertTables(files);
}

/** Returns the names of all tables in `TableRows`, which is the first declaration in its file. */
function getDeclaredTables() {
  const [tableRows] = readFileSync(declarationsFile, "utf8").split("\n}");
  return [...tableRows.matchAll(/^ {2}(\w+):/gm)].map(([, name]) => name);
}

function readTable(file: URL): unknown {
  const path = fileURLToPath(file);
  let table: unknown;
  try {
    table = parseTable(readFileSync(file, "utf8"));
  } catch (error) {
    throw new Error(`${path}, ${(error as Error).message}`);
  }
  // Tables without a list of columns have rows that name their cells.
  if (Array.isArray(table) && Array.isArray(table[0])) {
    const [columns, ...rows] = table as unknown[][];
    const broken = rows.find(({ length }) => length !== columns.length);
    if (broken)
      throw new Error(`${path}, row ${broken[0]}: ${broken.length} cells, but ${columns.length} columns`);
  }
  return table;
}
