import { readdirSync, readFileSync } from "node:fs";
import { convertTables } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";

const clientConfig = new URL("../assets/resources/ClientConfig/", import.meta.url);

/** Reads all data tables from the client's files. */
export function loadTablesFromFolder(folder = clientConfig): LoadedTables {
  const files: Record<string, unknown> = {};
  for (const file of readdirSync(folder)) {
    const [name, ending] = file.split(".");
    // Skip the `i18` files, which belong to a language.
    if (ending === "json" && !name.startsWith("i18"))
      files[name] = JSON.parse(readFileSync(new URL(file, folder), "utf8"));
  }
  return convertTables(files);
}
