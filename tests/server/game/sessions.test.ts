import { createHmac } from "node:crypto";
import { EventEmitter } from "node:events";
import fs, {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { syncBuiltinESMExports } from "node:module";
import { tmpdir } from "node:os";
import { join } from "node:path";
import Database from "libsql";
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { clock, installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta, takeSnapshot } from "#scripts/entity/delta";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { SYSTEM_USER_ID } from "#scripts/protocol/chat_codes";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { orderFields, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { Accounts } from "#server/accounts";
import { give } from "#server/game/bag";
import { Connection } from "#server/game/connection";
import { handlers } from "#server/game/features";
import { GameService, serveGame } from "#server/game/game_service";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { Code } from "#server/game/request_error";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { tables } from "#server/game/tables";
import { WebServer } from "#server/http";
import { Store } from "#server/store";
import { writeFileAtomically } from "../../../tools/write_file_atomically";
import { createFightCheck } from "./fights";
import { PlayerClient } from "./player_client";

const folder = mkdtempSync(join(tmpdir(), "game-"));
const store = new Store(join(folder, "local"));
const accounts = new Accounts(store);
let service: GameService;
let webServer: WebServer;
let port: number;

async function start() {
  webServer = new WebServer();
  service = serveGame(webServer, accounts, store);
  port = await webServer.listen(0, "127.0.0.1");
}

function stop() {
  service.close();
  webServer.server.closeAllConnections();
  webServer.server.close();
}

beforeAll(start);
afterAll(() => {
  stop();
  rmSync(folder, { recursive: true });
});

const getLoginFields = (userId: number) => {
  const { authorCode } = accounts.login(userId, "password") ?? {};
  return { UserId: userId, AuthorCode: authorCode };
};

async function logIn(userId: number) {
  const client = await PlayerClient.connect(port);
  expect(await client.request("Login", getLoginFields(userId))).toMatchObject({ Code: Code.Ok, Msg: "OK" });
  return client;
}

const getRecordSnapshot = (userId: number) => service.players.get(userId)?.record.MsgWriteAll();

it("only admits the account's owner, and refuses all other requests before the login", async () => {
  const client = await PlayerClient.connect(port);
  expect(await client.request("HeartBeat")).toMatchObject({ ServerTs: expect.any(Number) });
  expect(await client.request("See_Mail", { MailId: 1 })).toMatchObject({ Code: Code.InvalidPlayer });
  expect(await client.request("Login", { ...getLoginFields(1), AuthorCode: "guessed" })).toMatchObject({
    Code: Code.NotServed,
  });
  expect(await client.request("Login", { ...getLoginFields(1), UserId: 2 })).toMatchObject({
    Code: Code.NotServed,
  });
  service.closedResponse = { Code: 16, Seconds: 5 };
  expect(await client.request("Login", getLoginFields(1))).toMatchObject({ Code: 16, Seconds: 5 });
  service.closedResponse = undefined;
  expect(await client.request("Login", getLoginFields(1))).toMatchObject({ Code: Code.Ok, OxPlayerUid: 1 });
});

it("refuses the user ID that clients reserve for the game itself, even if it has an account", async () => {
  createPlayer(service.players, SYSTEM_USER_ID).record.Token = "his";
  const client = await PlayerClient.connect(port);
  expect(await client.request("Login", getLoginFields(SYSTEM_USER_ID))).toMatchObject({
    Code: Code.InvalidPlayer,
  });
  expect(await client.request("Reconnect", { PlayerId: SYSTEM_USER_ID, Token: "his" })).toMatchObject({
    Code: Code.InvalidPlayer,
  });
});

it("sends the record once, even if a client repeats its login on a slow connection", async () => {
  const client = await logIn(2);
  const { Token } = client.record;
  const secondResponse = await client.request("Login", getLoginFields(2));
  expect(secondResponse.Code).toBe(Code.Ok);
  expect(secondResponse.GamePlayer).toBeUndefined();
  await client.request("PropUpgrade", { UserId: 1, PropName: "AttackProp", Count: 2, CoinTotal: 30 });
  expect(client.record.Token).toBe(Token);
  expect(client.record.MsgWriteAll()).toEqual(getRecordSnapshot(2));
});

it("sends changes in the record before the response, in the same socket message", async () => {
  const client = await logIn(3);
  await client.request("PropUpgrade", { UserId: 1, PropName: "AttackProp", Count: 2, CoinTotal: 30 });
  expect(client.receivedNames.at(-1)).toEqual(["SynData", "PropUpgrade"]);
  expect(client.record.AttackProp).toMatchObject({ Level: 3, Value: 18 });
  expect(client.record.MsgWriteAll()).toEqual(getRecordSnapshot(3));
});

it("credits a fight once, even if its check is repeated after a lost connection", async () => {
  const check = createFightCheck(220101011, true, { kills: 2, coins: 38 });
  const client = await logIn(4);
  client.send("FightDataCheck", check);
  client.send("FightDataCheck", check);
  await Promise.all([client.waitForMessage("SynData"), client.waitForMessage("SynData")]);
  await client.close();

  const returningClient = await logIn(4);
  returningClient.send("FightDataCheck", check);
  // The response is the progress, which is sent again.
  expect((await returningClient.waitForMessage("SynData")).Buff).toEqual({ 26: 220101012 });
  expect(returningClient.record.BagManager.get(11011002)?.Count).toBe(38);
  expect(returningClient.record.GameSimpleTaskManager.get(51010001)?.count).toBe(2);
});

it("moves a player to another client, which logs in with a token", async () => {
  const first = await logIn(5);
  const token = first.record.Token;
  const second = await PlayerClient.connect(port);
  const kicked = first.waitForMessage("TickOut");
  expect(await second.request("Reconnect", { PlayerId: 5, Token: "guessed" })).toMatchObject({
    Code: Code.InvalidPlayer,
  });
  expect(await second.request("Reconnect", { PlayerId: 5, Token: token })).toMatchObject({ Code: Code.Ok });
  expect(await kicked).toEqual({ Reason: 1 });
  await vi.waitFor(() => expect(first.isOpen).toBe(false));
  expect(second.record.MsgWriteAll()).toEqual(getRecordSnapshot(5));
  expect(await second.request("VipFlag")).toMatchObject({ Mark: 0 });
});

it("ignores a client that was replaced by another one, whatever was still on the way", () => {
  const sockets = [0, 1].map(() => Object.assign(new EventEmitter(), { send() {}, close() {} }));
  const connections = sockets.map((socket) => new Connection(service, socket as never));
  const { Login } = ClientProtocols;
  const login = Buffer.from(writeFrame(Login.protoId, 1, pack(orderFields(Login, getLoginFields(35)))));
  // On a slow connection, a client sends its login more than once.
  for (const client of [0, 1, 0]) sockets[client].emit("message", login, true);
  expect(connections.map(({ player }) => player?.id)).toEqual([undefined, 35]);
});

it.each([
  ["loaded before an incompatible update", "author 7"],
  ["whose account is missing in a restored copy", "author 2 7"],
])("makes pages %s reload", async (_which, author) => {
  const key = store.read("world", "key")?.toString() ?? "";
  const AuthorCode = createHmac("sha256", key).update(author).digest("hex");
  const client = await PlayerClient.connect(port);
  client.send("Login", { UserId: 7, AuthorCode });
  expect(await client.waitForMessage("TickOut")).toEqual({ Reason: 104 });
  await vi.waitFor(() => expect(client.isOpen).toBe(false));
  expect(service.findOnlinePlayer(7)).toBeUndefined();
});

it("keeps progress after a restart, and deleted entries don't reappear in a returning client", async () => {
  const client = await logIn(6);
  await client.request("Del_Mail", { MailId: 1 });
  await client.request("Synchronization_Guide", { ID: 10010, Data: '{"flag":1}' });
  // This text is too long to be stored, so the whole message is refused.
  expect(
    await client.request("Synchronization_Guide", { ID: 99999, Data: "x".repeat(50_000) }),
  ).toMatchObject({
    Code: expect.any(Number),
  });
  client.send("FightDataCheck", createFightCheck(220101011));
  await client.waitForMessage("SynData");
  stop();
  await start();

  const returningClient = await logIn(6);
  expect(returningClient.record).toMatchObject({ CurProgress: 220101012, MaxProgress: 220101012 });
  expect(returningClient.record.GuideMgr).toMatchObject({ ID: 10010, Data: '{"flag":1}' });
  expect(returningClient.record.timeManger.LastOfflineTime, "the logout time is saved").toBeGreaterThan(0);
  expect(returningClient.record.MailMgr.Mails.keys()).toEqual([]);
  expect(returningClient.record.MsgWriteAll()).toEqual(getRecordSnapshot(6));
});

it("refuses messages without a handler, and survives unreadable ones", async () => {
  for (const name of ["DungeonEnter", "ArenaRefreshList"]) Reflect.deleteProperty(handlers, name);
  const log = vi.spyOn(console, "warn").mockImplementation(() => {});
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const client = await logIn(8);
  expect(await client.request("DungeonEnter", { Id: 1001 })).toMatchObject({ Code: Code.NotServed });
  client.send("ArenaRefreshList");
  expect(await client.waitForMessage("ErrorMsg")).toEqual({ Code: Code.NotServed, Err_ProtoId: 5901 });
  expect(log).toHaveBeenCalledTimes(2);
  client.send("FightDataCheck", [1, 220101011, 1, 0, 0, "no report"]);
  expect(await client.waitForMessage("ErrorMsg")).toEqual({ Code: Code.IllegalParameter, Err_ProtoId: 7000 });
  // These hundred bytes claim to contain nested lists of millions of elements.
  const nested = Uint8Array.from({ length: 100 }, (_, index) => [0xdd, 1, 255, 255, 255][index % 5]);
  for (let count = 0; count < 3; count++) client.sendBytes(writeFrame(5, 8, nested));
  for (const report of [nested, pack({ 0: nested })]) {
    client.send("FightDataCheck", [1, 220101011, 1, 0, 0, report]);
    expect(await client.waitForMessage("ErrorMsg")).toEqual({
      Code: Code.IllegalParameter,
      Err_ProtoId: 7000,
    });
  }
  expect(await client.request("HeartBeat")).toHaveProperty("ServerTs");
  // Many such messages don't fill the log.
  expect(log.mock.calls.filter(([kind]) => /cannot be decoded/.test(kind))).toHaveLength(1);
  expect(errors).not.toHaveBeenCalled();
  log.mockRestore();
  errors.mockRestore();
});

it("responds to many requests in order, and to other clients in between", async () => {
  const eager = await logIn(9);
  const other = await logIn(10);
  const countHeartbeats = () => eager.receivedNames.flat().filter((name) => name === "HeartBeat").length;
  const beat = writeFrame(5, 9, pack([1, 1]));
  // Let time pass faster. Otherwise, a server whose code has run for a while handles all of them in one turn.
  const { steady } = clock;
  const start = steady();
  const fastClock = vi.spyOn(clock, "steady").mockImplementation(() => start + 10 * (steady() - start));
  onTestFinished(() => fastClock.mockRestore());
  // More wouldn't arrive in one piece, and the server would read other messages in between in any case.
  const count = 2000;
  eager.sendBytes(Buffer.concat(Array(count).fill(beat)));
  const last = eager.request("VipFlag");
  await other.request("HeartBeat");
  expect(countHeartbeats()).toBeLessThan(count);
  await last;
  expect(countHeartbeats()).toBe(count);
});

/** Opens a copy of the files as they are on the disk now, as after a kill. */
function openAfterKill(dataFolder: string) {
  const oldFolder = mkdtempSync(join(folder, "left-"));
  cpSync(dataFolder, oldFolder, { recursive: true });
  return new Players(new Store(oldFolder));
}

it("saves changes before the client is notified, for both players if two are involved", async () => {
  const client = await logIn(30);
  const other = await logIn(31);
  await client.request("SetStringProp", { PropList: { nick: "kept" } } as never);
  expect(client.record.StringPropMgr.nick).toBe("kept");
  const crossoverStage = 220102051;
  Object.assign(service.players.get(30)?.record ?? {}, { MaxProgress: crossoverStage });
  await client.request("Bind_Invite_Data", { BindPlayerUid: 31 });
  const restored = openAfterKill(join(folder, "local"));
  for (const id of [30, 31])
    expect(restored.get(id)?.record.MsgWriteAll()).toMatchObject(getRecordSnapshot(id) as object);
  expect(restored.get(30)?.serverState.invitedBy?.id).toBe(31);
  expect(restored.getEntries("invited by 31").map(({ id }) => id)).toEqual([30]);
  for (const each of [client, other]) each.close();
});

it("undoes all changes of a request that fails halfway, including those to other players", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const client = await logIn(32);
  const other = await logIn(33);
  const { players } = service;
  // Set this field, as in records that were read from the store.
  for (const id of [32, 33]) Object.assign(players.get(id)?.record.StringPropMgr ?? {}, { image_url: "" });
  service.deliver();
  const readWorld = () => [
    ...[32, 33].map((id) => [getRecordSnapshot(id), { ...players.get(id)?.serverState }]),
    [players.shared.getCollection("world").read("opened"), players.searchIds(0, "robbed", 1)],
  ];
  const before = readWorld();
  let snapshotsDuring: unknown[] = [];
  // The client has already set this value itself, so the server must send the old one again after the
  // failure.
  client.record.CurProgress = 7;
  const original = handlers.VipFlag;
  Object.assign(handlers, {
    VipFlag({ record, serverState }: Player) {
      record.CurProgress = 7;
      record.MailMgr.Mails.clear();
      give(record, [{ itemId: GEM_ID, count: 5 }]);
      serverState.orders = ["1"];
      Object.assign(players.get(33)?.record.StringPropMgr ?? {}, { nick: "robbed" });
      players.shared.getCollection("world").put("opened", 1);
      snapshotsDuring = readWorld();
      throw new TypeError("no such row");
    },
  });
  onTestFinished(() => void Object.assign(handlers, { VipFlag: original }));
  client.send("VipFlag");
  expect(await client.waitForMessage("ErrorMsg")).toMatchObject({ Code: Code.IllegalParameter });
  for (const [index, state] of before.entries()) expect(snapshotsDuring[index]).not.toEqual(state);
  expect(readWorld()).toEqual(before);
  for (const [each, id] of [
    [client, 32],
    [other, 33],
  ] as const) {
    expect(each.record.MsgWriteAll()).toEqual(getRecordSnapshot(id));
    expect(openAfterKill(join(folder, "local")).get(id)?.record.MsgWriteAll()).toEqual(getRecordSnapshot(id));
    each.close();
  }
  log.mockRestore();
});

it("completes a new player, even if the first login failed halfway", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const client = await PlayerClient.connect(port);
  vi.spyOn(tables.MailConfigData, "getOne").mockReturnValueOnce(undefined);
  expect(await client.request("Login", getLoginFields(34))).toMatchObject({ Code: Code.IllegalParameter });
  expect(await client.request("Login", getLoginFields(34))).toMatchObject({ Code: Code.Ok });
  expect(client.record.MailMgr.Mails.size).toBe(1);
  client.close();
  log.mockRestore();

  // A player who doesn't try again isn't stored.
  const players = new Players(new Store());
  players.markActive(createPlayer(players, 35));
  players.rollBackTurn();
  expect(players.searchIds(35, "", 1)).toEqual([]);
});

