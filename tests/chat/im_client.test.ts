import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { IMClient } from "#scripts/chat/im/im_client";
import { IMErrorCode, type IMResponse } from "#scripts/chat/im/im_response";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import {
  type ChatFields,
  type ChatMessageName,
  decodeChat,
  encodeChat,
  encodeChatFrame,
} from "#scripts/protocol/chat_codec";
import { advanceTime, type ScriptedSocket, sockets } from "../client_core/scripted_connections";

const connectParams = {
  appId: 10050,
  roleId: 7,
  serverId: "3",
  appVersion: "",
  sdkVersion: "1.0",
  pf: "wx",
  url: "ws://c",
};

let client: IMClient;
let pushes: IMResponse[];
let initialSocketCount: number;
const onReconnect = vi.fn();
const onHeartBeat = vi.fn();

const connect = () =>
  client.connect(
    connectParams,
    (push) => pushes.push(push),
    onReconnect,
    onHeartBeat,
    () => 5000,
  );

/** Returns the outcome of a promise, or undefined while it is pending. */
async function getOutcome(promise: Promise<unknown>) {
  const end = promise.then(
    (response) => response as IMResponse,
    (failure) => failure as IMResponse,
  );
  return Promise.race([end, new Promise<void>((resolve) => setImmediate(resolve))]);
}

const getLastSocket = () => sockets.at(-1) as ScriptedSocket;

async function openClient(heartbeat = 60) {
  client = new IMClient(heartbeat);
  const connected = connect();
  getLastSocket().open();
  return connected;
}

const getSentFrames = () =>
  getLastSocket().sentMessages.map((bytes) => decodeChat("NetMsg", bytes as Uint8Array));
const ping = () => client.sendRequest({ appId: 1 }, "WSPingReq");
const search = () => client.sendRequest({ key: "a" }, "UserSearchReq");

function respond<Name extends ChatMessageName>(
  name: Name,
  fields: ChatFields<Name>,
  reqId = Number(getSentFrames().at(-1)?.reqId),
) {
  getLastSocket().receive(encodeChatFrame(name, fields, reqId));
}

beforeEach(() => {
  pushes = [];
  initialSocketCount = sockets.length;
  onReconnect.mockReset();
  onHeartBeat.mockReset();
});

afterEach(() => client.clear());

it("signs the address in the order that the server expects, and numbers its requests", async () => {
  expect(await openClient()).toMatchObject({ errCode: 0, operationID: "1" });
  const { hex_md5 } = EncodeDecode;
  const [address, query] = getLastSocket().address.split("?");
  expect(address).toBe("ws://c/");
  expect([...new URLSearchParams(query)]).toEqual([
    ...[
      ["appId", "10050"],
      ["roleId", "7"],
      ["serverId", "3"],
      ["appVersion", ""],
      ["sdkVersion", "1.0"],
    ],
    ...[
      ["pf", "wx"],
      ["reqestId", "1"],
      ["signTime", "5000"],
    ],
    ["sign", hex_md5(`${hex_md5("100507")}5000`)],
  ]);
  const found = search();
  expect(getSentFrames()).toMatchObject([{ msgId: "UserSearchReq" }]);
  expect(Number(getSentFrames()[0].reqId)).toBe(2);
  respond("UserSearchRet", { users: [{ userId: 9 }] });
  expect((await found).data.users.map(({ userId }) => Number(userId))).toEqual([9]);
});

it("handles refusals, unknown responses and pushes", async () => {
  await openClient();
  const refused = search();
  respond("UserSearchRet", { result: { success: false, opCode: -202 } });
  expect(await getOutcome(refused)).toMatchObject({
    errCode: -202,
    msgId: "UserSearchRet",
    operationID: "2",
  });
  const unknown = search();
  getLastSocket().receive(encodeChat("NetMsg", { msgId: "Nonsense", msgData: new Uint8Array(), reqId: 3 }));
  expect(await getOutcome(unknown)).toMatchObject({ errCode: 112, data: "" });
  const log = vi.spyOn(console, "error").mockReturnValue();
  getLastSocket().receive(new Uint8Array([255, 255, 1]));
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
  respond("AnotherLoginPush", { uid: 7 }, -1);
  respond("LoginResultPush", { result: { success: false, opCode: -302 } }, -1);
  expect(pushes.map(({ msgId }) => msgId)).toEqual(["AnotherLoginPush"]);
  const wrong = client.sendRequest({}, "Nonsense" as "WSPingReq");
  expect(await getOutcome(wrong)).toMatchObject({ errCode: IMErrorCode.Chat_Invalid_Proto });
});

