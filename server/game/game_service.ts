import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { clock } from "#engine/clock";
import { takeDelta } from "#scripts/entity/delta";
import { encodeImage } from "#scripts/entity/image_codec";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { WrittenFields } from "#scripts/protocol/message_fields";
import type { Accounts } from "#server/accounts";
import { writeAnswer } from "#server/answers";
import { machineOf } from "#server/callers";
import { doAll, every, guarded } from "#server/guarded";
import type { Port } from "#server/http";
import type { Store } from "#server/store";
import { Connection } from "./connection";
import { seconds } from "./days";
import { features } from "./features";
import { noteHome } from "./housemates";
import type { Player } from "./player";
import { Players } from "./players";
import { settle, startDayIfDue } from "./upkeep";

/** Milliseconds between two checks of all players for ended days and blessings, even if they are idle. */
const LOOK_ROUND = 10_000;

/** Minimum number of milliseconds between two pieces of background work. */
const BREATH = 100;

/** Background work is followed by a pause this many times as long: hundreds may come back together. */
const REST = 10;

/** `Reason` for a client whose player has come in with another one. */
const LOGGED_IN_ELSEWHERE = 1;

/** The game server: one socket per client, and one record per player. */
export class GameService {
  /** If set, the response to every login: maintenance, a queue, or a client that is too old. */
  closed?: WrittenFields<typeof ClientProtocols.Login>;
  private readonly online = new Map<number, Connection>();
  private readonly timer = every(LOOK_ROUND, "The periodic check of all players", () => {
    if (this.waiting.length > 0) return;
    this.waiting = [...this.online.keys()];
    this.lookAtNext();
  });
  /** IDs of the players who are still to be checked in this round. */
  private waiting: number[] = [];

  constructor(
    readonly accounts: Accounts,
    readonly players: Players,
  ) {}

  connect = (socket: WebSocket, request?: IncomingMessage) =>
    void new Connection(this, socket, request?.headers.host, request && machineOf(request));

  /** Returns the player if they are in the game. */
  playerHere(id: number) {
    return this.online.get(id)?.player;
  }

  /** Whether the player's client has received everything that was sent. */
  hasHeard = async (id: number) => (await this.online.get(id)?.hasHeard()) ?? false;

  enter(player: Player, connection: Connection) {
    if (connection.player !== player) this.leave(connection);
    const before = this.online.get(player.id);
    if (before !== connection) before?.tickOut(LOGGED_IN_ELSEWHERE);
    this.online.set(player.id, connection);
    connection.player = player;
    player.host = connection.host;
    noteHome(player.id, connection.address);
    player.isHere = true;
  }

  leave(connection: Connection) {
    connection.hasRecord = false;
    const { player } = connection;
    if (!player || this.online.get(player.id) !== connection) return;
    this.online.delete(player.id);
    player.isHere = false;
    this.players.touch(player);
    player.record.timeManger.LastOfflineTime = seconds();
    this.deliver();
  }

  /**
   * Sends all players what has changed for them, after saving it. The client that made the request gets its
   * response after its changes.
   */
  deliver(asker?: Connection, answer?: Uint8Array) {
    // Players in the game are held by their connection, and may have changed without being requested.
    for (const { player } of this.online.values())
      if (player && !player.record._isClean) this.players.touch(player);
    for (const player of this.players.changed())
      guarded(`Sending the changes of player ${player.id}`, () => this.tellChanges(player));
    this.players.commit();
    for (const connection of this.online.values()) {
      for (const push of connection.player?.takePushes() ?? []) connection.send(push);
      if (connection !== asker) connection.flush();
    }
    if (answer) asker?.send(answer);
    asker?.flush();
  }

  private tellChanges(player: Player) {
    // The player's own changes are kept, even if something fails that follows from them. Players who are away
    // are settled when they come back, because whatever began for them now would be over by then.
    const { hasOnlyCounted } = player;
    player.hasOnlyCounted = false;
    if (player.isHere) guarded(`Updating player ${player.id}`, () => settle(player, hasOnlyCounted));
    const delta = takeDelta(player.record);
    if (!delta) return;
    const Buff = encodeImage(delta);
    this.players.keepDelta(player, Buff);
    this.online.get(player.id)?.send(writeAnswer("SynData", { Buff }, player.id));
  }

  /**
   * Ends everything that is over for a player, in the game or not: their day, events and blessings. A feature
   * that fails must not lock the player out.
   */
  bringUpToDate(player: Player) {
    guarded(`The time-based update of player ${player.id}`, () => doAll([startDayIfDue, settle], player));
  }

  /** Checks all players immediately, as when the clock was moved on. */
  lookRound() {
    for (const id of this.online.keys()) this.lookAt(id);
    this.deliver();
  }

  /** Checks players one by one, so that requests are served in between when a day begins for hundreds. */
  private lookAtNext() {
    const id = this.waiting.shift();
    if (id === undefined) return;
    this.lookAt(id);
    guarded("Sending changes after the periodic check", () => this.deliver());
    setImmediate(() => this.lookAtNext());
  }

  private lookAt(id: number) {
    const player = this.online.get(id)?.player;
    if (player) this.bringUpToDate(player);
  }

  close() {
    clearInterval(this.timer);
    this.waiting = [];
    // Everybody who is in the game now logs out with the server.
    for (const connection of [...this.online.values()]) this.leave(connection);
    this.players.commit(true);
  }
}

/** Serves the game on the root path, where clients expect it. */
export function serveGame(port: Port, accounts: Accounts, store: Store) {
  const service = new GameService(accounts, new Players(store));
  port.socket("/", service.connect);
  const late: (() => void)[] = [];
  service.players.whenFree = (work) => void late.push(work);
  // The pause begins after the work. Otherwise a busy machine would have none, and everybody would wait.
  const workAhead = () => {
    const begun = clock.steady();
    guarded("Preparing data in advance", () => {
      for (const { prepare } of features) prepare?.(service.players);
    });
    guarded("Deferred work", late.shift() ?? (() => {}));
    const pause = REST * (clock.steady() - begun);
    guarded("Sending changes after background work", () => service.deliver());
    setTimeout(workAhead, Math.max(BREATH, pause)).unref();
  };
  setTimeout(workAhead, BREATH).unref();
  return service;
}