it("reports a damaged database as damaged, but not one that can't be opened", () => {
  const brokenFolder = join(folder, "broken");
  const file = join(brokenFolder, "players.db");
  const advice = /is damaged. Stop the game/;
  mkdirSync(file, { recursive: true });
  expect(() => new Store(brokenFolder)).toThrow(/cannot be opened: EISDIR/);
  rmSync(file, { recursive: true });

  const sound = new Store(brokenFolder);
  sound.putEntry(1, { list: "somewhere" });
  sound.commit();
  sound.close();
  // A damaged index is only noticed when its row is deleted.
  const bytes = readFileSync(file);
  bytes.write("nowhere..", bytes.lastIndexOf("somewhere"));
  writeFileSync(file, bytes);
  const damaged = new Store(brokenFolder);
  expect(() => damaged.removeEntry(1, "somewhere")).toThrow(advice);
  damaged.closeReadOnly();

  writeFileSync(file, "half a file, that is to say nothing at all".repeat(20));
  expect(() => new Store(brokenFolder)).toThrow(advice);
  writeFileSync(file, "");
  expect(() => new Store(brokenFolder), "an empty file is not replaced").toThrow(advice);
});

it("removes a database that couldn't be created, but keeps an existing one", () => {
  const dataFolder = join(folder, "small disk");
  const open = () => {
    const exec = vi.spyOn(Database.prototype, "exec").mockImplementationOnce(() => {
      throw new Error("database or disk is full");
    });
    expect(() => new Store(dataFolder)).toThrow(/disk is full/);
    exec.mockRestore();
  };
  open();
  expect(readdirSync(dataFolder)).toEqual([]);
  const store = new Store(dataFolder);
  store.put("test", "token", Buffer.from("kept"));
  store.commit();
  store.close();
  open();
  expect(String(new Store(dataFolder).read("test", "token"))).toBe("kept");
});

