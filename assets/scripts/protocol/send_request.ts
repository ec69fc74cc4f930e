import { pendingLoads } from "#engine/pending_loads";
import { scheduler } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/network/tcp_event";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";
import { ClientMessageHandle } from "./client_message_handle";
import "./message_events";
import { ClientProtocols, type MessageName } from "./client_protocols";
import type { RequestFields, ResponseFields } from "./message_fields";
import type { MessageInfo } from "./message_proto_info";

/**
 * `Code` of a request that got no response, usually because the connection was lost. The server's own codes
 * are positive.
 */
export const CONNECTION_LOST = -2;

type ResponseData = Record<string, unknown>;
type Info<Name extends MessageName> = (typeof ClientProtocols)[Name];

/**
 * Sends a request for a player's action. The promise never rejects, and resolves exactly once with the
 * response. If the request was refused or got no response, its `Code` isn't 0. There is no timeout while the
 * connection is open, because the server may already have carried out the request. Requests of the same name
 * are sent one after another.
 */
export function sendRequest<Name extends MessageName>(
  name: Name,
  fields: RequestFields<Info<Name>> = {},
): Promise<ResponseFields<Info<Name>>> {
  let queue = queues.get(name);
  if (!queue) {
    queue = new RequestQueue(ClientProtocols[name]);
    queues.set(name, queue);
  }
  return queue.send(fields) as Promise<ResponseFields<Info<Name>>>;
}

/** Ends pending requests when their connection is lost, and opens the blocked queues after the next login. */
export function watchConnection() {
  for (const event of [FrameEvent.TCP_CLOSE, FrameEvent.TCP_ERROR, FrameEvent.TCP_OPENED]) {
    Notifier.listen(event, onConnectionLost, queues);
  }
  // Check every second, because a socket that was closed on request triggers no event.
  scheduler.schedule(queues, endIfClosed, { interval: 1 });
  Notifier.listen("Login", onLogin, queues);
  Notifier.listen("Reconnect", onLogin, queues);
  Notifier.listen("GVGRegiser", onGuildWarLogin, queues);
  Notifier.listen("ErrorMsg", onRefused, queues);
  Notifier.listen(FrameEvent.ANSWER_UNREADABLE, onUnreadable, queues);
}

/**
 * Call this if the server has carried out a request whose response was lost, or may have. Requests that
 * repeat it then end without being sent, because the player would pay twice. With `dropsOthers`, all waiting
 * requests of this name end, in case they depend on the result that the player doesn't know yet.
 */
export function dropRepeatedRequests(name: MessageName, dropsOthers: boolean) {
  queues.get(name)?.dropRepeatedRequests(dropsOthers);
}

/**
 * Ends the requests of the guild war when its own connection is lost. Their queues open again after the next
 * registration.
 */
export function endGuildWarRequests() {
  for (const queue of queues.values()) if (!queue.usesGameSocket) queue.onConnectionLost();
}

class PendingRequest {
  constructor(
    readonly fields: object,
    private readonly resolve: (response: ResponseData) => void,
  ) {
    loadingTracker.begin(this);
    // Let a screen that is opening wait for the data that it requests.
    if (screenReveal.isHidingScreen) pendingLoads.add(this);
  }

  get key() {
    return JSON.stringify(this.fields);
  }

  settle(response: ResponseData) {
    pendingLoads.remove(this);
    loadingTracker.end(this);
    this.resolve(response);
  }
}

/** Queue for the requests of one message. */
class RequestQueue {
  inFlight?: PendingRequest;
  private waiting: PendingRequest[] = [];
  /** Request that ended with its connection. Until the next login, no other request of this queue is sent. */
  private lostRequest?: PendingRequest;
  /** Whether a request repeats the lost one, which has already been carried out. */
  private isRepeated: (request: PendingRequest) => boolean = () => false;

  constructor(private readonly info: MessageInfo) {
    Notifier.listen(info.className, this.onResponse, this);
  }

  /** Whether requests are sent over the game socket. The guild war has its own connection. */
  get usesGameSocket() {
    return !ClientMessageHandle.protoSenders.has(this.info.protoId);
  }

  send(fields: object) {
    return new Promise<ResponseData>((resolve) => {
      this.waiting.push(new PendingRequest(fields, resolve));
      this.sendWaitingRequests();
    });
  }

  onResponse(response: ResponseData) {
    const request = this.inFlight;
    this.inFlight = undefined;
    request?.settle(response);
    this.sendWaitingRequests();
  }

  onConnectionLost() {
    const endedRequests = this.inFlight ? [this.inFlight, ...this.waiting] : this.waiting;
    if (this.inFlight) this.giveUp();
    this.waiting = [];
    this.isRepeated = () => false;
    for (const request of endedRequests) request.settle({ Code: CONNECTION_LOST });
  }

  /**
   * Marks requests that repeat the lost one, so that they end when the queue opens. This also applies to
   * requests made until then, because the player can't see the result any earlier.
   */
  dropRepeatedRequests(dropsOthers: boolean) {
    const { lostRequest } = this;
    if (lostRequest) this.isRepeated = ({ key }) => dropsOthers || key === lostRequest.key;
  }

  open() {
    const endedRequests = this.waiting.filter(this.isRepeated);
    this.waiting = this.waiting.filter((request) => !endedRequests.includes(request));
    this.isRepeated = () => false;
    this.lostRequest = undefined;
    for (const request of endedRequests) request.settle({ Code: CONNECTION_LOST });
    this.sendWaitingRequests();
  }

  private giveUp() {
    this.lostRequest = this.inFlight;
    this.inFlight = undefined;
    this.reportLostResponse();
  }

  reportLostResponse() {
    Notifier.trigger(FrameEvent.ANSWER_LOST, this.info.className as MessageName);
  }

  private sendWaitingRequests() {
    if (this.usesGameSocket && !core.TCP.isOpened()) return this.onConnectionLost();
    while (!this.inFlight && !this.lostRequest) {
      const request = this.waiting.shift();
      if (!request) return;
      if (this.info.response) this.inFlight = request;
      ClientMessageHandle.sendTcp(this.info, request.fields);
      if (!this.info.response) request.settle({});
    }
  }
}

const queues = new Map<MessageName, RequestQueue>();

function onConnectionLost() {
  scheduler.unschedule(queues, openGameQueues);
  for (const queue of queues.values()) if (queue.usesGameSocket) queue.onConnectionLost();
}

function endIfClosed() {
  if (!core.TCP.isOpened()) onConnectionLost();
}

/** Opens the queues in the next frame, when the player's record shows what became of the lost requests. */
function onLogin({ Code }: { Code?: number }) {
  if (!Code) scheduler.once(queues, openGameQueues);
}

const openGameQueues = () => openQueues(true);

function onGuildWarLogin({ Code }: { Code?: number }) {
  if (!Code) openQueues(false);
}

function openQueues(useGameSocket: boolean) {
  for (const queue of queues.values()) if (queue.usesGameSocket === useGameSocket) queue.open();
}

/** Ends a request that the server has refused with an `ErrorMsg` instead of a response. */
function onRefused({ Code, Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
  for (const [name, queue] of queues) {
    if (ClientProtocols[name].protoId === Err_ProtoId) queue.onResponse({ Code });
  }
}

/**
 * Ends a request that was carried out, but whose response can't be read. The caller is notified as if it had
 * been refused.
 */
function onUnreadable(name: MessageName) {
  const queue = queues.get(name);
  if (queue?.inFlight) queue.reportLostResponse();
  Notifier.trigger("ErrorMsg", { Code: CONNECTION_LOST, Err_ProtoId: ClientProtocols[name].protoId });
}
