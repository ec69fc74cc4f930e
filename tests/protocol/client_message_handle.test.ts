import { zlibSync } from "fflate";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { writeFrame } from "#scripts/protocol/frame_codec";
import { pack, unpackUntrusted } from "#scripts/protocol/message_pack";
import { writeResponse } from "#server/write_response";
import { PLAYER, socket } from "./scripted_socket";

const events: [event: string, argument: unknown][] = [];
const owner = {};
let errors: string[];

const join = (...parts: Uint8Array[]) => new Uint8Array(parts.flatMap((part) => [...part]));

beforeEach(() => {
  errors = [];
  vi.spyOn(console, "error").mockImplementation((line) => errors.push(line));
  for (const name of ["TCP_SEND", "TCP_MSG_INFO", "ON_GAME_EXCEPTION"] as const) {
    Notifier.listen(FrameEvent[name], (argument) => events.push([name, argument]), owner);
  }
});

afterEach(() => {
  vi.restoreAllMocks();
  Notifier.ignoreScope(owner);
  events.length = 0;
  socket.sentMessages.length = 0;
  UserInfo.playerId = PLAYER;
  globalThis.DEBUG_MODEL = false;
});

const getReports = () =>
  events.filter(([name]) => name === "ON_GAME_EXCEPTION").map(([, error]) => String(error));

it.each([
  ["by name, in order, without unknown ones", ClientProtocols.Enter, { UserId: 5, More: 1 }, [5, null, null]],
  [
    "as a given list, even if it is longer",
    ClientProtocols.CheckChampionFightResult,
    [1, 2, 3, 4, 5],
    [1, 2, 3, 4, 5],
  ],
  ["as an empty list if the message has none", ClientProtocols.MineOpen, { Deep: 5 }, []],
])("sends fields %s", (_, info, fields, values) => {
  ClientMessageHandle.sendTcp(info, fields);
  expect(socket.takeRequests()).toEqual([expect.objectContaining({ info, playerId: PLAYER, values })]);
  expect(events.map(([name]) => name)).toEqual(["TCP_MSG_INFO", "TCP_SEND"]);
});

it("frames a request as the server reads it", () => {
  UserInfo.playerId = undefined;
  ClientMessageHandle.sendTcp(ClientProtocols.GloopUpgrade, { GloopId: 1, Count: 2 });
  const [bytes] = socket.sentMessages;
  const view = new DataView(bytes.buffer);
  expect(view.getUint32(0, true)).toBe(13);
  expect(view.getUint16(4, true)).toBe(5050);
  expect(view.getFloat64(6, true)).toEqual(Number.NaN);
  expect([...bytes.subarray(14)]).toEqual([0x92, 1, 2]);
});

it("sends nothing for an unknown message, and reports no heartbeat", () => {
  ClientMessageHandle.sendTcp(undefined, {});
  expect(events).toEqual([]);
  ClientMessageHandle.sendTcp(
    { protoId: 5, className: "HeartBeat", param: ["ClientTs", "ClientPkgId"] },
    [1, 0],
  );
  expect(events).toEqual([["TCP_MSG_INFO", { byteLength: 17, receive: false }]]);
});

it("passes a message that has its own sender only to that sender", () => {
  const sender = vi.fn();
  ClientMessageHandle.setProtocolSender(ClientProtocols.GVGSetLineup.protoId, () => {});
  ClientMessageHandle.setProtocolSender(ClientProtocols.GVGSetLineup.protoId, sender);
  ClientMessageHandle.sendTcp(ClientProtocols.GVGSetLineup, { BlopIds: "1,2" });
  expect(sender).toHaveBeenCalledExactlyOnceWith(writeFrame(6205, PLAYER, pack(["1,2"])));
  expect(socket.sentMessages).toEqual([]);
  expect(events).toEqual([["TCP_SEND", { data: ["1,2"] }]]);
});

it("reads bare, wrapped, nested and compressed responses", () => {
  const snapshot = { 3: { 5: 0.2 }, 7: "x" };
  const report = Array(100).fill({ _type: 4, TargetId: 7 });
  const compressed = writeResponse("LampFightResult", { FightResult: 1, FightInfo: report }, PLAYER);
  const messages = ClientMessageHandle.handleMessage(
    join(
      writeFrame(-1000, PLAYER, pack(pack(snapshot))),
      writeFrame(-6004, PLAYER, pack([[1, 3]])),
      writeFrame(-5804, PLAYER, pack([zlibSync(pack([1, ["hit"], 30])), pack({ 1: { 0: 7 } })])),
      writeResponse("WorldBossFightResult", { FightResult: [2, [], 0], Rank: 4 }, PLAYER),
      // Reports arrive compressed, plain, or packed separately.
      compressed,
      ...[report, pack(report)].map((FightInfo) => writeFrame(-5801, PLAYER, pack([1, FightInfo]))),
      // This byte is a number, although compressed data begins with it, too.
      writeFrame(-1000, PLAYER, pack([pack(0x78)])),
    ),
  );
  expect(messages.map((message) => message.data)).toEqual([
    { Buff: snapshot },
    { Data: [1, 3] },
    { FightResult: [1, ["hit"], 30], RankInfo: { 1: { 0: 7 } }, Rank: undefined },
    { FightResult: [2, [], 0], RankInfo: undefined, Rank: 4 },
    ...Array(3).fill({ FightResult: 1, FightInfo: report, FightDamage: undefined, FightLevel: undefined }),
    { Buff: 0x78 },
  ]);
  expect(compressed.length).toBeLessThan(pack(report).length / 10);
  expect(messages[0]).toMatchObject({ protoId: 1000, className: "SynData", userId: PLAYER });
  expect(getReports()).toEqual([]);
});

