import { afterEach, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { scheduler } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { writeFrame } from "#scripts/protocol/frame_codec";
import { messageManager } from "#scripts/protocol/message_manager";
import { CONNECTION_LOST, endGuildWarRequests, sendRequest } from "#scripts/protocol/send_request";
import { Code } from "#server/game/request_error";
import { socket } from "./scripted_socket";

const owner = {};

afterEach(() => {
  // Ends the requests that a test has left pending, so that all names can be requested again.
  socket.open();
  logIn();
  Notifier.ignoreScope(owner);
  socket.sentMessages.length = 0;
});

function logIn() {
  socket.respond("Login", { Code: 0 });
  scheduler.step(0);
}

/** Returns the result of a promise, or "pending". */
async function getState(promise: Promise<unknown>) {
  await Promise.resolve();
  return Promise.race([promise, Promise.resolve("pending")]);
}

const takeRequests = () => socket.takeRequests().map(({ values }) => values[0]);

it("passes the first response to all waiting callers, and every response to listeners", () => {
  const first = vi.fn();
  const second = vi.fn();
  const lasting = vi.fn();
  messageManager.listen(ClientProtocols.GetFpInfo, lasting, owner);
  messageManager.request(ClientProtocols.GetFpInfo, { TargetUid: 1 }, first, owner);
  messageManager.request(ClientProtocols.GetFpInfo, undefined, second, owner);
  messageManager.request(ClientProtocols.GetFpInfo, [3, 6]);
  expect(socket.takeRequests().map(({ values }) => values)).toEqual([
    [1, null],
    [null, null],
    [3, 6],
  ]);
  socket.respond("GetFpInfo", { Code: 0, Data: 10 });
  socket.respond("GetFpInfo", { Code: 0, Data: 20 });
  expect(first).toHaveBeenCalledExactlyOnceWith({ Code: 0, Msg: undefined, Data: 10 });
  expect(second).toHaveBeenCalledTimes(1);
  expect(lasting.mock.calls.map(([answer]) => answer.Data)).toEqual([10, 20]);
});

it("reports an error code before the response, and no other code", () => {
  const calls: unknown[] = [];
  Notifier.listen(FrameEvent.MSG_CODE_ERROR, (code) => calls.push(code), owner);
  messageManager.listen(ClientProtocols.ErrorMsg, (push) => calls.push(push), owner);
  socket.respond("See_Mail", { Code: 0 });
  socket.respond("HeartBeat", { ServerTs: 5 });
  socket.respond("ErrorMsg", { Code: Code.Wait, Err_ProtoId: 5001 });
  expect(calls).toEqual([Code.Wait, { Code: Code.Wait, Err_ProtoId: 5001 }]);
});

it("sends requests with the same name one after the other", async () => {
  const first = sendRequest("GloopUpgrade", { GloopId: 1 });
  const second = sendRequest("GloopUpgrade", { GloopId: 2 });
  const other = sendRequest("GloopPromote", { GloopId: 3 });
  expect(takeRequests()).toEqual([1, 3]);
  socket.respond("GloopUpgrade", { Code: 7 });
  expect(await first).toMatchObject({ Code: 7 });
  expect(await getState(second)).toBe("pending");
  expect(takeRequests()).toEqual([2]);
  socket.respond("ErrorMsg", { Code: 9, Err_ProtoId: ClientProtocols.GloopUpgrade.protoId });
  expect(await second).toEqual({ Code: 9 });
  expect(await getState(other)).toBe("pending");
});

it("a screen that opens only waits for its own requests", () => {
  const screen = game.scene.addChild(new Node("screen"));
  sendRequest("GloopUpgrade", { GloopId: 1 });
  expect(pendingLoads.isComplete(screen)).toBe(true);
  screenReveal.isEnabled = true;
  screenReveal.hideUntilLoaded(screen, false);
  sendRequest("GloopPromote", { GloopId: 2 });
  expect(pendingLoads.isComplete(screen)).toBe(false);
  socket.respond("GloopPromote", { Code: 0 });
  expect(pendingLoads.isComplete(screen)).toBe(true);
  screenReveal.update(() => {});
  screenReveal.isEnabled = false;
});

it("settles requests without a response when they are sent", async () => {
  expect(await sendRequest("AfterLogin")).toEqual({});
  expect(socket.takeRequests()).toHaveLength(1);
});

it("waits for a response as long as the connection is open", async () => {
  const requests = [sendRequest("Del_Mail", { MailId: 1 }), sendRequest("Del_Mail", { MailId: 2 })];
  scheduler.step(600);
  expect(await Promise.all(requests.map(getState))).toEqual(["pending", "pending"]);
  expect(takeRequests()).toEqual([1]);
  socket.respond("Del_Mail", { Code: 0, Msg: "of the first" });
  expect(await requests[0]).toEqual({ Code: 0, Msg: "of the first" });
  expect(takeRequests()).toEqual([2]);
});

it("ends a request whose response can't be read, and continues with the next", async () => {
  const requests = [sendRequest("Del_Mail", { MailId: 1 }), sendRequest("Del_Mail", { MailId: 2 })];
  const unreadable = writeFrame(-ClientProtocols.Del_Mail.protoId, 0, Uint8Array.of(0xc1));
  const onLost = vi.fn();
  Notifier.listen(FrameEvent.ANSWER_LOST, onLost, owner);
  socket.decodeMessage(unreadable.buffer);
  expect(await requests[0]).toEqual({ Code: CONNECTION_LOST });
  expect(onLost.mock.calls).toEqual([["Del_Mail"]]);
  expect(takeRequests()).toEqual([1, 2]);
  socket.respond("Del_Mail", { Code: 0 });
  expect(await requests[1]).toMatchObject({ Code: 0 });
});

it("ends requests when the connection is lost, and continues after the next login", async () => {
  const requests = [sendRequest("TaskGetReward", { TaskId: 1 }), sendRequest("TaskGetReward", { TaskId: 2 })];
  socket.disconnect();
  requests.push(sendRequest("TaskGetReward", { TaskId: 3 }));
  for (const request of requests) expect(await request).toEqual({ Code: CONNECTION_LOST });
  expect(takeRequests()).toEqual([1]);

  // The next connection is lost right after its login, and the one after that refuses the first login.
  socket.open();
  socket.respond("Login", { Code: 0 });
  socket.disconnect();
  socket.open();
  const afterwards = sendRequest("TaskGetReward", { TaskId: 4 });
  scheduler.step(0);
  socket.respond("Login", { Code: 16 });
  expect(takeRequests()).toEqual([]);
  logIn();
  expect(takeRequests()).toEqual([4]);
  socket.respond("TaskGetReward", { Code: 0, Rewards: { 5: 1 } });
  expect(await afterwards).toMatchObject({ Rewards: { 5: 1 } });
});

it("doesn't end requests that use a connection of their own", async () => {
  const sender = vi.fn();
  ClientMessageHandle.setProtocolSender(ClientProtocols.GVGMarch.protoId, sender);
  const first = sendRequest("GVGMarch", { TargetId: 1 });
  socket.disconnect();
  expect(await getState(first)).toBe("pending");
  endGuildWarRequests();
  expect(await first).toEqual({ Code: CONNECTION_LOST });
  const second = sendRequest("GVGMarch", { TargetId: 2 });
  expect(sender).toHaveBeenCalledTimes(1);
  Notifier.trigger("GVGRegiser", { Code: 0 });
  expect(sender).toHaveBeenCalledTimes(2);
  Notifier.trigger("GVGMarch", { Code: 0 });
  expect(await second).toEqual({ Code: 0 });
});
