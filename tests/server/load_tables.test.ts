/*
 * Checks that `loadTablesFromFolder` throws an error that names the table's file, and the row or
 * line if its text is broken. The tests share one temporary copy of the client's configuration and
 * depend on their order, because the last one deletes the file that the cases before it rewrite.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { afterAll, expect, it } from "vitest";
import { loadTablesFromFolder } from "#server/load_tables";

const folder = mkdtempSync(join(tmpdir(), "tables-"));
afterAll(() => rmSync(folder, { recursive: true }));

const file = join(folder, "ADSConfigData.json");
cpSync("assets/resources/ClientConfig", folder, { recursive: true });
const table = readFileSync(file, "utf8");
const load = () => loadTablesFromFolder(pathToFileURL(`${folder}/`));

it.each([
  ["a row lacks a cell", '[2,"mine electric drill",0,1],', "row 2: 4 cells, but 5 columns"],
  ["a cell isn't valid", '[2,"mine electric drill",0,1,x],', "line 4: Unexpected token 'x'"],
  ["a comma is missing", '[2,"mine electric drill",0,1,2]', "line 4: Expected ','"],
])("names the file and the row if %s", (_fault, row, message) => {
  // Each case replaces the row in the text as first read, so that faults don't add up from case to
  // case.
  writeFileSync(file, table.replace(/^\[2,.*$/m, row));
  expect(load).toThrow(`${file}, ${message}`);
});

it("names the file of a missing table", () => {
  rmSync(file);
  expect(load).toThrow("lacks ADSConfigData.json");
});