it("copies players without damaging them or the last copy, and closes with everything in one file", () => {
  const [dataFolder, copy, moved] = ["copied", "copy #1", "moved"].map((name) => join(folder, name));
  const store = new Store(dataFolder);
  const players = new Players(store);
  createPlayer(players, 1);
  players.commit();
  mkdirSync(copy);
  writeFileSync(join(copy, "players.db.4711-journal"), "what a killed copy left");
  store.copyTo(copy);
  const log = readFileSync(join(dataFolder, "players.db-wal"));
  new Store(dataFolder).closeReadOnly();
  expect(readFileSync(join(dataFolder, "players.db-wal")).equals(log), "the log must stay as it was").toBe(
    true,
  );
  expect(() => store.copyTo(dataFolder)).toThrow(/holds the original database/);

  store.close();
  mkdirSync(moved);
  cpSync(join(dataFolder, "players.db"), join(moved, "players.db"));
  for (const each of [copy, moved]) expect(new Players(new Store(each)).get(1)?.id).toBe(1);

  // Pages in the middle of a database are only read when they are needed, so damage there goes unnoticed
  // until the database is copied, or opened again.
  const damaged = new Store(moved);
  const file = join(moved, "players.db");
  const bytes = readFileSync(file);
  writeFileSync(file, bytes.fill(7, 4096));
  const last = readFileSync(join(copy, "players.db"));
  for (const read of [() => damaged.copyTo(copy), () => new Store(moved)])
    expect(read).toThrow(/is damaged. Stop the game/);
  expect(readFileSync(join(copy, "players.db")).equals(last)).toBe(true);
  expect(readdirSync(copy).filter((name) => !/^players\.db(-wal|-shm)?$/.test(name))).toEqual([]);
});

