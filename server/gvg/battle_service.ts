import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { clock } from "#engine/clock";
import { encodeImage } from "#scripts/entity/image_codec";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import { writeAnswer } from "#server/answers";
import type { GameService } from "#server/game/game_service";
import type { Player } from "#server/game/player";
import { Code, Refusal } from "#server/game/refusal";
import { every, tellFailure } from "#server/guarded";
import { hearRequests } from "#server/hear";
import { type Port, welcome } from "#server/http";
import { Outbox } from "#server/outbox";
import { type AnyOrder, orders } from "./orders";
import { BATTLE_PATH, isTicketOf } from "./tickets";
import type { War } from "./war";
import { takeNews } from "./war_news";
import { type WarRoom, warRoomOf } from "./war_room";

/** Path of the files with the fights that can be watched. */
const REPORT_PATH = `${BATTLE_PATH}reports/`;

const HEARTBEAT = 1000;

interface Visitor {
  outbox: Outbox;
  /** Address of these files, as this client reaches it. */
  reports: string;
  /** Set once the client has registered. */
  player?: Player;
}

/** The server of the guild war: a socket for each player who looks at the map. */
export class BattleService {
  private readonly visitors = new Set<Visitor>();
  private readonly room: WarRoom;
  private readonly timer = every(HEARTBEAT, "Updating the guild war", () => this.beat());

  constructor(private readonly game: GameService) {
    this.room = warRoomOf(game.players);
    this.room.onEnd = (war, results) => {
      // The last minute's changes have to be sent, too.
      this.tellNews(war);
      this.toEverybody("GVGSettlement", results);
    };
  }

  connect = (socket: WebSocket, { headers: { host, origin } }: Pick<IncomingMessage, "headers">) => {
    const scheme = origin?.startsWith("https:") ? "https" : "http";
    const visitor: Visitor = { outbox: new Outbox(socket), reports: `${scheme}://${host}${REPORT_PATH}` };
    this.visitors.add(visitor);
    hearRequests(socket, (request) => {
      this.answer(visitor, request);
      if (visitor.player) welcome(socket, visitor.player.id);
    });
    socket.on("close", () => this.visitors.delete(visitor));
  };

  /** Continues the war, and sends its changes to everybody who is watching. */
  beat() {
    const war = this.room.current();
    if (war) this.tellNews(war);
    this.deliver();
  }

  /** Call this before the game is closed, because that saves the shared book. */
  close() {
    clearInterval(this.timer);
    this.room.keep();
  }

  private answer(visitor: Visitor, { info, fields, isTooLong }: ClientRequest) {
    const name = info.className as MessageName;
    let answer: object;
    if (visitor.player) this.game.players.touch(visitor.player);
    try {
      if (isTooLong) throw new Refusal(Code.IllegalParameter);
      answer = { Code: Code.Ok, Msg: "OK", ...this.obey(visitor, name, fields) };
    } catch (error) {
      if (!(error instanceof Refusal)) {
        tellFailure(name, error);
        this.game.players.forgetTurn();
        this.room.takeBack();
      }
      const code = error instanceof Refusal ? error.code : Code.IllegalParameter;
      answer = { Code: code, Msg: Code[code] };
    }
    visitor.outbox.add(writeAnswer(name, answer, visitor.player?.id ?? 0));
    this.deliver();
  }

  /** Lets the game send what an order has cost, which is saved together with its effect on the map. */
  private deliver() {
    this.game.deliver();
    for (const { outbox } of this.visitors) outbox.flush();
  }

  private obey(visitor: Visitor, name: MessageName, fields: Record<string, unknown>) {
    // These two also work when the war is over.
    if (name === "GVGLeave") return this.dismiss(visitor);
    if (name === "GVGBattleReport") return this.reportsFor(visitor);
    const war = this.room.current();
    if (!war) throw new Refusal(Code.EventOver);
    if (name === "GVGRegiser") return this.register(visitor, war, fields);
    const { player } = visitor;
    const army = player && war.main.GVGPlayer.get(player.id);
    const order = orders[name as keyof typeof orders] as AnyOrder | undefined;
    if (!army || !order) throw new Refusal(army ? Code.NotServed : Code.InvalidPlayer);
    try {
      const answer = order({ war, army, player, now: clock.now() }, fields);
      this.tellNews(war);
      return answer;
    } catch (error) {
      // A player who is refused usually hasn't received the latest changes yet.
      if (error instanceof Refusal) this.tellNews(war);
      throw error;
    }
  }

  private dismiss(visitor: Visitor) {
    visitor.player = undefined;
    return {};
  }

  private reportsFor({ player, reports }: Visitor) {
    if (!player) throw new Refusal(Code.InvalidPlayer);
    return { Data: encodeImage(this.room.fights.list(reports).MsgWriteAll()) };
  }

  private register(visitor: Visitor, war: War, { UserId, ActorId }: Record<string, unknown>) {
    const player = this.game.players.get(Number(UserId));
    if (!player || !isTicketOf(player, ActorId)) throw new Refusal(Code.InvalidPlayer);
    // Send the latest changes to the others first. This client gets them with the whole map.
    this.tellNews(war);
    visitor.player = player;
    return { Data: encodeImage(war.main.MsgWriteAll()) };
  }

  private tellNews(war: War) {
    const news = takeNews(war.main);
    if (!news) return;
    this.room.keep();
    this.toEverybody("GVGBroadcast", encodeImage(news));
  }

  private toEverybody(name: "GVGBroadcast" | "GVGSettlement", Data: Uint8Array) {
    for (const { player, outbox } of this.visitors)
      if (player) outbox.add(writeAnswer(name, { Data }, player.id));
  }
}

/** Serves the guild war. Clients get its address from the game. */
export function serveBattle(port: Port, game: GameService) {
  const service = new BattleService(game);
  port.socket(BATTLE_PATH, service.connect);
  port.route(REPORT_PATH, (_request, response, { pathname }) => {
    const file = warRoomOf(game.players).fights.fileOf(pathname.slice(REPORT_PATH.length));
    response
      .writeHead(file ? 200 : 404, { "content-type": "text/plain", "access-control-allow-origin": "*" })
      .end(file);
  });
  return service;
}
