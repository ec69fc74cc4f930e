import { clock } from "#engine/clock";
import { clearChanges } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { pruneTo } from "#scripts/entity/prune";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { unpack } from "#scripts/protocol/message_pack";
import { runSafely } from "#server/run_safely";
import { DamageError, packToBuffer, type Store, toBuffer } from "#server/store";
import { getSafeImage } from "./image_address";
import { getDefaultName } from "./inhabitants/names";
import { getSummary, type PlayerSummary } from "./inhabitants/player_summary";
import { Player, type ServerState } from "./player";
import { PlayerEntries } from "./player_entries";
import { SharedStore } from "./shared_store";
import { takeSpending } from "./spending";

declare module "./shared_store" {
  interface SharedCollections {
    world: number;
  }
}

/** Collection in the store with the `serverState` of each player. */
const SERVER_STATE_COLLECTION = "notes";

/**
 * Maximum number and total size of a player's deltas, which are read one by one when the player comes back.
 * Beyond that, the whole record is written. Otherwise a guest who keeps changing long texts would fill the
 * disk.
 */
const MAX_DELTAS = { count: 200, bytes: 40_000 };
const NO_DELTAS = { count: 0, bytes: 0 };

/** Milliseconds between two attempts to write after one has failed. */
const RETRY_DELAY_MS = 5000;
/** Milliseconds between two messages in the log while writing fails. */
const REPORT_INTERVAL_MS = 60_000;

/** What the store holds about a player, except entries in lists. Shows what needs to be written. */
interface StoredState {
  serverState?: Buffer;
  /** Deltas since the whole record was written. Undefined if the whole record is still to be written. */
  deltas?: Readonly<typeof NO_DELTAS>;
}

/** A player's entry in a list, as a feature declares it. */
export interface ListEntry {
  list: string;
  score?: number;
  /** Sorts entries with equal scores, the highest first. */
  tie?: number;
  /** Further data about the player that the list needs. */
  about?: unknown;
}

export interface ListedPlayer<About> {
  id: number;
  score: number;
  tie: number;
  about: About;
  finalRank?: number;
}

/**
 * All players. Only those who are in the game or needed right now are in memory; the others are in the store,
 * and found through lists.
 */
export class Players {
  /** Data that belongs to no single player. */
  readonly shared: SharedStore;
  /** When the game was opened to players, in milliseconds. */
  readonly openedAt: number;
  /** Players in memory. Weak references don't keep them there, but ensure that no player is loaded twice. */
  private readonly inMemory = new Map<number, WeakRef<Player>>();
  private readonly unloadedPlayers = new FinalizationRegistry<number>((id) => {
    if (!this.inMemory.get(id)?.deref()) this.inMemory.delete(id);
  });
  private readonly storedStates = new WeakMap<Player, StoredState>();
  private readonly playerEntries: PlayerEntries;
  /**
   * Summaries of absent players that were read since the last commit, because lists compare them again and
   * again.
   */
  private readonly summaries = new Map<number, PlayerSummary>();
  /** Players who may have changed since the last commit. */
  private readonly possiblyChangedPlayers = new Set<Player>();
  /** Players whose entries in lists may be outdated. */
  private readonly playersWithOutdatedEntries = new Set<Player>();
  /** Runs slow work when the server has time for it, or immediately if no server is running. */
  runWhenIdle = (work: () => void) => work();
  /** The player who was last marked as active. They may change at any time until another player is marked. */
  private activePlayer?: Player;
  private readonly damagedIds = new Set<number>();
  /** When the store last failed to write, by the monotonic clock. */
  private failedAt = Number.NEGATIVE_INFINITY;
  /** When the log last reported a failed write, by the monotonic clock. */
  private reportedAt = Number.NEGATIVE_INFINITY;

  constructor(
    readonly store: Store,
    openedAt = clock.now(),
  ) {
    this.shared = new SharedStore(store);
    this.playerEntries = new PlayerEntries(store);
    const world = this.shared.getCollection("world");
    this.openedAt = world.read("opened") ?? openedAt;
    if (this.openedAt === openedAt) world.put("opened", openedAt);
  }

