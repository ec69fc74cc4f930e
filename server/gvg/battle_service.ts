import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { clock } from "#engine/clock";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import type { GameService } from "#server/game/game_service";
import type { Player } from "#server/game/player";
import { Code, RequestError } from "#server/game/request_error";
import { markAuthenticated, type WebServer } from "#server/http";
import { Outbox } from "#server/outbox";
import { logFailure, runEvery } from "#server/run_safely";
import { receiveRequests } from "#server/socket_messages";
import { writeResponse } from "#server/write_response";
import { takeMapChanges } from "./map_changes";
import { type AnyOrder, orders } from "./orders";
import { BATTLE_PATH, getTicket } from "./tickets";
import type { War } from "./war";
import { getWarRoom, type WarRoom } from "./war_room";

/** Path of the replays. */
const REPORT_PATH = `${BATTLE_PATH}reports/`;

const STEP_MS = 1000;

interface WarClient {
  outbox: Outbox;
  /** Address of the replays, as this client reaches it. */
  reportsAddress: string;
  /** Set from the client's registration until it leaves the war. */
  player?: Player;
  /** The ticket that the client has registered with. */
  ticket?: number;
}

/** The server of the guild war, with a socket for each player who has opened the map. */
export class BattleService {
  private readonly clients = new Set<WarClient>();
  private readonly room: WarRoom;
  private readonly timer = runEvery(STEP_MS, "Updating the guild war", () => this.stepWar());

  constructor(private readonly game: GameService) {
    this.room = getWarRoom(game.players);
    this.room.onEnd = (war, results) => {
      // Send the latest changes before the results.
      this.broadcastChanges(war);
      this.broadcast("GVGSettlement", results);
    };
  }

  connect = (socket: WebSocket, { headers: { host, origin } }: Pick<IncomingMessage, "headers">) => {
    const scheme = origin?.startsWith("https:") ? "https" : "http";
    const client: WarClient = {
      outbox: new Outbox(socket),
      reportsAddress: `${scheme}://${host}${REPORT_PATH}`,
    };
    this.clients.add(client);
    receiveRequests(socket, (request) => {
      // The player has logged in to the game again. The client that did so reconnects with a new ticket.
      if (client.player && getTicket(client.player) !== client.ticket) return socket.close();
      this.handleRequest(client, request);
      if (client.player) markAuthenticated(socket, client.player.id);
    });
    socket.on("close", () => this.clients.delete(client));
  };

  /** Continues the war, and sends its changes to all players on the map. */
  stepWar() {
    const war = this.room.getCurrentWar();
    if (war) this.broadcastChanges(war);
    this.deliver();
  }

  /**
   * Stops updating the war, and stores the map. Call this before closing the game, because that saves the
   * shared store.
   */
  close() {
    clearInterval(this.timer);
    this.room.saveMap();
  }

  private handleRequest(client: WarClient, { info, fields, isTooLong }: ClientRequest) {
    const name = info.className as MessageName;
    let response: object;
    if (client.player) this.game.players.markActive(client.player);
    try {
      if (isTooLong) throw new RequestError(Code.IllegalParameter);
      response = { Code: Code.Ok, Msg: "OK", ...this.handleOrder(client, name, fields) };
    } catch (error) {
      if (!(error instanceof RequestError)) {
        logFailure(name, error);
        this.game.players.rollBackTurn();
        this.room.rollBack();
      }
      const code = error instanceof RequestError ? error.code : Code.IllegalParameter;
      response = { Code: code, Msg: Code[code] };
    }
    client.outbox.add(writeResponse(name, response, client.player?.id ?? 0));
    this.deliver();
  }

  /** Saves the cost of an order together with its effect on the map, and sends both. */
  private deliver() {
    this.game.deliver();
    for (const { outbox } of this.clients) outbox.flush();
  }

  private handleOrder(client: WarClient, name: MessageName, fields: Record<string, unknown>) {
    // Leaving and watching replays also work when the war is over.
    if (name === "GVGLeave") return this.unregister(client);
    if (name === "GVGBattleReport") return this.getReports(client);
    const war = this.room.getCurrentWar();
    if (!war) throw new RequestError(Code.EventOver);
    if (name === "GVGRegiser") return this.register(client, war, fields);
    const { player } = client;
    const army = player && war.main.GVGPlayer.get(player.id);
    const order = orders[name as keyof typeof orders] as AnyOrder | undefined;
    if (!army || !order) throw new RequestError(army ? Code.NotServed : Code.InvalidPlayer);
    try {
      const response = order({ war, army, player, now: clock.now() }, fields);
      this.broadcastChanges(war);
      return response;
    } catch (error) {
      // An order is usually refused because the player hasn't received the latest changes yet, so send them.
      if (error instanceof RequestError) this.broadcastChanges(war);
      throw error;
    }
  }

  private unregister(client: WarClient) {
    client.player = undefined;
    return {};
  }

  private getReports({ player, reportsAddress }: WarClient) {
    if (!player) throw new RequestError(Code.InvalidPlayer);
    return { Data: encodeSnapshot(this.room.fights.createReport(reportsAddress).MsgWriteAll()) };
  }

  private register(client: WarClient, war: War, { UserId, ActorId }: Record<string, unknown>) {
    const player = this.game.players.get(Number(UserId));
    if (!player || getTicket(player) !== ActorId) throw new RequestError(Code.InvalidPlayer);
    // Send the latest changes to the others first. This client gets them with the whole map.
    this.broadcastChanges(war);
    Object.assign(client, { player, ticket: ActorId });
    return { Data: encodeSnapshot(war.main.MsgWriteAll()) };
  }

  private broadcastChanges(war: War) {
    const changes = takeMapChanges(war.main);
    if (!changes) return;
    this.room.saveMap();
    this.broadcast("GVGBroadcast", encodeSnapshot(changes));
  }

  private broadcast(name: "GVGBroadcast" | "GVGSettlement", Data: Uint8Array) {
    for (const { player, outbox } of this.clients)
      if (player) outbox.add(writeResponse(name, { Data }, player.id));
  }
}

/** Serves the guild war. Clients get its address from the game. */
export function serveBattle(webServer: WebServer, game: GameService) {
  const service = new BattleService(game);
  webServer.socket(BATTLE_PATH, service.connect);
  webServer.route(REPORT_PATH, (_request, response, { pathname }) => {
    const file = getWarRoom(game.players).fights.getFile(pathname.slice(REPORT_PATH.length));
    response
      .writeHead(file ? 200 : 404, { "content-type": "text/plain", "access-control-allow-origin": "*" })
      .end(file);
  });
  return service;
}