it("can overwrite an older copy in which players have continued", () => {
  const [dataFolder, backup] = ["copied", "backup"].map((name) => join(folder, name));
  const store = new Store(dataFolder);
  const keep = (token: string) => {
    store.put("test", "token", Buffer.from(token));
    store.commit();
    store.copyTo(backup);
  };
  keep("old");
  const older = new Store(backup);
  older.put("test", "token", Buffer.from("played on"));
  older.commit();
  keep("new");
  expect(String(new Store(backup).read("test", "token"))).toBe("new");
});

it("waits for the disk on request, including for earlier commits", async () => {
  const sync = vi.spyOn(fs, "fsyncSync");
  const open = vi.spyOn(fs.promises, "open");
  syncBuiltinESMExports();
  const store = new Store(join(folder, "safe"));
  store.put("test", "token", Buffer.from("new"));
  store.commit();
  expect(sync).not.toHaveBeenCalled();
  store.commit(true);
  expect(sync).toHaveBeenCalledOnce();
  await Promise.all([store.flushToDisk(), store.flushToDisk()]);
  expect(open, "one sync for both").toHaveBeenCalledExactlyOnceWith(`${store.file}-wal`, "r+");
  for (const spy of [sync, open]) spy.mockRestore();
  syncBuiltinESMExports();
});

