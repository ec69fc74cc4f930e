import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { clock } from "#engine/clock";
import { takeDelta } from "#scripts/entity/delta";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import type { Accounts } from "#server/accounts";
import { getClientAddress } from "#server/client_address";
import type { WebServer } from "#server/http";
import { runAll, runEvery, runSafely } from "#server/run_safely";
import type { Store } from "#server/store";
import { writeResponse } from "#server/write_response";
import { Connection } from "./connection";
import { getNowInSeconds } from "./days";
import { features } from "./features";
import type { Player } from "./player";
import { Players } from "./players";
import { settle, startDayIfDue } from "./settle";
import { noteAddress } from "./shared_address";

/**
 * Milliseconds between two checks of all online players, even idle ones, for days and blessings that have
 * ended.
 */
const SETTLE_INTERVAL_MS = 10_000;

/** Minimum number of milliseconds between two pieces of background work. */
const MIN_WORK_INTERVAL_MS = 100;

/**
 * A pause after background work is this many times as long as the work. So requests find the server mostly
 * idle, even if there is work for hundreds of players who come back at the same time.
 */
const PAUSE_FACTOR = 10;

/** `Reason` for a client whose player has logged in with another client. */
const LOGGED_IN_ELSEWHERE_REASON = 1;

/** The game server: one socket per client, and one record per player. */
export class GameService {
  /**
   * If set, the response to each login: maintenance, a queue, or a client that is too old. Only tests set it.
   */
  closedResponse?: ResponseInput<typeof ClientProtocols.Login>;
  private readonly connectionsByPlayerId = new Map<number, Connection>();
  private readonly timer = runEvery(SETTLE_INTERVAL_MS, "The periodic check of all players", () => {
    if (this.uncheckedIds.length > 0) return;
    this.uncheckedIds = [...this.connectionsByPlayerId.keys()];
    this.settleNextPlayer();
  });
  /** IDs of the players who are still to be checked in this round. */
  private uncheckedIds: number[] = [];

  constructor(
    readonly accounts: Accounts,
    readonly players: Players,
  ) {}

  connect = (socket: WebSocket, request?: IncomingMessage) =>
    void new Connection(this, socket, request?.headers.host, request && getClientAddress(request));

  findOnlinePlayer(id: number) {
    return this.connectionsByPlayerId.get(id)?.player;
  }

  /** Whether the player's client has received everything that was sent. Waits for its reply. */
  hasReceivedAll = async (id: number, timeoutMs?: number) =>
    (await this.connectionsByPlayerId.get(id)?.hasReceivedAll(timeoutMs)) ?? false;

  enter(player: Player, connection: Connection) {
    if (connection.player !== player) this.leave(connection);
    const previousConnection = this.connectionsByPlayerId.get(player.id);
    if (previousConnection !== connection) previousConnection?.disconnect(LOGGED_IN_ELSEWHERE_REASON);
    this.connectionsByPlayerId.set(player.id, connection);
    connection.player = player;
    player.host = connection.host;
    noteAddress(player.id, connection.address);
    player.isOnline = true;
  }

  leave(connection: Connection) {
    connection.hasRecord = false;
    const { player } = connection;
    if (!player || this.connectionsByPlayerId.get(player.id) !== connection) return;
    this.connectionsByPlayerId.delete(player.id);
    player.isOnline = false;
    this.players.markActive(player);
    player.record.timeManger.LastOfflineTime = getNowInSeconds();
    this.deliver();
  }

  /**
   * Saves all changes, and sends each player their own. The client that made the request gets its response
   * after its changes.
   */
  deliver(requester?: Connection, response?: Uint8Array) {
    // Connections keep their players in memory, so a player may have changed without being requested from
    // `players`.
    for (const { player } of this.connectionsByPlayerId.values())
      if (player && !player.record._isClean) this.players.markActive(player);
    for (const player of this.players.getChangedPlayers())
      runSafely(`Sending the changes of player ${player.id}`, () => this.sendChanges(player));
    this.players.commit();
    for (const connection of this.connectionsByPlayerId.values()) {
      for (const push of connection.player?.takePushes() ?? []) connection.send(push);
      if (connection !== requester) connection.flush();
    }
    if (response) requester?.send(response);
    requester?.flush();
  }

  private sendChanges(player: Player) {
    // Keep the player's changes even if an update that depends on them fails. Players who are away are
    // settled when they come back, because an event that begins for them now may be over by then.
    const { hasOnlyIncome } = player;
    player.hasOnlyIncome = false;
    if (player.isOnline) runSafely(`Updating player ${player.id}`, () => settle(player, hasOnlyIncome));
    const delta = takeDelta(player.record);
    if (!delta) return;
    const Buff = encodeSnapshot(delta);
    this.players.saveDelta(player, Buff);
    this.connectionsByPlayerId.get(player.id)?.send(writeResponse("SynData", { Buff }, player.id));
  }

  /**
   * Starts a new day for the player if it is due, and updates everything that depends on the time, such as
   * events and blessings. The player needn't be online. A feature that fails must not lock them out.
   */
  bringUpToDate(player: Player) {
    runSafely(`The time-based update of player ${player.id}`, () => runAll([startDayIfDue, settle], player));
  }

  /** Checks all online players immediately, for example after the clock was moved on. */
  settleOnlinePlayers() {
    for (const id of this.connectionsByPlayerId.keys()) this.settlePlayer(id);
    this.deliver();
  }

  /** Checks players one by one, so that requests are served in between when a day begins for hundreds. */
  private settleNextPlayer() {
    const id = this.uncheckedIds.shift();
    if (id === undefined) return;
    this.settlePlayer(id);
    runSafely("Sending changes after the periodic check", () => this.deliver());
    setImmediate(() => this.settleNextPlayer());
  }

  private settlePlayer(id: number) {
    const player = this.connectionsByPlayerId.get(id)?.player;
    if (player) this.bringUpToDate(player);
  }

  /** Logs out all players, and saves them. Returns false if that fails; another call then tries again. */
  close() {
    clearInterval(this.timer);
    this.uncheckedIds = [];
    for (const connection of [...this.connectionsByPlayerId.values()]) this.leave(connection);
    return this.players.commit(true);
  }
}

/** Serves the game on the root path, where clients expect it. */
export function serveGame(webServer: WebServer, accounts: Accounts, store: Store) {
  const service = new GameService(accounts, new Players(store));
  webServer.socket("/", service.connect);
  const deferredWork: (() => void)[] = [];
  service.players.runWhenIdle = (work) => void deferredWork.push(work);
  // Schedule the next run only after the work is done. Otherwise a busy machine would never pause, and
  // requests would have to wait.
  const runBackgroundWork = () => {
    const startTime = clock.steady();
    runSafely("Preparing data in advance", () => {
      for (const { prepare } of features) prepare?.(service.players);
    });
    runSafely("Deferred work", deferredWork.shift() ?? (() => {}));
    const pause = PAUSE_FACTOR * (clock.steady() - startTime);
    runSafely("Sending changes after background work", () => service.deliver());
    setTimeout(runBackgroundWork, Math.max(MIN_WORK_INTERVAL_MS, pause)).unref();
  };
  setTimeout(runBackgroundWork, MIN_WORK_INTERVAL_MS).unref();
  return service;
}