it.each([
  [60, 60],
  [300, 290],
])("a client that should send a ping every %s seconds sends one every %s", async (wanted, seconds) => {
  await openClient(wanted);
  onHeartBeat.mockImplementation(() => void ping().catch(() => {}));
  const wait = async (time: number) => {
    advanceTime(time);
    if (getSentFrames().at(-1)?.msgId === "WSPingReq") respond("WSPingRet", {});
  };
  await wait(seconds - 1);
  expect(onHeartBeat).toHaveBeenCalledTimes(0);
  await wait(1.1);
  // The response to a ping doesn't delay the next one, while any other response does.
  await wait(seconds);
  expect(onHeartBeat).toHaveBeenCalledTimes(2);
  advanceTime(seconds - 5);
  const found = search();
  respond("UserSearchRet", {});
  await found;
  advanceTime(seconds - 1);
  expect(onHeartBeat).toHaveBeenCalledTimes(2);
});

it("fails pending requests when the connection is lost, and reconnects once, a second later", async () => {
  await openClient();
  const found = search();
  getLastSocket().end();
  getLastSocket().fail();
  expect(await getOutcome(found)).toMatchObject({
    errCode: IMErrorCode.ChatSDK_Ws_Close,
    msgId: "UserSearchReq",
  });
  expect(await getOutcome(search())).toMatchObject({ errCode: IMErrorCode.ChatSDK_Not_Connect, data: 3 });
  advanceTime(0.9);
  expect(onReconnect).toHaveBeenCalledTimes(0);
  advanceTime(0.2);
  expect(onReconnect).toHaveBeenCalledTimes(1);
});

it("tries to reach a dead server once a second, and checks for a connection that has died unnoticed", async () => {
  await openClient();
  client.checkConnection();
  expect(onHeartBeat).toHaveBeenCalledOnce();
  onReconnect.mockImplementation(() => void connect().catch(() => {}));
  getLastSocket().end();
  for (let second = 0; second < 60; second++) {
    advanceTime(1.01);
    getLastSocket().fail();
  }
  expect(onReconnect).toHaveBeenCalledTimes(60);
});

it("gives up on a silent server after 13 seconds, and fails all pending requests", async () => {
  await openClient();
  respond("AnotherLoginPush", { uid: 1 }, -1);
  const found = search();
  advanceTime(12.8);
  expect(await getOutcome(found)).toBeUndefined();
  expect(onReconnect).toHaveBeenCalledTimes(0);
  advanceTime(0.4);
  expect(await getOutcome(found)).toMatchObject({ errCode: IMErrorCode.ChatSDK_Ws_Close });
  expect(onReconnect).toHaveBeenCalledTimes(1);
});

it("opens one connection at a time, and none after it was closed", async () => {
  client = new IMClient(60);
  const first = connect();
  expect(await getOutcome(connect())).toMatchObject({ errCode: 0, operationID: "" });
  expect(sockets.length - initialSocketCount).toBe(1);
  const old = getLastSocket();
  client.clear();
  expect(await getOutcome(first)).toMatchObject({ errCode: IMErrorCode.ChatSDK_Ws_Close });
  old.end();
  advanceTime(70);
  expect(old.isClosed).toBe(true);
  expect(onReconnect).toHaveBeenCalledTimes(0);
  // A client that was closed while it was connecting can connect again.
  const again = connect();
  getLastSocket().open();
  expect(await again).toMatchObject({ operationID: "2" });
});