  /**
   * Returns a player, who may then be changed. Undefined for an unknown player, and for a damaged record, so
   * that all other players can continue.
   */
  get(id: number): Player | undefined {
    const player = this.findInMemory(id) ?? this.load(id);
    if (player) this.markChanged(player);
    return player;
  }

  /** Returns the player if they are in memory, as all connected players are. For reading only. */
  findInMemory(id: number) {
    return this.inMemory.get(id)?.deref();
  }

  create(id: number): Player {
    // Don't replace a damaged record, because it can still be repaired.
    if (this.damagedIds.has(id)) throw new Error(`player ${id} exists, but the stored record is damaged`);
    const player = new Player(new GameEntity.GamePlayer(), {}, this);
    player.record.PlayerUid = id;
    this.addToMemory(id, player);
    return player;
  }

  /**
   * Imports a player from an older version without keeping them in memory. Weak references last until the end
   * of an event loop turn, so thousands would pile up.
   */
  importPlayer(id: number, snapshot: Uint8Array, serverState: ServerState) {
    this.store.putSnapshot(id, toBuffer(snapshot));
    this.store.put(SERVER_STATE_COLLECTION, id, packToBuffer(serverState));
    const player = this.read(id);
    if (player) this.playerEntries.write(player);
  }

  /** Marks a player who is about to change. Call it even if you already hold the player. */
  markActive(player: Player) {
    if (this.activePlayer) this.playersWithOutdatedEntries.add(this.activePlayer);
    this.activePlayer = player;
    this.markChanged(player);
  }

  /** Returns the players with changes since their last snapshot or delta was taken. */
  getChangedPlayers() {
    return [...this.possiblyChangedPlayers].filter((player) => !player.record._isClean);
  }

  // Lists

  /** Returns what others see of a player, or undefined if there is none. */
  getSummary(id: number): PlayerSummary | undefined {
    const player = this.findInMemory(id);
    if (player) return getSummary(player.record);
    const bytes = this.summaries.has(id) ? undefined : this.store.readSummary(id);
    if (bytes) this.summaries.set(id, unpack(bytes) as PlayerSummary);
    return this.summaries.get(id);
  }

  /** Returns the entries of a list, the highest first, with the data that a feature has declared for them. */
  getEntries<About>(list: string, limit?: number): ListedPlayer<About>[] {
    this.updateEntries();
    return this.store
      .getEntries(list, limit)
      .map(({ value, ...entry }) => ({ ...entry, about: (value && unpack(value)) as About }));
  }

  /**
   * Returns the players whose scores in a list are nearest to a number: up to `limit` at or above it, and up
   * to `limit` below.
   */
  getNearestEntries(list: string, score: number, limit: number) {
    this.updateEntries();
    return this.store.getNearestEntries(list, score, limit);
  }

  countBefore(list: string, score: number, tie = 0) {
    this.updateEntries();
    return this.store.countBefore(list, score, tie);
  }

  searchIds(id: number, text: string, limit: number) {
    this.updateEntries();
    return this.store.search(id, text, limit);
  }

  /** Stores the final ranks of a contest. */
  closeList(list: string, ranks: readonly (readonly [id: number, place: number])[]) {
    this.updateEntries();
    for (const [id, rank] of ranks) this.store.putFinalRank(list, id, rank);
  }

  getFinalRank(list: string, id: number) {
    return this.store.getFinalRank(list, id);
  }

  // Saving

  /** Saves a snapshot that was made for the client, so that it needn't be made again. */
  saveSnapshot(player: Player, snapshot: Uint8Array) {
    this.tryWrite(() => {
      this.store.putSnapshot(player.id, toBuffer(snapshot));
      this.getStoredState(player).deltas = NO_DELTAS;
    });
  }

