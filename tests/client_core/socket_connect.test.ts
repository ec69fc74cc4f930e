import { afterEach, beforeEach, expect, it, vi } from "vitest";
import "#scripts/client_core/main";
import { ConnectState, SocketConnect } from "#scripts/client_core/network/socket_connect";
import { Log } from "#scripts/client_core/reports/log";
import { advanceTime, sockets } from "./scripted_connections";

const handlers = {
  url: "ws://war/",
  onOpen: vi.fn(),
  onError: vi.fn(),
  onClose: vi.fn(),
  onMsg: vi.fn(),
  sendHeartBeat: vi.fn(),
};
let connection: SocketConnect;
const getSocket = () => sockets[sockets.length - 1];

beforeEach(() => {
  vi.clearAllMocks();
  sockets.length = 0;
  connection = SocketConnect.createConnect(handlers);
});

afterEach(() => connection.close("test"));

it("opens, and passes on received messages", () => {
  expect(getSocket().address).toBe("ws://war/");
  expect(connection.connectStatus).toEqual(ConnectState.Connecting);
  connection.sendMsg(new Uint8Array([1]));
  getSocket().open();
  connection.sendMsg(new Uint8Array([2]));
  getSocket().receive(new Uint8Array([3]));
  expect(handlers.onOpen).toHaveBeenCalledTimes(1);
  expect(getSocket().sentMessages).toEqual([new Uint8Array([2])]);
  expect(handlers.onMsg.mock.calls[0][0].data).toEqual(new Uint8Array([3]).buffer);
});

it("reconnects a tick after each loss", () => {
  advanceTime(0.2);
  getSocket().fail();
  advanceTime(0.1);
  expect(sockets.length).toBe(2);
  expect(connection.connectStatus).toEqual(ConnectState.Connecting);
  getSocket().fail();
  advanceTime(0.1);
  getSocket().open();
  advanceTime(1);
  expect(sockets.length).toBe(3);
  expect(handlers.onError).toHaveBeenCalledTimes(2);
  expect(handlers.onClose).toHaveBeenCalledTimes(2);
});

it("stays closed on request, without notifying its owner", () => {
  getSocket().open();
  connection.close("change url");
  const old = getSocket();
  old.end();
  advanceTime(5);
  expect(sockets.length).toBe(1);
  expect(old.isClosed).toBe(true);
  expect(handlers.onClose).toHaveBeenCalledTimes(0);
  connection.url = "ws://other/";
  connection.reconnect();
  expect(getSocket().address).toBe("ws://other/");
});

it("closes an earlier socket that still responds", () => {
  const old = getSocket();
  connection.connect("ws://other/");
  old.open();
  expect(old.isClosed).toBe(true);
  expect(handlers.onOpen).toHaveBeenCalledTimes(0);
});

it("sends heartbeats while it is open", () => {
  advanceTime(5);
  getSocket().open();
  advanceTime(2.9);
  expect(handlers.sendHeartBeat).not.toHaveBeenCalled();
  advanceTime(3.1);
  expect(handlers.sendHeartBeat).toHaveBeenCalledTimes(2);
});

it("closes after a silence if its owner wants that", () => {
  getSocket().open();
  advanceTime(60);
  expect(connection.connectStatus).toBe(ConnectState.Open);
  connection.timeoutInterval = 2;
  advanceTime(1.5);
  connection.onHeartBeat();
  advanceTime(1.5);
  expect(connection.connectStatus).toBe(ConnectState.Open);
  advanceTime(1);
  expect(connection.connectStatus).toBe(ConnectState.Idle);
});

it("refuses an empty address", () => {
  const error = vi.spyOn(Log, "e").mockReturnValue();
  connection.connect("");
  expect(error).toHaveBeenCalledTimes(1);
  expect(sockets.length).toBe(1);
  error.mockRestore();
});
