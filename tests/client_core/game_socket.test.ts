import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { hostEvents } from "#engine/host";
import { net } from "#engine/net";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { Message } from "#scripts/protocol/message";
import { Code } from "#server/game/request_error";
import { writeResponse } from "#server/write_response";
import { advanceTime, clock, sockets } from "./scripted_connections";

Message.onModuleInitEnd();
// The socket takes a message at time 0 for none.
clock.advance(1000);

const { TCP, SystemInfo, UserInfo, GALog } = core;
const PLAYER = 5;
const owner = {};
const events: string[] = [];
const names = ["OPENED", "CLOSE", "ERROR", "TIMEOUT", "ERROR_TIMEOUT", "RECONNECT", "LOGOUT"] as const;
for (const name of names) TCP.regMsg(FrameEvent[`TCP_${name}`], () => events.push(name), owner);
const countEvents = (name: string) => events.filter((other) => other === name).length;

const getSocket = () => sockets[sockets.length - 1];
const createHeartBeat = () => writeResponse("HeartBeat", { ServerTs: 1 }, PLAYER);

function openConnection() {
  TCP.connect(SystemInfo.webSocketUrl);
  getSocket().open();
  events.length = 0;
  return getSocket();
}

beforeEach(() => {
  // Begin right after one of the checks of the connection, which happen every second.
  Object.assign(TCP, { tickCount2: 0, ucTickCount: 0 });
  SystemInfo.webSocketUrl = "ws://game/";
  vi.spyOn(Log, "e").mockReturnValue();
  vi.spyOn(net, "send").mockResolvedValue({ status: 200, statusText: "", text: "{}" });
});

afterEach(() => {
  TCP.close();
  sockets.at(-1)?.end();
  sockets.length = 0;
  events.length = 0;
  UserInfo.gameEnter = undefined;
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
});

it("connects once, however many callers ask for it", () => {
  const ga = vi.spyOn(GALog, "ga");
  TCP.connect("ws://game/");
  TCP.connect("ws://game/");
  expect(sockets.length).toBe(1);
  expect(getSocket().address).toBe("ws://game/");
  expect(getSocket().binaryType).toBe("arraybuffer");
  getSocket().open();
  TCP.connect("ws://game/");
  expect(sockets.length).toBe(1);
  expect(TCP.isOpened()).toBe(true);
  expect(events).toEqual(["OPENED"]);
  expect(ga.mock.calls.map(([event, values]) => [event, values?.stage])).toEqual([
    ["c_tcp", "start"],
    ["c_tcp", "success"],
  ]);
});

it("reconnects after the server was down", () => {
  const uploadLogTimely = vi.spyOn(GALog, "uploadLogTimely");
  openConnection().fail();
  expect(events).toEqual(["ERROR", "CLOSE"]);
  expect(TCP.connectStatus).toEqual(TCP.CONNECT_STATUS_FAIL);
  expect(uploadLogTimely).toHaveBeenCalledExactlyOnceWith("TCP webSocket error...error", "err_tcp");
  advanceTime(0.1);
  for (let second = 0; second < 10; second++) {
    advanceTime(1);
    getSocket().fail();
  }
  expect(sockets.length).toBe(11);
  expect(countEvents("RECONNECT")).toBe(10);
  expect(countEvents("ERROR_TIMEOUT")).toBe(2);
  advanceTime(1);
  // An attempt that takes a while isn't interrupted.
  advanceTime(3);
  expect(sockets.length).toBe(12);
  getSocket().open();
  events.length = 0;
  advanceTime(3);
  expect(TCP.isOpened()).toBe(true);
  expect(events).toEqual([]);
});

it("fails for an invalid address as for a server that is down", () => {
  vi.spyOn(net, "openSocket").mockImplementationOnce(() => {
    throw new SyntaxError("no address");
  });
  TCP.connect("");
  expect(events).toEqual([]);
  advanceTime(0.1);
  expect(events).toEqual(["ERROR", "CLOSE"]);
  expect(TCP.connectStatus).toEqual(TCP.CONNECT_STATUS_FAIL);
});

describe("silence", () => {
  it("is reported after nine seconds, and again until a message arrives", () => {
    const socket = openConnection();
    socket.receive(createHeartBeat());
    advanceTime(8.9);
    clock.shiftWallClock(-3_600_000);
    expect(events).toEqual([]);
    advanceTime(1.2);
    clock.shiftWallClock(3_600_000);
    const timeoutCount = countEvents("TIMEOUT");
    expect(timeoutCount).toBeGreaterThan(0);
    advanceTime(2);
    expect(countEvents("TIMEOUT")).toBe(timeoutCount + 2);
    socket.receive(createHeartBeat());
    advanceTime(8);
    expect(events).toHaveLength(timeoutCount + 2);
  });

  it("on a lost connection doesn't count for the next one", () => {
    const socket = openConnection();
    socket.receive(createHeartBeat());
    socket.end();
    advanceTime(12);
    getSocket().open();
    events.length = 0;
    advanceTime(8.9);
    expect(events).toEqual([]);
  });

  it("isn't measured before a login, and starts again after one", () => {
    const socket = openConnection();
    socket.receive(createHeartBeat());
    TCP.tickCountBefore = undefined;
    advanceTime(20);
    TCP.clearTickCountBefore();
    advanceTime(9);
    expect(events).toEqual([]);
    advanceTime(2);
    expect(countEvents("TIMEOUT")).toBeGreaterThan(0);
  });

  it("makes the client send a heartbeat every three seconds", () => {
    const socket = openConnection();
    const takeHeartBeats = () => socket.sentMessages.splice(0).length;
    socket.receive(createHeartBeat());
    advanceTime(6);
    expect(takeHeartBeats()).toBe(0);
    UserInfo.gameEnter = true;
    socket.receive(createHeartBeat());
    advanceTime(2.9);
    expect(takeHeartBeats()).toBe(0);
    advanceTime(0.1);
    expect(takeHeartBeats()).toBe(1);
    advanceTime(2);
    socket.receive(createHeartBeat());
    advanceTime(2.9);
    expect(takeHeartBeats()).toBe(0);
    advanceTime(3.1);
    expect(takeHeartBeats()).toBe(2);
    // A change of the device's clock causes an extra heartbeat. Nothing else would request the server's time
    // while messages keep arriving.
    clock.shiftWallClock(-300_000);
    advanceTime(1);
    expect(takeHeartBeats()).toBe(1);
    clock.shiftWallClock(300_000);
  });
});