it("waits only once for another program that has locked the file, and again for the last save", () => {
  const [firstStore, secondStore] = [1, 2].map(() => new Store(join(folder, "held")));
  const write = (store: Store) => store.put("test", "token", Buffer.from("new"));
  write(secondStore);
  expect(() => write(firstStore)).toThrow("locked");
  const players = new Players(firstStore);
  const measureTime = (attempt: () => void) => {
    const begin = performance.now();
    attempt();
    return performance.now() - begin;
  };
  expect(measureTime(() => expect(() => write(firstStore)).toThrow("locked"))).toBeLessThan(1000);
  createPlayer(players, 1);
  expect(measureTime(() => expect(players.commit(true)).toBe(false))).toBeGreaterThan(1000);
  secondStore.commit();
  write(firstStore);
  firstStore.commit();
});

it("leaves no incomplete file if it can't save", () => {
  const dataFolder = join(folder, "taken");
  mkdirSync(dataFolder);
  expect(() => writeFileAtomically(dataFolder, "players")).toThrow();
  expect(readdirSync(folder).filter((name) => name.startsWith("taken"))).toEqual(["taken"]);
});

/** Creates a server with one player, whose disk is full until `makeRoom` is called. */
function createServerWithFullDisk(failingMethod: "putSnapshot" | "commit") {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const time = installFakeClock(Date.now());
  const dataFolder = mkdtempSync(join(folder, "full-"));
  const store = new Store(dataFolder);
  const players = new Players(store);
  const onlyPlayer = createPlayer(players, 1);
  const others = new Accounts(store);
  players.commit();
  const write = vi.spyOn(store, failingMethod).mockImplementation(() => {
    throw new Error("the disk is full");
  });
  const makeRoom = () => {
    write.mockRestore();
    time.advance(10_000);
  };
  onTestFinished(() => {
    time.restore();
    log.mockRestore();
  });
  return { log, time, dataFolder, players, onlyPlayer, others, makeRoom };
}