const good = writeResponse("HeartBeat", { ServerTs: 1 }, PLAYER);
const brokenFrame = writeFrame(-5050, PLAYER, new Uint8Array([0x92, 0]));

it.each([
  ["an unknown id", writeFrame(-4999, PLAYER, pack(["secret"])), 0],
  ["an id that is not negated", writeFrame(7000, PLAYER, pack([1])), 0],
  ["an incomplete body", brokenFrame, 1],
  ["the ID of a message without a response", writeFrame(-7000, PLAYER, pack([1])), 1],
  ["an invalid nested value", writeFrame(-1000, PLAYER, pack([new Uint8Array([0xc1])])), 1],
  ["a field that can't be decompressed", writeFrame(-5804, PLAYER, pack([pack(1)])), 1],
])("loses only the message with %s", (_, frame, reported) => {
  const messages = ClientMessageHandle.handleMessage(join(good, frame, good));
  expect(messages.map((message) => message.className)).toEqual(["HeartBeat", "HeartBeat"]);
  expect(getReports()).toHaveLength(reported);
  expect(errors.length).toBeGreaterThan(0);
  expect(errors.join()).not.toContain("secret");
});

it("stops at an invalid length, and keeps the messages before it", () => {
  const tooLong = good.slice();
  tooLong[0] += 1;
  const tooShort = good.slice();
  tooShort[0] = 9;
  for (const end of [tooLong, tooShort, good.subarray(0, 13)]) {
    expect(ClientMessageHandle.handleMessage(join(good, end))).toHaveLength(1);
  }
  expect(getReports()).toEqual([
    expect.stringContaining(`\n|protoId:5|${good.length}\n`),
    expect.stringContaining(`\n|protoId:5|${good.length}\n`),
    expect.not.stringContaining("protoId"),
  ]);
});

it("reports the bytes of a broken message, but never those that may contain the token", () => {
  const login = writeResponse("Login", { Code: 0, GamePlayer: pack({ 34: "the token" }) }, PLAYER);
  ClientMessageHandle.handleMessage(brokenFrame);
  ClientMessageHandle.handleMessage(join(login, brokenFrame));
  expect(getReports()[0]).toContain(
    `\n|protoId:5050|${brokenFrame.length}\n${Buffer.from(brokenFrame).toString("base64")}`,
  );
  expect(getReports()[1]).toMatch(/\n\|protoId:5050\|\d+\n\d+ bytes$/);
});

it("logs messages in debug mode, without secrets and without the hits of a fight", () => {
  globalThis.DEBUG_MODEL = true;
  const logLines: string[] = [];
  vi.spyOn(console, "log").mockImplementation((line) => logLines.push(line));
  vi.spyOn(console, "info").mockImplementation((line) => logLines.push(line));
  ClientMessageHandle.sendTcp(ClientProtocols.Login, {
    UserId: 5,
    AuthorCode: "s1",
    AccountName: "s2",
    OpenId: "s3",
  });
  ClientMessageHandle.sendTcp(ClientProtocols.Reconnect, [5, 6, "1.0", "s4"]);
  ClientMessageHandle.sendTcp(ClientProtocols.FightDataCheck, [1, 2, 3, 4, 5, "hits"]);
  socket.respond("Login", { Code: 0, GamePlayer: pack({ 34: "s5" }) });
  const text = logLines.join("\n");
  expect(text).toContain('[TCPClient] => Send Msg: Login[1] => {"UserId":5,"AuthorCode":"***"');
  expect(text).toContain("=> Receive Msg: Login =>");
  expect(text).not.toMatch(/s[1-5]\b|hits/);
});

it("reads the longest fight report, but refuses a million nested lists", () => {
  const hit = { 1: new Uint8Array(40) };
  const report = { 0: new Uint8Array(40), 1: Array(12_000).fill(hit) };
  expect(unpackUntrusted(pack(report))).toEqual(report);
  expect(() => unpackUntrusted(new Uint8Array(1_000_000).fill(0x91))).toThrow("more values than it can hold");
});
