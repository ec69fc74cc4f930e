import {
  cpSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  truncateSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { basename, join } from "node:path";
import { expect, it, vi } from "vitest";
import { copyOncePerDay } from "#server/daily_copy";
import { Players } from "#server/game/players";
import { restoreStore } from "#server/restore_store";
import { getStoreFiles, Store } from "#server/store";
import { createTemporaryFolder } from "../support/temporary_folder";

/** Stores 5 MB, after which SQLite merges the log, and then some more. So the log only holds a part. */
function fill(store: Store, text: string) {
  for (const [count, length] of [
    [500, 10_000],
    [50, 100],
  ]) {
    for (let key = 0; key < count; key++) store.put("test", `${text} ${key}`, Buffer.alloc(length, text));
    store.put("test", "last", Buffer.from(text));
    store.commit();
  }
}

const readLastEntry = (folder: string) => {
  const store = new Store(folder);
  const last = String(store.read("test", "last"));
  store.close();
  return last;
};

/** Creates a folder as a killed server leaves it, and a copy from an hour before. */
function createCrash() {
  const [live, folder, copy] = ["live", "crashed", "copy"].map((name) => join(createTemporaryFolder(), name));
  const store = new Store(live);
  fill(store, "old");
  store.copyTo(copy);
  fill(store, "new");
  cpSync(live, folder, { recursive: true });
  store.close();
  return { folder, copy };
}

it("restores a copy after a crash, and keeps what it replaces", () => {
  const { folder, copy } = createCrash();
  const before = readFileSync(join(copy, "players.db"));
  const replaced = restoreStore(copy, folder) ?? "";
  expect(readdirSync(folder).sort()).toEqual(["players.db", basename(replaced)]);
  expect(statSync(join(folder, "players.db")).mode & 0o777).toBe(0o600);
  expect(readLastEntry(folder)).toBe("old");
  restoreStore(replaced, folder);
  expect(readLastEntry(folder), "the replaced players can be restored, too").toBe("new");
  expect(readFileSync(join(copy, "players.db")).equals(before), "the copy stays as it is").toBe(true);
});

it("copies the players once a day, and replaces the oldest of seven copies", async () => {
  const folder = createTemporaryFolder();
  const store = new Store(folder);
  fill(store, "today");
  const copies = join(folder, "copies");
  const getFile = (name: string) => join(copies, name, "players.db");
  const setAge = (name: string, days: number) => {
    const time = new Date(Date.now() - days * 86_400_000);
    utimesSync(getFile(name), time, time);
  };
  /** Returns the names of all copies, the latest first. */
  const copy = async () => {
    await copyOncePerDay(folder);
    const getTime = (name: string) => statSync(getFile(name)).mtimeMs;
    return readdirSync(copies).sort((first, second) => getTime(second) - getTime(first));
  };
  await copy();
  expect(await copy()).toEqual(["1"]);
  expect(readLastEntry(join(copies, "1"))).toBe("today");
  store.close();
  setAge("1", 7);
  expect(await copy(), "a game that runs once a week keeps the copy of the last time").toEqual(["2", "1"]);
  for (const name of ["3", "4", "5", "6", "7"])
    cpSync(join(copies, "1"), join(copies, name), { recursive: true });
  for (const name of readdirSync(copies)) setAge(name, name === "4" ? 50 : 7);
  expect((await copy())[0]).toBe("4");
}, 60_000);

it("reports each time that the disk has no room for the daily copy", async () => {
  const folder = createTemporaryFolder();
  const file = join(folder, "players.db");
  writeFileSync(file, "");
  // Needs no space itself.
  truncateSync(file, 2 ** 43);
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  for (const count of [1, 2]) {
    await copyOncePerDay(folder);
    expect(log).toHaveBeenCalledTimes(count);
  }
  expect(log.mock.lastCall?.join()).toMatch(/ \d+ MB left, and a copy needs 17592187 MB/);
  expect(readdirSync(folder)).toEqual(["players.db"]);
});

it("restores a copy on a machine without players, and leaves no other folder there", () => {
  const folder = createTemporaryFolder();
  expect(restoreStore(createCrash().copy, folder)).toBeUndefined();
  expect(readdirSync(folder)).toEqual(["players.db"]);
});

it.each([
  { damage: "overwritten in the middle", change: (bytes: Buffer) => bytes.fill(7, 8192, 40_000) },
  { damage: "cut off", change: (bytes: Buffer) => bytes.subarray(0, 40_000) },
  { damage: "empty", change: () => "" },
])("doesn't restore a copy that is $damage", ({ change }) => {
  const { folder, copy } = createCrash();
  const file = join(copy, "players.db");
  writeFileSync(file, change(readFileSync(file)));
  expect(() => restoreStore(copy, folder)).toThrow(`The copy in ${copy} is damaged`);
  expect(readdirSync(folder).sort()).toEqual(getStoreFiles(folder).sort());
  expect(readLastEntry(folder)).toBe("new");
});

it("refuses a copy beside the log of another database, and leaves both as they are", () => {
  const { folder, copy } = createCrash();
  cpSync(join(copy, "players.db"), join(folder, "players.db"));
  const read = () => ["players.db", "players.db-wal"].map((name) => readFileSync(join(folder, name)));
  const before = read();
  expect(() => new Store(folder)).toThrow(/don't belong together/);
  expect(read().every((bytes, index) => bytes.equals(before[index]))).toBe(true);
});

it("refuses to start if only the log is there, so that nothing is lost once the database is back", () => {
  const { folder } = createCrash();
  const [file, moved] = ["players.db", "moved.db"].map((name) => join(folder, name));
  renameSync(file, moved);
  expect(() => new Store(folder)).toThrow(/is missing/);
  renameSync(moved, file);
  expect(readLastEntry(folder)).toBe("new");
});

it("lets a player start over whose record was recovered from a damaged database as an empty one", () => {
  const store = new Store();
  store.putSnapshot(1, Buffer.alloc(0));
  expect(new Players(store).get(1)).toBeUndefined();
});
