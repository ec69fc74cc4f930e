import type { WebSocket } from "ws";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import type { MessageInfo } from "#scripts/protocol/message_proto_info";
import { markAuthenticated, respondsToPing } from "#server/http";
import { Outbox } from "#server/outbox";
import { logFailure, runSafely, warnDaily } from "#server/run_safely";
import { receiveRequests } from "#server/socket_messages";
import { writeResponse } from "#server/write_response";
import { handlers } from "./features";
import type { GameService } from "./game_service";
import type { AnyHandler } from "./handler";
import { loginHandlers } from "./login";
import type { Player } from "./player";
import { Code, RequestError } from "./request_error";
import { settleIfDue } from "./settle";

type LoginHandler = (service: GameService, connection: Connection, fields: object) => object;

/**
 * Requests that are answered before the record's changes are sent, because the client shows the rewards of a
 * dig in the mine over the blocks as they were before it.
 */
const ANSWERED_BEFORE_CHANGES: readonly string[] = ["MineDig", "MineGetItem"];

/**
 * A client's connection to the game. After the login it acts for one player, no matter what a message claims.
 */
export class Connection {
  player?: Player;
  /** Whether the client has received the player's whole record. If so, it is sent all changes. */
  hasRecord = false;
  private isClosed = false;
  private readonly outbox: Outbox;

  constructor(
    private readonly service: GameService,
    private readonly socket: WebSocket,
    /** Host and port under which the client reached the server. */
    readonly host = "",
    /** IP address of the client. */
    readonly address?: string,
  ) {
    this.outbox = new Outbox(socket);
    receiveRequests(socket, (request) => this.receive(request));
    socket.on("close", () => service.leave(this));
  }

  send(frame: Uint8Array) {
    this.outbox.add(frame);
  }

  /** Sends all queued messages as one socket message. */
  flush() {
    this.outbox.flush();
  }

  hasReceivedAll(timeoutMs?: number) {
    return respondsToPing(this.socket, timeoutMs);
  }

  /** Sends the client the reason, and ends the connection. */
  disconnect(Reason: number) {
    this.send(writeResponse("TickOut", { Reason }, this.player?.id ?? 0));
    this.flush();
    this.player = undefined;
    this.isClosed = true;
    this.socket.close();
  }

  private receive(request: ClientRequest) {
    // Ignore a login that was still on its way when this connection closed. It would disconnect the client
    // that has replaced this one.
    if (this.isClosed) return;
    const response = this.respond(request);
    const isFirst = response !== undefined && ANSWERED_BEFORE_CHANGES.includes(request.info.className);
    if (isFirst) this.send(response);
    this.service.deliver(this, isFirst ? undefined : response);
  }

  private respond({ info, fields, values, isTooLong }: ClientRequest): Uint8Array | undefined {
    const name = info.className as MessageName;
    try {
      if (isTooLong) throw new RequestError(Code.IllegalParameter);
      const response = this.handle(name, fields, values);
      return (
        info.response && writeResponse(name, { Code: Code.Ok, Msg: "OK", ...response }, this.player?.id ?? 0)
      );
    } catch (error) {
      // Undo nothing: the client reports coins only once, even with a request that is refused, and it has to
      // receive updates that were due.
      if (error instanceof RequestError) return this.createRefusal(info, error.code);
      logFailure(name, error);
      this.service.players.rollBackTurn();
      return this.createRefusal(info, Code.IllegalParameter);
    }
  }

  private handle(name: MessageName, fields: object, values: unknown[]) {
    if (name in loginHandlers) {
      const handler = loginHandlers[name as keyof typeof loginHandlers] as LoginHandler;
      const response = handler(this.service, this, fields);
      if (this.player) markAuthenticated(this.socket, this.player.id);
      return response;
    }
    if (!this.player) throw new RequestError(Code.InvalidPlayer);
    const { player } = this;
    // Handle the request even if the player's time-based update fails.
    runSafely(`The time-based update of player ${player.id}`, () => settleIfDue(player));
    const handler = handlers[name] as AnyHandler | undefined;
    if (handler) return handler(player, fields, values);
    warnDaily(`The server has no handler for the request ${name}: is its file in features.ts?`);
    throw new RequestError(Code.NotServed);
  }

  /**
   * Returns a response with an error code, or an `ErrorMsg` if the response has no field for it. Undefined
   * for a one-way message that is refused with `NotServed`.
   */
  private createRefusal(info: MessageInfo, code: Code) {
    const id = this.player?.id ?? 0;
    if (info.response?.includes("Code")) {
      return writeResponse(info.className as MessageName, { Code: code, Msg: Code[code] }, id);
    }
    if (!info.response && code === Code.NotServed) return undefined;
    return writeResponse("ErrorMsg", { Code: code, Err_ProtoId: info.protoId }, id);
  }
}
