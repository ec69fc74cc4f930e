import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { hostEvents } from "#engine/host/host";
import { net } from "#engine/net";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { Message } from "#scripts/protocol/message";
import { writeResponse } from "#server/write_response";
import { clock, pass, sockets } from "./scripted_connections";

Message.onModuleInitEnd();

const { TCP, SystemInfo, UserInfo, GALog } = core;
const PLAYER = 5;
const owner = {};
const heard: string[] = [];
const names = ["OPENED", "CLOSE", "ERROR", "TIMEOUT", "ERROR_TIMEOUT", "RECONNECT", "LOGOUT"] as const;
for (const name of names) TCP.regMsg(FrameEvent[`TCP_${name}`], () => heard.push(name), owner);
const count = (name: string) => heard.filter((other) => other === name).length;

const current = () => sockets[sockets.length - 1];
const heartBeat = () => writeResponse("HeartBeat", { ServerTs: 1 }, PLAYER);

function open() {
  TCP.connect(SystemInfo.webSocketUrl);
  current().open();
  heard.length = 0;
  return current();
}

beforeEach(() => {
  SystemInfo.webSocketUrl = "ws://game/";
  vi.spyOn(Log, "e").mockReturnValue();
  vi.spyOn(net, "send").mockResolvedValue({ status: 200, statusText: "", text: "{}" });
});

afterEach(() => {
  TCP.close();
  sockets.at(-1)?.end();
  sockets.length = 0;
  heard.length = 0;
  UserInfo.gameEnter = undefined;
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
});

it("connects once, however many callers ask for it", () => {
  const ga = vi.spyOn(GALog, "ga");
  TCP.connect("ws://game/");
  TCP.connect("ws://game/");
  expect([sockets.length, current().address, current().binaryType]).toEqual([1, "ws://game/", "arraybuffer"]);
  current().open();
  TCP.connect("ws://game/");
  expect([sockets.length, TCP.isOpened(), heard]).toEqual([1, true, ["OPENED"]]);
  expect(ga.mock.calls.map(([event, values]) => [event, values?.stage])).toEqual([
    ["c_tcp", "start"],
    ["c_tcp", "success"],
  ]);
});

it("reconnects after the server was down", () => {
  const report = vi.spyOn(GALog, "uploadLogTimely");
  open().fail();
  expect([heard, TCP.connectStatus]).toEqual([["ERROR", "CLOSE"], TCP.CONNECT_STATUS_FAIL]);
  expect(report).toHaveBeenCalledExactlyOnceWith("TCP webSocket error...error", "err_tcp");
  pass(0.1);
  for (let second = 0; second < 10; second++) {
    pass(1);
    current().fail();
  }
  expect([sockets.length, count("RECONNECT"), count("ERROR_TIMEOUT")]).toEqual([11, 10, 2]);
  pass(1);
  // An attempt that takes a while isn't interrupted.
  pass(3);
  expect(sockets.length).toBe(12);
  current().open();
  heard.length = 0;
  pass(3);
  expect([TCP.isOpened(), heard]).toEqual([true, []]);
});

it("fails for an invalid address as for a server that is down", () => {
  vi.spyOn(net, "openSocket").mockImplementationOnce(() => {
    throw new SyntaxError("no address");
  });
  TCP.connect("");
  expect(heard).toEqual([]);
  pass(0.1);
  expect([heard, TCP.connectStatus]).toEqual([["ERROR", "CLOSE"], TCP.CONNECT_STATUS_FAIL]);
});

describe("silence", () => {
  it("is reported after nine seconds, and again until a message arrives", () => {
    const socket = open();
    socket.receive(heartBeat());
    pass(8.9);
    clock.shiftWallClock(-3_600_000);
    expect(heard).toEqual([]);
    pass(1.2);
    clock.shiftWallClock(3_600_000);
    const told = count("TIMEOUT");
    expect(told).toBeGreaterThan(0);
    pass(2);
    expect(count("TIMEOUT")).toBe(told + 2);
    socket.receive(heartBeat());
    pass(8);
    expect(heard).toHaveLength(told + 2);
  });

  it("on a lost connection doesn't count for the next one", () => {
    const socket = open();
    socket.receive(heartBeat());
    socket.end();
    pass(12);
    current().open();
    heard.length = 0;
    pass(8.9);
    expect(heard).toEqual([]);
  });

  it("isn't measured before a login, and starts again after one", () => {
    const socket = open();
    socket.receive(heartBeat());
    TCP.tickCountBefore = undefined;
    pass(20);
    TCP.clearTickCountBefore();
    pass(9);
    expect(heard).toEqual([]);
    pass(2);
    expect(count("TIMEOUT")).toBeGreaterThan(0);
  });

  it("makes the client send a heartbeat every three seconds", () => {
    const socket = open();
    const beats = () => socket.sent.splice(0).length;
    socket.receive(heartBeat());
    pass(6);
    expect(beats()).toBe(0);
    UserInfo.gameEnter = true;
    socket.receive(heartBeat());
    pass(2.9);
    expect(beats()).toBe(0);
    pass(0.1);
    expect(beats()).toBe(1);
    pass(2);
    socket.receive(heartBeat());
    pass(2.9);
    expect(beats()).toBe(0);
    pass(3.1);
    expect(beats()).toBe(2);
    // While messages keep arriving, nothing else would request the server's time after the device's clock was
    // changed.
    clock.shiftWallClock(-300_000);
    pass(1);
    expect(beats()).toBe(1);
    clock.shiftWallClock(300_000);
  });
});