it("continues while nothing can be saved, and saves everything when there is space", () => {
  const { log, time, dataFolder, players, onlyPlayer, makeRoom } = createServerWithFullDisk("putSnapshot");
  onlyPlayer.record.Token = "new";
  onlyPlayer.serverState.orders = ["1"];
  createPlayer(players, 2);
  expect(players.commit()).toBe(false);
  expect(players.commit()).toBe(false);
  // A request that fails in the meantime doesn't undo these changes.
  players.rollBackTurn();
  expect(log).toHaveBeenCalledOnce();
  time.advance(60_000);
  expect(players.commit()).toBe(false);
  expect(log, "the log reports it again every minute").toHaveBeenCalledTimes(2);
  expect(openAfterKill(dataFolder).get(1)?.record.Token).toBe("");
  makeRoom();
  expect(players.commit()).toBe(true);
  expect(players.commit()).toBe(true);
  expect(log.mock.calls.slice(2)).toEqual([["All players are saved again."]]);
  const restored = openAfterKill(dataFolder);
  expect(restored.get(1)?.record.Token).toBe("new");
  expect(restored.get(1)?.serverState.orders).toEqual(["1"]);
  expect(restored.get(2)?.id).toBe(2);
});

it("saves players who log in while the disk is full, even if another sign-up fails in the meantime", () => {
  const { dataFolder, players, onlyPlayer, others, makeRoom } = createServerWithFullDisk("commit");
  onlyPlayer.record.Token = "new";
  expect(players.commit()).toBe(false);
  const write = vi.spyOn(players.store, "putSnapshot");
  players.saveSnapshot(onlyPlayer, encodeSnapshot(takeSnapshot(onlyPlayer.record)));
  expect(write, "no write right after a failed one").not.toHaveBeenCalled();
  expect(players.commit()).toBe(false);
  expect(() => others.login(2, "secret")).toThrow();
  makeRoom();
  players.markActive(onlyPlayer);
  expect(players.commit()).toBe(true);
  expect(openAfterKill(dataFolder).get(1)?.record.Token).toBe("new");
});

it("doesn't confirm a purchase before it is saved, however often the store sends it", () => {
  const { dataFolder, players, others, makeRoom } = createServerWithFullDisk("commit");
  const credit = createCreditPurchase(new GameService(others, players));
  const buy = () => credit({ userId: 1, product: "H5_P20551_ACT7_6", extraProduct: "", order: "7" });
  for (let attempt = 0; attempt < 2; attempt++) expect(buy).toThrow();
  makeRoom();
  expect(buy()).toBe(true);
  expect(openAfterKill(dataFolder).get(1)?.serverState.orders).toEqual(["7"]);
});

it("delivers a purchase once, even if the first attempt failed halfway", () => {
  const players = new Players(new Store());
  const buyer = createPlayer(players, 1);
  buyer.isOnline = true;
  const credit = createCreditPurchase(new GameService(accounts, players));
  const buy = () => credit({ userId: 1, product: "H5_P20551_ACT7_6", extraProduct: "", order: "7" });
  vi.spyOn(buyer, "push").mockImplementationOnce(() => {
    throw new Error("goods are there, and nobody is told");
  });
  expect(buy).toThrow(/nobody is told/);
  expect(buy()).toBe(true);
  expect(buyer.record.ProductMgr.values().map(({ BuyCount }) => BuyCount)).toEqual([1]);
});

