/**
 * Writes the monsters' strengths at each level into the tables. Run `npx tsx tools/simulate.ts lay 365`
 * first, which finds the strengths by simulating a keen player for a year. Repeat both after a change in
 * prices or rewards.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { getTableChanges, type LevelStrengths } from "./simulation/curve";
import { strengthsFile } from "./simulation/folders";

const TABLES_FOLDER = join(import.meta.dirname, "../assets/resources/ClientConfig");

/** Formats a number as in the tables, with up to three significant digits. */
const formatNumber = (value: number) =>
  value < 1e15 ? String(Number(value.toPrecision(3))) : value.toExponential(2).replace("+", "");

const strengths: LevelStrengths = JSON.parse(readFileSync(strengthsFile, "utf8"));
for (const [table, changes] of Object.entries(getTableChanges(strengths))) {
  const file = join(TABLES_FOLDER, `${table}.json`);
  const lines = readFileSync(file, "utf8").split("\n");
  const columns: string[] = JSON.parse(lines[1].replace(/,$/, ""));
  for (const [index, line] of lines.entries()) {
    const change = changes[Number(/^\[(\d+),/.exec(line)?.[1])];
    if (!change) continue;
    const cells = line.replace(/^\[|\],?$/g, "").match(/"[^"]*"|\[[^\]]*\]|[^,]+/g) ?? [];
    for (const [column, value] of Object.entries(change))
      cells[columns.indexOf(column)] = formatNumber(value);
    lines[index] = `[${cells.join()}]${line.endsWith(",") ? "," : ""}`;
  }
  writeFileSync(file, lines.join("\n"));
}