  /** Saves what has changed for a player, as it is sent to the client. */
  saveDelta(player: Player, delta: Uint8Array) {
    this.tryWrite(() => {
      const storedState = this.getStoredState(player);
      if (storedState.deltas === undefined) return;
      const count = storedState.deltas.count + 1;
      const bytes = storedState.deltas.bytes + delta.length;
      const fits = count <= MAX_DELTAS.count && bytes <= MAX_DELTAS.bytes;
      storedState.deltas = fits ? { count, bytes } : undefined;
      if (fits) this.store.putDelta(player.id, count, toBuffer(delta));
    });
  }

  /** Makes the next commit write the whole record. */
  rewriteRecord(player: Player) {
    this.markChanged(player);
    this.getStoredState(player).deltas = undefined;
  }

  /**
   * Saves all changes. Call it before notifying clients. Returns false if writing failed: the game goes on,
   * and a later commit tries again. With `isSafe` it tries immediately and waits for the disk, so that the
   * changes also survive a power cut.
   */
  commit(isSafe = false) {
    this.activePlayer = undefined;
    this.summaries.clear();
    if (!isSafe && this.isWaitingToRetry) {
      this.rollBack();
      return false;
    }
    if (isSafe) this.store.resetLockTimeout();
    const writtenPlayers = [...this.possiblyChangedPlayers];
    try {
      for (const player of writtenPlayers) {
        this.playerEntries.write(player);
        this.writeRecord(player);
      }
      this.shared.write();
      this.store.commit(isSafe);
    } catch (error) {
      this.handleWriteError(error);
      return false;
    }
    if (this.reportedAt > Number.NEGATIVE_INFINITY) console.error("All players are saved again.");
    this.failedAt = this.reportedAt = Number.NEGATIVE_INFINITY;
    this.shared.forgetEdits();
    this.playersWithOutdatedEntries.clear();
    // Keep players marked until their last changes have been sent to them.
    for (const player of writtenPlayers)
      if (player.record._isClean) this.possiblyChangedPlayers.delete(player);
    return true;
  }

  /**
   * Undoes all changes since the last commit, for all players, after a request that failed half-way. Clients
   * get the old values again.
   */
  rollBackTurn() {
    // Keep the changes after a failed write, as on a full disk, because the store's state is too old to
    // return to.
    if (this.failedAt > Number.NEGATIVE_INFINITY) return;
    this.rollBack();
    this.shared.rollBack();
    for (const player of this.possiblyChangedPlayers) this.restore(player);
  }

  /**
   * Restores a player in the same objects, because other code holds them. The restored values count as
   * changes, so the client gets them.
   */
  private restore(player: Player) {
    const { id, record, serverState } = player;
    const storedPlayer = this.read(id);
    if (!storedPlayer) {
      // The player was created after the last commit, so remove them. The next login creates them again.
      if (!player.isOnline) this.removeFromMemory(player);
      return;
    }
    const snapshot = storedPlayer.record.MsgWriteAll();
    pruneTo(record, snapshot);
    record.MsgReadFromBuffer(snapshot, true);
    for (const name of Object.keys(serverState)) delete serverState[name as keyof ServerState];
    Object.assign(serverState, storedPlayer.serverState);
    takeSpending(record);
  }

  /**
   * Whether to skip writing for now. While another program locks the file, each attempt blocks all players
   * until it times out.
   */
  private get isWaitingToRetry() {
    return clock.steady() < this.failedAt + RETRY_DELAY_MS;
  }

  /** Writes something now or with a later commit, because a full disk is no reason to refuse a player. */
  private tryWrite(write: () => void) {
    if (this.isWaitingToRetry) return this.rollBack();
    try {
      write();
    } catch (error) {
      this.handleWriteError(error);
    }
  }

