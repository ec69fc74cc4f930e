import { readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it, vi } from "vitest";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { pack } from "#scripts/protocol/message_pack";
import { Accounts } from "#server/accounts";
import { Players } from "#server/game/players";
import { migrateLegacyFiles } from "#server/older_versions/legacy_files";
import { Store } from "#server/store";
import { createTemporaryFolder } from "../../support/temporary_folder";
import { createNewPlayer } from "../game/new_player";

const OPENED_MS = Date.parse("2026-11-01T00:00:00Z");

/** Creates a folder with the files of an earlier version. */
function createOldFolder() {
  const folder = createTemporaryFolder();
  const { record } = createNewPlayer(7);
  record.StringPropMgr.nick = "Old Hand";
  const shared = {
    row: { day: 3, crowd: 20, front: 30 },
    guilds: { last: 10_005, guilds: { 10005: { id: 10_005, name: "Owls", members: {}, applicants: {} } } },
    lands: { grills: {}, bonds: { 8: { liege: 7, since: 1, collected: 1 } }, homes: { 7: { coins: 5 } } },
  };
  const players = {
    7: {
      record: encodeSnapshot(record.MsgWriteAll()),
      notes: { orders: ["1"], invitedBy: { id: 9, at: 1 } },
    },
    8: { record: Uint8Array.of(1, 2, 3), notes: {} },
  };
  writeFileSync(join(folder, "players.msgpack"), pack({ opened: OPENED_MS, players, shared }));
  writeFileSync(join(folder, "players.msgpack.4711"), "half of the");
  return folder;
}

it("players of the earlier version can continue, and the old files are kept under another name", () => {
  const folder = createOldFolder();
  const passwords = { 7: "0123" };
  writeFileSync(join(folder, "accounts.json"), JSON.stringify({ key: "abc", passwords }));
  const store = new Store(folder);
  migrateLegacyFiles(folder, store);

  const accounts = new Accounts(store);
  expect(accounts.login(7, "another"), "a wrong password is refused").toBeUndefined();
  const players = new Players(store);
  expect(players.openedAt).toBe(OPENED_MS);
  expect(players.getSummary(7)?.name).toBe("Old Hand");
  expect(players.get(7)?.serverState.orders).toEqual(["1"]);
  expect(players.getEntries("invited by 9").map(({ id }) => id)).toEqual([7]);
  const { shared } = players;
  expect(shared.read("row")?.front).toBe(30);
  expect(shared.read("bonds")?.[8].liege).toBe(7);
  expect(shared.getCollection("guilds").read(10_005)?.name).toBe("Owls");
  expect(shared.getCollection("homes").read(7)?.coins).toBe(5);
  expect(readdirSync(folder).filter((name) => !name.startsWith("players.db"))).toEqual([
    "accounts.json.old",
    "players.msgpack.old",
  ]);
  expect(statSync(join(folder, "players.msgpack.old")).mode & 0o077).toBe(0);
});

it("imports players without keeping them in memory, because thousands wouldn't fit", () => {
  const players = new Players(new Store());
  const { record } = createNewPlayer(7);
  record.StringPropMgr.nick = "Old Hand";
  players.importPlayer(7, encodeSnapshot(record.MsgWriteAll()), {});
  expect(players.findInMemory(7)).toBeUndefined();
  expect(players.getSummary(7)?.name).toBe("Old Hand");
});

it("changes nothing if a file is broken or progress is newer, and tells the server's operator what to do", () => {
  const folder = createOldFolder();
  writeFileSync(join(folder, "accounts.json"), "{");
  const store = new Store(folder);
  expect(() => migrateLegacyFiles(folder, store)).toThrow(/accounts.json is damaged/);
  expect(store.isNew).toBe(true);
  const accounts = JSON.stringify({ key: "abc", passwords: {} });
  writeFileSync(join(folder, "accounts.json"), accounts);
  const before = readdirSync(folder);
  new Players(store, 5).commit();
  const log = vi.spyOn(console, "log").mockImplementation(() => {});
  for (const start of [1, 2]) {
    migrateLegacyFiles(folder, store);
    expect(log, "one message per start").toHaveBeenCalledTimes(start);
  }
  expect(log).toHaveBeenLastCalledWith(expect.stringMatching(/Did not import .*players\.msgpack/));
  expect(new Players(store).get(7)).toBeUndefined();
  expect(readdirSync(folder)).toEqual(before);

  // The operator follows the instructions.
  store.close();
  for (const name of before.filter((each) => each.startsWith("players.db"))) rmSync(join(folder, name));
  const next = new Store(folder);
  migrateLegacyFiles(folder, next);
  expect(new Players(next).get(7)?.id).toBe(7);

  // The server was killed before the files were renamed.
  renameSync(join(folder, "players.msgpack.old"), join(folder, "players.msgpack"));
  log.mockClear();
  migrateLegacyFiles(folder, next);
  expect(log).not.toHaveBeenCalled();
  // The operator has run the earlier version again, which wrote a new file.
  writeFileSync(join(folder, "accounts.json"), "later");
  migrateLegacyFiles(folder, next);
  expect(log).toHaveBeenCalledOnce();
  expect(readFileSync(join(folder, "accounts.json.old"), "utf8")).toBe(accounts);
  log.mockRestore();
});
