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

/** How often days end and blessings run out while a player does nothing, in milliseconds. */
const LOOK_ROUND = 10_000;

/** Between two pieces of work that nobody waits for, in milliseconds. */
const BREATH = 100;

/** Work that nobody waits for gets one part in so many of the time: hundreds may come back at once. */
const REST = 10;

/** `Reason` of a client whose player has come in through another one. */
const LOGGED_IN_ELSEWHERE = 1;

/** The game server: one socket for each client, one record for each player. */
export class GameService {
  /** Set to keep everybody out: maintenance, a queue, a client that is too old. */
  closed?: WrittenFields<typeof ClientProtocols.Login>;
  private readonly online = new Map<number, Connection>();
  private readonly timer = every(LOOK_ROUND, "A look at everybody", () => {
    if (this.waiting.length > 0) return;
    this.waiting = [...this.online.keys()];
    this.lookAtNext();
  });
  /** Who is still to be looked at in this round. */
  private waiting: number[] = [];

  constructor(
    readonly accounts: Accounts,
    readonly players: Players,
  ) {}

  connect = (socket: WebSocket, request?: IncomingMessage) =>
    void new Connection(this, socket, request?.headers.host, request && machineOf(request));

  /** The player, when he is in the game. */
  playerHere(id: number) {
    return this.online.get(id)?.player;
  }

  /** Whether the player has heard all that he was told. */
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
   * Everybody hears what has changed for him; the one who asked gets the answer behind it. What they are told is kept
   * before.
   */
  deliver(asker?: Connection, answer?: Uint8Array) {
    // Whoever is here is held by his connection, whether somebody has asked for him or not.
    for (const { player } of this.online.values())
      if (player && !player.record._isClean) this.players.touch(player);
    for (const player of this.players.changed())
      guarded(`The news of player ${player.id}`, () => this.tellChanges(player));
    this.players.commit();
    for (const connection of this.online.values()) {
      for (const push of connection.player?.takePushes() ?? []) connection.send(push);
      if (connection !== asker) connection.flush();
    }
    if (answer) asker?.send(answer);
    asker?.flush();
  }

  private tellChanges(player: Player) {
    // What the player did is his, whatever fails in what follows from it. Whoever is away is settled when he comes
    // back: what began for him before would be over by then.
    const { hasOnlyCounted } = player;
    player.hasOnlyCounted = false;
    if (player.isHere) guarded(`Settling player ${player.id}`, () => settle(player, hasOnlyCounted));
    const delta = takeDelta(player.record);
    if (!delta) return;
    const Buff = encodeImage(delta);
    this.players.keepDelta(player, Buff);
    this.online.get(player.id)?.send(writeAnswer("SynData", { Buff }, player.id));
  }

  /**
   * Ends what is over for a player, who need not be here: his day, events, blessings. One feature that fails must not
   * shut him out.
   */
  bringUpToDate(player: Player) {
    guarded(`The day of player ${player.id}`, () => doAll([startDayIfDue, settle], player));
  }

  /** At everybody at once, as when the clock was moved on. */
  lookRound() {
    for (const id of this.online.keys()) this.lookAt(id);
    this.deliver();
  }

  /** One after the other: when a day begins for hundreds, whoever asks for something has his turn in between. */
  private lookAtNext() {
    const id = this.waiting.shift();
    if (id === undefined) return;
    this.lookAt(id);
    guarded("The news of a look at everybody", () => this.deliver());
    setImmediate(() => this.lookAtNext());
  }

  private lookAt(id: number) {
    const player = this.online.get(id)?.player;
    if (player) this.bringUpToDate(player);
  }

  close() {
    clearInterval(this.timer);
    this.waiting = [];
    // Who is here now has been here until now.
    for (const connection of [...this.online.values()]) this.leave(connection);
    this.players.commit(true);
  }
}

/** Serves the game on the port itself, where clients look for it. */
export function serveGame(port: Port, accounts: Accounts, store: Store) {
  const service = new GameService(accounts, new Players(store));
  port.socket("/", service.connect);
  const late: (() => void)[] = [];
  service.players.whenFree = (work) => void late.push(work);
  // Each pause begins when the work is done: on a busy machine there would be none, and everybody else would wait.
  const workAhead = () => {
    const begun = clock.steady();
    guarded("Work ahead", () => {
      for (const { prepare } of features) prepare?.(service.players);
    });
    guarded("Work that could wait", late.shift() ?? (() => {}));
    const pause = REST * (clock.steady() - begun);
    guarded("The news of work ahead", () => service.deliver());
    setTimeout(workAhead, Math.max(BREATH, pause)).unref();
  };
  setTimeout(workAhead, BREATH).unref();
  return service;
}
