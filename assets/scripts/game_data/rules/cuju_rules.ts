import type { ConfigData } from "../tables/config_data";
import type { TableRow } from "../tables/table_rows";

/** A grand prize that players can choose. Each pool of grand prizes is used in one or more tiers. */
export interface GrandPrize {
  /** Number of the prize in the pool, from 1. */
  index: number;
  itemId: number;
  itemCount: number;
  /** Number of times that the prize can be won, in all tiers of the pool together. */
  maxWins: number;
}

/** Parses "index:item:count:limit". */
export function parseGrandPrize(entry: string): GrandPrize {
  const [index, itemId, itemCount, count] = entry.split(":").map(Number);
  return { index, itemId, itemCount, maxWins: count };
}

/** Returns the price of opening one of the Sky City's doors, and the number of the last tier. */
export function getCujuSettings(
  activityId: number,
  table: ConfigData<TableRow<"ActivityVariableConfigData">>,
) {
  const rows = Object.values(table.getAll()).filter(({ activityID }) => activityID === activityId);
  const findRow = (name: string) => rows.find((row) => row.function === name);
  const [itemId = 0, count = 0] = (findRow("cost")?.field1 ?? "").split(":").map(Number);
  return { cost: { itemId, count }, maxLevel: Number(findRow("maxlevel")?.field2 ?? 0) };
}
