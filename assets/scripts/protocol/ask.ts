import { arrivals } from "#engine/arrivals";
import { curtain } from "#engine/curtain";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import "#scripts/client_core/network/tcp_event";
import { awaited } from "#scripts/client_core/screens/awaited";
import { ClientMessageHandle } from "./client_message_handle";
import "./message_events";
import { ClientProtocols, type MessageName } from "./client_protocols";
import type { AnswerFields, RequestFields } from "./message_fields";
import type { MessageInfo } from "./message_proto_info";

/** The `Code` of a request whose answer was lost, mostly with its connection. The server's own codes are positive. */
export const CONNECTION_LOST = -2;

type Answer = Record<string, unknown>;
type Info<Name extends MessageName> = (typeof ClientProtocols)[Name];

/**
 * Sends a request on behalf of a player's tap. The promise never fails and settles exactly once, with the
 * answer; a refused request, and one that got no answer, have a `Code` other than 0. However long an answer takes, it
 * is waited for as long as the connection stands: what it tells is already booked. Two requests of the same name never
 * travel at once: the later one waits in line.
 */
export function ask<Name extends MessageName>(
  name: Name,
  fields: RequestFields<Info<Name>> = {},
): Promise<AnswerFields<Info<Name>>> {
  let line = lines.get(name);
  if (!line) {
    line = new Line(ClientProtocols[name]);
    lines.set(name, line);
  }
  return line.ask(fields) as Promise<AnswerFields<Info<Name>>>;
}

/** Lets the requests in flight end with their connection, and the closed names open with the next login. */
export function followConnection() {
  for (const event of [FrameEvent.TCP_CLOSE, FrameEvent.TCP_ERROR, FrameEvent.TCP_OPENED]) {
    Notifier.listen(event, onConnectionLost, lines);
  }
  // A socket that was closed on request says nothing.
  scheduler.schedule(lines, endIfClosed, { interval: 1 });
  Notifier.listen("Login", onLogin, lines);
  Notifier.listen("Reconnect", onLogin, lines);
  Notifier.listen("GVGRegiser", onWarLogin, lines);
  Notifier.listen("ErrorMsg", onRefused, lines);
  Notifier.listen(FrameEvent.ANSWER_UNREADABLE, onUnreadable, lines);
}

/**
 * What was lost has been done. Whoever asked again before he knew would pay for the same twice; whoever wants something
 * else gets it, unless that hangs on what he doesn't know yet.
 */
export function endRepeated(name: MessageName, withOthers: boolean) {
  lines.get(name)?.endRepeated(withOthers);
}

/** The guild war's own connection is lost. Its names open again with the next registration there. */
export function endWarRequests() {
  for (const line of lines.values()) if (!line.usesGameSocket) line.onConnectionLost();
}

class PendingRequest {
  constructor(
    readonly fields: object,
    private readonly resolve: (answer: Answer) => void,
  ) {
    awaited.expect(this);
    // What a screen asks for while it opens, it is going to show.
    if (curtain.isDown) arrivals.expect(this);
  }

  get wish() {
    return JSON.stringify(this.fields);
  }

  settle(answer: Answer) {
    arrivals.end(this);
    awaited.end(this);
    this.resolve(answer);
  }
}

/** The requests of one message, in the order of asking. */
class Line {
  inFlight?: PendingRequest;
  private waiting: PendingRequest[] = [];
  /** It has ended with its connection. Until the next login nobody would answer another one. */
  private lost?: PendingRequest;
  /** Whether somebody asks for what the lost one has done. */
  private isRepeated: (request: PendingRequest) => boolean = () => false;

  constructor(private readonly info: MessageInfo) {
    Notifier.listen(info.className, this.onAnswer, this);
  }

  /** The guild war has a connection of its own. */
  get usesGameSocket() {
    return !ClientMessageHandle.protoSenders.has(this.info.protoId);
  }

  ask(fields: object) {
    return new Promise<Answer>((resolve) => {
      this.waiting.push(new PendingRequest(fields, resolve));
      this.sendNext();
    });
  }

  onAnswer(answer: Answer) {
    const request = this.inFlight;
    this.inFlight = undefined;
    request?.settle(answer);
    this.sendNext();
  }

  onConnectionLost() {
    const ended = this.inFlight ? [this.inFlight, ...this.waiting] : this.waiting;
    if (this.inFlight) this.giveUp();
    this.waiting = [];
    this.isRepeated = () => false;
    for (const request of ended) request.settle({ Code: CONNECTION_LOST });
  }

  /** Also those who ask until it opens: what they are told is on the screen by then, and no sooner. */
  endRepeated(withOthers: boolean) {
    const { lost } = this;
    if (lost) this.isRepeated = ({ wish }) => withOthers || wish === lost.wish;
  }

  open() {
    const ended = this.waiting.filter(this.isRepeated);
    this.waiting = this.waiting.filter((request) => !ended.includes(request));
    this.isRepeated = () => false;
    this.lost = undefined;
    for (const request of ended) request.settle({ Code: CONNECTION_LOST });
    this.sendNext();
  }

  private giveUp() {
    this.lost = this.inFlight;
    this.inFlight = undefined;
    this.tellOfLoss();
  }

  tellOfLoss() {
    Notifier.trigger(FrameEvent.ANSWER_LOST, this.info.className as MessageName);
  }

  private sendNext() {
    if (this.usesGameSocket && !core.TCP.isOpened()) return this.onConnectionLost();
    while (!this.inFlight && !this.lost) {
      const request = this.waiting.shift();
      if (!request) return;
      if (this.info.response) this.inFlight = request;
      ClientMessageHandle.sendTcp(this.info, request.fields);
      if (!this.info.response) request.settle({});
    }
  }
}

const lines = new Map<MessageName, Line>();

function onConnectionLost() {
  scheduler.unschedule(lines, openGameLines);
  for (const line of lines.values()) if (line.usesGameSocket) line.onConnectionLost();
}

function endIfClosed() {
  if (!core.TCP.isOpened()) onConnectionLost();
}

/** By the next frame the player's record has told what became of the lost ones. */
function onLogin({ Code }: { Code?: number }) {
  if (!Code) scheduler.once(lines, openGameLines);
}

const openGameLines = () => openLines(true);

function onWarLogin({ Code }: { Code?: number }) {
  if (!Code) openLines(false);
}

function openLines(ofGameSocket: boolean) {
  for (const line of lines.values()) if (line.usesGameSocket === ofGameSocket) line.open();
}

/** The server may refuse a request with this push in place of its answer. */
function onRefused({ Code, Err_ProtoId }: AnswerFields<typeof ClientProtocols.ErrorMsg>) {
  for (const [name, line] of lines) {
    if (ClientProtocols[name].protoId === Err_ProtoId) line.onAnswer({ Code });
  }
}

/** What was asked for is done, but nobody will hear of it. Whoever waits is let go, as by a refusal. */
function onUnreadable(name: MessageName) {
  const line = lines.get(name);
  if (line?.inFlight) line.tellOfLoss();
  Notifier.trigger("ErrorMsg", { Code: CONNECTION_LOST, Err_ProtoId: ClientProtocols[name].protoId });
}