it("pauses while the app is in the background", () => {
  openConnection().fail();
  events.length = 0;
  hostEvents.emit("hide");
  advanceTime(20);
  expect(events).toEqual([]);
  expect(sockets.length).toBe(1);
  UserInfo.gameEnter = true;
  hostEvents.emit("show");
  expect(events).toEqual(["RECONNECT"]);
  expect(sockets.length).toBe(2);
});

describe("a frame", () => {
  it("is announced first, and its messages follow in order a tick later", () => {
    const socket = openConnection();
    Notifier.listen(FrameEvent.TCP_RECEIVE, ({ data }) => events.push(`${data.length} received`), owner);
    for (const id of [6, 1001]) TCP.regMsg(`tcp-${id}`, ({ className }) => events.push(className), owner);
    socket.receive(
      writeResponse("TickOut", { Reason: 1 }, PLAYER),
      writeResponse("ErrorMsg", { Code: Code.InvalidPlayer }, PLAYER),
    );
    expect(events).toEqual(["2 received", "LOGOUT"]);
    advanceTime(0.1);
    expect(events.slice(2)).toEqual(["TickOut", "ErrorMsg"]);

    // A hidden tab has no ticks, but messages that arrived before the connection was lost are still
    // delivered.
    events.length = 0;
    socket.receive(writeResponse("ErrorMsg", { Code: Code.InvalidPlayer }, PLAYER));
    socket.end();
    advanceTime(0.1);
    expect(events.slice(0, 3)).toEqual(["1 received", "ErrorMsg", "CLOSE"]);
    openConnection().receive(writeResponse("ErrorMsg", { Code: Code.InvalidPlayer }, PLAYER));
    TCP.close();
    expect(events).toEqual(["1 received", "ErrorMsg"]);
  });

  it("that opens the socket again while the connection is being lost prevents the report of the loss", () => {
    const socket = openConnection();
    const reopenSocket = () => {
      TCP.close();
      TCP.connect("ws://game/");
    };
    TCP.Notifier.listen("tcp-5", reopenSocket, owner, true);
    socket.receive(createHeartBeat());
    socket.end();
    getSocket().open();
    expect(events).toEqual(["OPENED"]);
    expect(sockets.length).toBe(2);
  });

  it("that is incomplete is reported, and doesn't affect others", () => {
    const socket = openConnection();
    const onResponse = vi.fn();
    Notifier.listen("HeartBeat", onResponse, owner);
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reported, owner);
    const frame = createHeartBeat();
    socket.receive(frame, frame.subarray(0, frame.length / 2));
    socket.receive(frame);
    advanceTime(0.1);
    expect(onResponse).toHaveBeenCalledTimes(2);
    expect(reported).toHaveBeenCalledTimes(1);
    expect(TCP.isOpened()).toBe(true);
  });

  it("that can't be decoded counts as silence", () => {
    const socket = openConnection();
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reported, owner);
    const { decodeMessage } = TCP;
    TCP.decodeMessage = () => {
      throw new Error("on purpose");
    };
    const before = TCP.tickCountBefore;
    socket.receive(createHeartBeat());
    TCP.decodeMessage = decodeMessage;
    expect(reported).toHaveBeenCalledTimes(1);
    expect(TCP.tickCountBefore).toEqual(before);
  });

  it("from a closed or replaced connection is ignored", () => {
    const received = vi.fn();
    Notifier.listen(FrameEvent.TCP_RECEIVE, received, owner);
    const closed = openConnection();
    TCP.close();
    closed.receive(createHeartBeat());
    const failed = openConnection();
    failed.onerror?.({ type: "error" });
    advanceTime(1.1);
    expect(failed.isClosed).toBe(true);
    expect(getSocket() === failed).toBe(false);
    failed.receive(createHeartBeat());
    expect(received).not.toHaveBeenCalled();
  });
});

describe("after closing on request", () => {
  it("it stays closed", () => {
    const socket = openConnection();
    TCP.close();
    expect(socket.isClosed).toBe(true);
    expect(TCP.isTimerInited).toBe(false);
    expect(TCP.connectStatus).toEqual(TCP.CONNECT_STATUS_CLOSING);
    socket.end();
    advanceTime(10);
    expect(events).toEqual([]);
    expect(sockets.length).toBe(1);
    expect(TCP.connectStatus).toEqual(TCP.CONNECT_STATUS_FAIL);
    TCP.sendMsg(new Uint8Array(1));
    expect(socket.sentMessages).toEqual([]);
  });

  it("the end of the old connection doesn't affect the new one", () => {
    const old = openConnection();
    TCP.close();
    openConnection();
    old.end();
    expect(TCP.isOpened()).toBe(true);
  });

  it("it can be opened again, even without a previous connection", () => {
    TCP.close();
    TCP.close();
    expect(TCP.connectStatus).toBe(TCP.CONNECT_STATUS_CLOSING);
    openConnection();
    expect(TCP.isOpened()).toBe(true);
  });
});