it("starts the day for one player at a time, and handles messages in between", () => {
  vi.useFakeTimers({ toFake: ["setInterval", "setImmediate"] });
  const players = new Players(new Store());
  const crowdedService = new GameService(accounts, players);
  const records = [1, 2].map((id) => {
    const player = createPlayer(players, id);
    crowdedService.enter(
      player,
      new Connection(crowdedService, Object.assign(new EventEmitter(), { send() {} }) as never),
    );
    return player.record;
  });
  const countStartedRecords = () =>
    records.filter(({ timeManger }) => timeManger.dailyTaskResetTime > 0).length;
  const startedCounts = [0, 1].map(() => {
    vi.advanceTimersToNextTimer();
    return countStartedRecords();
  });
  expect(startedCounts).toEqual([1, 2]);
  vi.useRealTimers();
  crowdedService.close();
});

it("settles and rewards absent players when they return, however often the server restarts", async () => {
  // Start the clock at the real time, because the server was opened today.
  const time = installFakeClock(Date.now());
  const client = await logIn(25);
  const { record } = service.players.get(25) as Player;
  record.MaxProgress = 220103011;
  service.settleOnlinePlayers();
  // The player has reached the first step of their recharge week, but not claimed its reward.
  record.ActivityManager.NewPlayerAccumulateRechargeMgr.ReceiveInfos.add(1, 0);
  await client.close();
  await vi.waitFor(() => expect(service.players.get(25)?.isOnline).toBe(false));
  for (let month = 0; month < 2; month++) {
    stop();
    time.advance(30 * TIME_ONE_DAY_MSEC);
    await start();
    const other = await logIn(26);
    service.settleOnlinePlayers();
    await other.close();
  }

  const returningClient = await logIn(25);
  const { MailMgr, ActivityManager } = returningClient.record;
  const gems = MailMgr.Mails.values().map(({ MailRewards }) => MailRewards.get(GEM_ID)?.Count);
  expect(gems).toContain(3000);
  const weeks = ActivityManager.SevenTaskMgrActs.values();
  expect(weeks.map(({ EndTime }) => 1000 * EndTime > clock.now())).toEqual([true]);
  returningClient.close();
  time.restore();
});

it("starts the day for all players, even if one record throws", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const clients = [await logIn(21), await logIn(22)];
  const [broken, other] = [21, 22].map((id) => service.players.get(id)?.record as GamePlayer);
  other.timeManger.dailyTaskResetTime = 0;
  vi.spyOn(broken, "timeManger", "get").mockImplementationOnce(() => {
    throw new Error("broken");
  });
  service.settleOnlinePlayers();
  expect(other.timeManger.dailyTaskResetTime).toBeGreaterThan(0);
  expect(log).toHaveBeenCalledWith("The time-based update of player 21 failed:", expect.any(Error));
  log.mockRestore();
  for (const client of clients) client.close();
});

it("sends and saves a player's changes, even if their consequences can't be computed", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const client = await logIn(23);
  const { record } = service.players.get(23) as Player;
  // `DungeonMgr` is read whenever the player is settled, `WeekBattlePassMgr` when a week starts.
  const brokenParts = (["DungeonMgr", "WeekBattlePassMgr"] as const).map((part) =>
    vi.spyOn(record, part, "get").mockImplementation(() => {
      throw new Error("broken");
    }),
  );
  // In a new hour, the player is settled before the request is handled.
  const time = installFakeClock(Date.now());
  time.advance(TIME_ONE_HOUR_MSEC);
  const { Code: code } = await client.request("See_Mail", { MailId: 1 });
  time.restore();
  expect(code).toBe(Code.Ok);
  expect(client.record.MailMgr.Mails.get(1)?.IsSee).toBe(1);
  expect(log).toHaveBeenCalled();
  // The following steps run nevertheless: the player has the strength that they paid for.
  give(record, [{ itemId: COIN_ID, count: 100 }]);
  const { Value } = client.record.AttackProp;
  await client.request("PropUpgrade", { PropName: "AttackProp", Count: 1, CoinTotal: 0 });
  expect(client.record.AttackProp.Value).toBeGreaterThan(Value);
  // The player also gets the strength if `WeekBattlePassMgr` throws during the login, when the week starts.
  await client.close();
  Object.assign(record.timeManger, { dailyTaskResetTime: 0, dailyWeekTaskResetTime: 0 });
  record.AttackProp.Level++;
  const returningClient = await logIn(23);
  expect(returningClient.record.AttackProp.Value).toBeGreaterThan(client.record.AttackProp.Value);
  returningClient.close();
  for (const part of brokenParts) part.mockRestore();
  expect(openAfterKill(join(folder, "local")).get(23)?.record.MailMgr.Mails.get(1)?.IsSee).toBe(1);
  log.mockRestore();
  client.close();
});