it("pauses while the app is in the background", () => {
  open().fail();
  heard.length = 0;
  hostEvents.emit("hide");
  pass(20);
  expect([heard, sockets.length]).toEqual([[], 1]);
  UserInfo.gameEnter = true;
  hostEvents.emit("show");
  expect([heard, sockets.length]).toEqual([["RECONNECT"], 2]);
});

describe("a frame", () => {
  it("is announced first, and its messages follow in order a tick later", () => {
    const socket = open();
    Notifier.listen(FrameEvent.TCP_RECEIVE, ({ data }) => heard.push(`${data.length} received`), owner);
    for (const id of [6, 1001]) TCP.regMsg(`tcp-${id}`, ({ className }) => heard.push(className), owner);
    socket.receive(
      writeResponse("TickOut", { Reason: 1 }, PLAYER),
      writeResponse("ErrorMsg", { Code: 2 }, PLAYER),
    );
    expect(heard).toEqual(["2 received", "LOGOUT"]);
    pass(0.1);
    expect(heard.slice(2)).toEqual(["TickOut", "ErrorMsg"]);

    // A hidden tab has no ticks, but messages that arrived before the connection was lost are still
    // delivered.
    heard.length = 0;
    socket.receive(writeResponse("ErrorMsg", { Code: 2 }, PLAYER));
    socket.end();
    pass(0.1);
    expect(heard.slice(0, 3)).toEqual(["1 received", "ErrorMsg", "CLOSE"]);
    open().receive(writeResponse("ErrorMsg", { Code: 2 }, PLAYER));
    TCP.close();
    expect(heard).toEqual(["1 received", "ErrorMsg"]);
  });

  it("that opens the socket again while the connection is being lost prevents the report of the loss", () => {
    const socket = open();
    const openAnew = () => {
      TCP.close();
      TCP.connect("ws://game/");
    };
    TCP.Notifier.listen("tcp-5", openAnew, owner, true);
    socket.receive(heartBeat());
    socket.end();
    current().open();
    expect([heard, sockets.length]).toEqual([["OPENED"], 2]);
  });

  it("that is incomplete is reported, and doesn't affect others", () => {
    const socket = open();
    const answered = vi.fn();
    Notifier.listen("HeartBeat", answered, owner);
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reported, owner);
    const frame = heartBeat();
    socket.receive(frame, frame.subarray(0, frame.length / 2));
    socket.receive(frame);
    pass(0.1);
    expect([answered.mock.calls.length, reported.mock.calls.length, TCP.isOpened()]).toEqual([2, 1, true]);
  });

  it("that can't be decoded counts as silence", () => {
    const socket = open();
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reported, owner);
    const { decodeMessage } = TCP;
    TCP.decodeMessage = () => {
      throw new Error("on purpose");
    };
    const before = TCP.tickCountBefore;
    socket.receive(heartBeat());
    TCP.decodeMessage = decodeMessage;
    expect([reported.mock.calls.length, TCP.tickCountBefore]).toEqual([1, before]);
  });

  it("from a closed or replaced connection is ignored", () => {
    const received = vi.fn();
    Notifier.listen(FrameEvent.TCP_RECEIVE, received, owner);
    const closed = open();
    TCP.close();
    closed.receive(heartBeat());
    const failed = open();
    failed.onerror?.({ type: "error" });
    pass(1);
    expect([failed.closed, current() === failed]).toEqual([true, false]);
    failed.receive(heartBeat());
    expect(received).not.toHaveBeenCalled();
  });
});

describe("after closing on request", () => {
  it("it stays closed", () => {
    const socket = open();
    TCP.close();
    expect([socket.closed, TCP.isTimerInited, TCP.connectStatus]).toEqual([
      true,
      false,
      TCP.CONNECT_STATUS_CLOSING,
    ]);
    socket.end();
    pass(10);
    expect([heard, sockets.length, TCP.connectStatus]).toEqual([[], 1, TCP.CONNECT_STATUS_FAIL]);
    TCP.sendMsg(new Uint8Array(1));
    expect(socket.sent).toEqual([]);
  });

  it("the end of the old connection doesn't affect the new one", () => {
    const old = open();
    TCP.close();
    open();
    old.end();
    expect(TCP.isOpened()).toBe(true);
  });

  it("it can be opened again, even without a previous connection", () => {
    TCP.close();
    TCP.close();
    expect(TCP.connectStatus).toBe(TCP.CONNECT_STATUS_CLOSING);
    open();
    expect(TCP.isOpened()).toBe(true);
  });
});