  private handleWriteError(error: unknown) {
    this.failedAt = clock.steady();
    if (this.failedAt >= this.reportedAt + REPORT_INTERVAL_MS) {
      this.reportedAt = this.failedAt;
      console.error(
        // The error of a damaged database already says what to do.
        error instanceof DamageError
          ? "Saving the players failed:"
          : "Saving the players failed. The server keeps trying. Don't stop it before it reports that they are saved again. If the disk is full, free some space:",
        error,
      );
    }
    this.rollBack();
  }

  /**
   * Returns the store to the last commit. The next one writes whole records, because the deltas since then
   * are lost, and each delta can only be taken once.
   */
  private rollBack() {
    this.store.rollBack();
    for (const player of this.possiblyChangedPlayers) {
      this.storedStates.delete(player);
      this.playerEntries.forget(player);
      this.playersWithOutdatedEntries.add(player);
    }
  }

  private load(id: number) {
    const player = this.read(id);
    if (player) this.addToMemory(id, player);
    return player;
  }

  private read(id: number) {
    const storedRecord = this.damagedIds.has(id) ? undefined : this.store.readRecord(id);
    if (!storedRecord) return undefined;
    const encodedState = this.store.read(SERVER_STATE_COLLECTION, id);
    const player = new Player(
      new GameEntity.GamePlayer(),
      (encodedState ? unpack(encodedState) : {}) as ServerState,
      this,
    );
    const { record } = player;
    try {
      record.MsgReadFromBuffer(storedRecord.snapshot, true);
      for (const delta of storedRecord.deltas) record.MsgReadFromBuffer(delta, true);
    } catch (error) {
      console.error(`The record of player ${id} cannot be read:`, error);
      this.damagedIds.add(id);
      this.store.removeFromLists(id);
      return undefined;
    }
    const { StringPropMgr } = record;
    StringPropMgr.image_url = getSafeImage(StringPropMgr.image_url);
    StringPropMgr.nick ||= getDefaultName(id);
    // Reading a record doesn't count as a change.
    clearChanges(record);
    const bytes = storedRecord.deltas.reduce((sum, { length }) => sum + length, 0);
    this.storedStates.set(player, {
      serverState: encodedState,
      deltas: { count: storedRecord.deltas.length, bytes },
    });
    return player;
  }

  private addToMemory(id: number, player: Player) {
    this.inMemory.set(id, new WeakRef(player));
    this.unloadedPlayers.register(player, id);
    this.markChanged(player);
  }

  private markChanged(player: Player) {
    this.possiblyChangedPlayers.add(player);
    this.playersWithOutdatedEntries.add(player);
  }

  private removeFromMemory(player: Player) {
    this.inMemory.delete(player.id);
    this.possiblyChangedPlayers.delete(player);
    this.playersWithOutdatedEntries.delete(player);
    if (this.activePlayer === player) this.activePlayer = undefined;
  }

  private getStoredState(player: Player) {
    const storedState = this.storedStates.get(player) ?? {};
    this.storedStates.set(player, storedState);
    return storedState;
  }

  /** Updates the lists with all changes up to now, including uncommitted ones. */
  private updateEntries() {
    if (this.activePlayer) this.playersWithOutdatedEntries.add(this.activePlayer);
    this.tryWrite(() => {
      for (const player of this.playersWithOutdatedEntries) this.playerEntries.write(player);
      this.playersWithOutdatedEntries.clear();
    });
  }

  private writeRecord(player: Player) {
    const { id, record } = player;
    const storedState = this.getStoredState(player);
    const serverState = packToBuffer(player.serverState);
    if (!storedState.serverState?.equals(serverState))
      this.store.put(SERVER_STATE_COLLECTION, id, serverState);
    storedState.serverState = serverState;
    // Write the whole record if there are changes since the last delta. The client gets them with the next
    // delta.
    if (storedState.deltas !== undefined && record._isClean) return;
    const snapshot = runSafely(`Writing the record of player ${id}`, () =>
      encodeSnapshot(record.MsgWriteAll()),
    );
    if (!snapshot) return;
    this.store.putSnapshot(id, toBuffer(snapshot));
    storedState.deltas = NO_DELTAS;
  }
}