it("keeps no pushes for absent players", async () => {
  const client = await logIn(24);
  const player = service.players.get(24) as Player;
  await client.close();
  await vi.waitFor(() => expect(player.isOnline).toBe(false));
  player.push("DomainPush", { Data: [1] });
  expect(player.takePushes()).toEqual([]);
});

it("needs little space for a long text that changes often, and keeps its last version", () => {
  const dataFolder = join(folder, "long");
  const store = new Store(dataFolder);
  const players = new Players(store);
  const { record } = createPlayer(players, 1);
  const saveChange = () => {
    players.saveDelta(players.get(1) as Player, encodeSnapshot(takeDelta(record) ?? {}));
    players.commit();
  };
  for (let change = 1; change <= 50; change++) {
    // Version 25 alone exceeds the size up to which the store keeps changes.
    record.GuideMgr.Data = String(change).padEnd(change === 25 ? 50_000 : 10_000);
    saveChange();
  }
  const { snapshot, deltas } = store.readRecord(1) ?? { snapshot: [], deltas: [] };
  expect([snapshot, ...deltas].reduce((sum, { length }) => sum + length, 0)).toBeLessThan(100_000);
  expect(openAfterKill(dataFolder).get(1)?.record.GuideMgr.Data).toBe("50".padEnd(10_000));
  const write = vi.spyOn(store, "putSnapshot");
  record.Token = "new";
  saveChange();
  expect(write, "a short change doesn't write the whole record").not.toHaveBeenCalled();
  expect(openAfterKill(dataFolder).get(1)?.record.Token).toBe("new");
});

it("remembers when the server was opened, even if the disk was full and the clock was set back later", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const time = installFakeClock(Date.now());
  const dataFolder = join(folder, "begun");
  const store = new Store(dataFolder);
  const players = new Players(store);
  vi.spyOn(store, "commit").mockImplementationOnce(() => {
    throw new Error("the disk is full");
  });
  expect(players.commit()).toBe(false);
  time.advance(10_000);
  time.shiftWallClock(-TIME_ONE_DAY_MSEC);
  expect(players.commit()).toBe(true);
  expect(openAfterKill(dataFolder).openedAt).toBe(players.openedAt);
  time.restore();
  log.mockRestore();
});

it("lets others play even if one record can't be read or written, and never replaces that record", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const dataFolder = join(folder, "others");
  const store = new Store(dataFolder);
  const players = new Players(store);
  for (const id of [1, 2, 3, 4]) createPlayer(players, id);
  players.commit();
  store.putSnapshot(1, Buffer.of(1, 2, 3));
  store.commit();

  const reloadedPlayers = new Players(store);
  const [broken, ...others] = [1, 2, 3, 4].map((id) => reloadedPlayers.get(id));
  expect([broken, ...others.map((player) => player?.id)]).toEqual([undefined, 2, 3, 4]);
  expect(() => createPlayer(reloadedPlayers, 1)).toThrow();
  for (const player of others) (player as Player).record.Token = "new";
  vi.spyOn(others[0]?.record as GamePlayer, "MsgWriteAll").mockImplementation(() => {
    throw new Error("broken");
  });
  // The database refuses NaN, so this player can't be listed for the New Server Race.
  Object.assign(others[2]?.serverState ?? {}, { progress: { field: Number.NaN } });
  expect(reloadedPlayers.commit()).toBe(true);
  const restored = openAfterKill(dataFolder);
  expect([2, 3, 4].map((id) => restored.get(id)?.record.Token)).toEqual(["", "new", "new"]);
  expect(store.readRecord(1)?.snapshot).toEqual(Buffer.of(1, 2, 3));
  log.mockRestore();
});
