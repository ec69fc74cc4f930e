import { mkdirSync, readdirSync, readFileSync, utimesSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { copyOncePerDay } from "#server/daily_copy";
import { createTemporaryFolder } from "../../support/temporary_folder";

const WEEKDAYS = ["monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"];

it("keeps seven daily copies after an update, also if an older version has run in the meantime", async () => {
  const folder = createTemporaryFolder();
  const copies = join(folder, "copies");
  /** Writes a copy that was made some days ago. Today's keeps the server from making another one. */
  const write = (name: string, daysAgo: number) => {
    mkdirSync(join(copies, name), { recursive: true });
    const file = join(copies, name, "players.db");
    writeFileSync(file, `${daysAgo}`);
    const time = new Date(Date.now() - daysAgo * 86_400_000);
    utimesSync(file, time, time);
  };
  const readAll = () =>
    readdirSync(copies).map((name) => [name, readFileSync(join(copies, name, "players.db"), "utf8")]);
  for (const [daysAgo, name] of WEEKDAYS.entries()) write(name, daysAgo);
  await copyOncePerDay(folder);
  expect(readAll()).toEqual(WEEKDAYS.map((_, daysAgo) => [`${daysAgo + 1}`, `${daysAgo}`]));
  write("friday", 0);
  await copyOncePerDay(folder);
  expect(readAll(), "replaces the oldest copy").toContainEqual(["7", "0"]);
  expect(readdirSync(copies)).toHaveLength(7);
});
