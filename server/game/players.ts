import { clock } from "#engine/clock";
import { forgetChanges } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { pruneTo } from "#scripts/entity/prune";
import { unpack } from "#scripts/protocol/message_pack";
import { guarded } from "#server/guarded";
import { bufferOf, packed, type Store } from "#server/store";
import { type Face, faceOf } from "./inhabitants/faces";
import { firstNameOf } from "./inhabitants/names";
import { safePicture } from "./pictures";
import { type Notes, Player } from "./player";
import { PlayerLines } from "./player_lines";
import { SharedBook } from "./shared_book";
import { takeSpending } from "./spending";

declare module "./shared_book" {
  interface SharedShelves {
    world: number;
  }
}

/** Of the store: what the services remember of each player. */
const NOTES = "notes";

/**
 * Whoever comes back has them read one by one, so now and then the whole record is written. Nor are they to take more
 * room than a record does: a guest who changes long texts all the time would fill the disk.
 */
const MOST_DELTAS = { count: 200, bytes: 40_000 };
const NO_DELTAS = { count: 0, bytes: 0 };

/** Between two attempts to write after one has failed, in milliseconds. */
const PAUSE = 5000;

/** What the store holds of a player, without his lines. */
interface Kept {
  notes?: Buffer;
  /** Since the whole record was written. Nothing when that is yet to come. */
  deltas?: Readonly<typeof NO_DELTAS>;
}

/** One line of a list, as a feature declares it for a player. */
export interface ListEntry {
  list: string;
  score?: number;
  tie?: number;
  /** What the list needs to know of him besides. */
  about?: unknown;
}

export interface Listed<About> {
  id: number;
  score: number;
  tie: number;
  about: About;
  place?: number;
}

/**
 * All players. Only those are in memory who are here, and whom somebody has to do with now: the others lie in the
 * store, and lists tell who they are.
 */
export class Players {
  /** What belongs to no single one of them. */
  readonly shared: SharedBook;
  /** When the first player could have come, in milliseconds. */
  readonly opened: number;
  /** Keeps nobody in memory, yet nobody is there twice. */
  private readonly met = new Map<number, WeakRef<Player>>();
  private readonly gone = new FinalizationRegistry<number>((id) => {
    if (!this.met.get(id)?.deref()) this.met.delete(id);
  });
  private readonly kept = new WeakMap<Player, Kept>();
  private readonly lines: PlayerLines;
  /** Of those who are away, and whom somebody has seen in this turn: a list compares them again and again. */
  private readonly faces = new Map<number, Face>();
  /** Who may have changed since the last commit. */
  private readonly touched = new Set<Player>();
  /** Whose lines in the lists may be old. */
  private readonly outdated = new Set<Player>();
  /** Does what takes a moment, and what nobody waits for, between other things. Without services that run, at once. */
  whenFree = (work: () => void) => work();
  /** For whom something is being done: he may change at any time. */
  private current?: Player;
  private readonly broken = new Set<number>();
  /** When the store last could not keep anything, on the clock that nobody sets back. */
  private failed = Number.NEGATIVE_INFINITY;

  constructor(
    readonly store: Store,
    now = clock.now(),
  ) {
    this.shared = new SharedBook(store);
    this.lines = new PlayerLines(store);
    const world = this.shared.shelf("world");
    this.opened = world.look("opened") ?? now;
    if (this.opened === now) world.put("opened", now);
  }

  /** Nothing for somebody who has never been here, nor for one whose record is broken: the others play on without him. */
  get(id: number): Player | undefined {
    const known = this.present(id) ?? this.load(id);
    if (known) this.mark(known);
    return known;
  }

  /** Only when he is in memory, as whoever is here. For those who look, and change nothing. */
  present(id: number) {
    return this.met.get(id)?.deref();
  }

  create(id: number): Player {
    // A broken record can still be mended, a new one in its place can't.
    if (this.broken.has(id)) throw new Error(`player ${id} has a record that cannot be read`);
    const player = new Player(new GameEntity.GamePlayer(), {}, this);
    player.record.PlayerUid = id;
    this.hold(id, player);
    return player;
  }

  /** Takes in somebody who was kept elsewhere. He is not held: until a turn ends, weak references would keep thousands. */
  adopt(id: number, image: Uint8Array, notes: Notes) {
    this.store.putImage(id, bufferOf(image));
    this.store.put(NOTES, id, packed(notes));
    const player = this.read(id);
    if (player) this.lines.write(player);
  }

  /** Somebody does something, or something happens to him, whoever held him until now. */
  touch(player: Player) {
    if (this.current) this.outdated.add(this.current);
    this.current = player;
    this.mark(player);
  }

  /** Those who changed since their last image or delta was taken. */
  changed() {
    return [...this.touched].filter((player) => !player.record._isClean);
  }

  // Lists

  /** What others see of a player; nothing when there is none. */
  faceOf(id: number): Face | undefined {
    const player = this.present(id);
    if (player) return faceOf(player.record);
    const bytes = this.faces.has(id) ? undefined : this.store.face(id);
    if (bytes) this.faces.set(id, unpack(bytes) as Face);
    return this.faces.get(id);
  }

  /** Who is in a list, the highest first, with what a feature has declared of him. */
  listed<About>(list: string, most?: number): Listed<About>[] {
    this.refresh();
    return this.store
      .listed(list, most)
      .map(({ value, ...entry }) => ({ ...entry, about: (value && unpack(value)) as About }));
  }

  /** Whose scores in a list are nearest to a number, on either side. */
  around(list: string, score: number, most: number) {
    this.refresh();
    return this.store.around(list, score, most);
  }

  countBefore(list: string, score: number, tie = 0) {
    this.refresh();
    return this.store.countBefore(list, score, tie);
  }

  search(id: number, letters: string, most: number) {
    this.refresh();
    return this.store.search(id, letters, most);
  }

  /** Keeps where everybody stood when a contest was over. */
  closeList(list: string, places: readonly (readonly [id: number, place: number])[]) {
    this.refresh();
    for (const [id, place] of places) this.store.putPlace(list, id, place);
  }

  keptPlace(list: string, id: number) {
    return this.store.placeOf(list, id);
  }

  // Keeping

  /** His client was sent this image: it need not be made again. */
  keepImage(player: Player, image: Uint8Array) {
    this.tryTo(() => {
      this.store.putImage(player.id, bufferOf(image));
      this.keptOf(player).deltas = NO_DELTAS;
    });
  }

  /** What has changed for him, as his client hears it. */
  keepDelta(player: Player, delta: Uint8Array) {
    this.tryTo(() => {
      const kept = this.keptOf(player);
      if (kept.deltas === undefined) return;
      const count = kept.deltas.count + 1;
      const bytes = kept.deltas.bytes + delta.length;
      const hasRoom = count <= MOST_DELTAS.count && bytes <= MOST_DELTAS.bytes;
      kept.deltas = hasRoom ? { count, bytes } : undefined;
      if (hasRoom) this.store.putDelta(player.id, count, bufferOf(delta));
    });
  }

  /** Writes him whole with the next commit. */
  renew(player: Player) {
    this.mark(player);
    this.keptOf(player).deltas = undefined;
  }

  /**
   * Keeps all that has happened, before anybody is told. False when it could not: play goes on, and it tries again. With
   * `isSafe` it does so at once, and waits for the disk, so that a power cut takes nothing either.
   */
  commit(isSafe = false) {
    this.current = undefined;
    this.faces.clear();
    if (!isSafe && this.isPausing) {
      this.takeBack();
      return false;
    }
    if (isSafe) this.store.waitAgain();
    const turn = [...this.touched];
    try {
      for (const player of turn) {
        this.lines.write(player);
        this.writeRecord(player);
      }
      this.shared.write();
      this.store.commit(isSafe);
    } catch (error) {
      this.undo(error);
      return false;
    }
    this.failed = Number.NEGATIVE_INFINITY;
    this.shared.forget();
    this.outdated.clear();
    // Whose last changes he has not heard yet stays marked until he is told.
    for (const player of turn) if (player.record._isClean) this.touched.delete(player);
    return true;
  }

  /** For a request that has failed half-way: nothing of this turn has happened, to anybody. Clients hear that, too. */
  forgetTurn() {
    // On a full disk the store knows only how things were long ago.
    if (this.failed > Number.NEGATIVE_INFINITY) return;
    this.takeBack();
    this.shared.takeBack();
    for (const player of this.touched) this.restore(player);
  }

  /** In the same objects: others hold them. What is put back there counts as a change, and so his client hears it. */
  private restore(player: Player) {
    const { id, record, notes } = player;
    const before = this.read(id);
    if (!before) {
      // Nobody has come in yet. The next login makes him anew, and whole.
      if (!player.isHere) this.drop(player);
      return;
    }
    const image = before.record.MsgWriteAll();
    pruneTo(record, image);
    record.MsgReadFromBuffer(image, true);
    for (const name of Object.keys(notes)) delete notes[name as keyof Notes];
    Object.assign(notes, before.notes);
    takeSpending(record);
  }

  /** While another program holds the file, each attempt stops everybody for as long as it waits. */
  private get isPausing() {
    return clock.steady() < this.failed + PAUSE;
  }

  /** A full disk is no reason to refuse a player. */
  private tryTo(write: () => void) {
    if (this.isPausing) return this.takeBack();
    try {
      write();
    } catch (error) {
      this.undo(error);
    }
  }

  private undo(error: unknown) {
    if (this.failed < 0)
      console.error("The players could not be saved; that is tried again and again:", error);
    this.failed = clock.steady();
    this.takeBack();
  }

  /** What the store holds is what it held before. Deltas are taken once, so the whole records make up for them. */
  private takeBack() {
    this.store.rollBack();
    for (const player of this.touched) {
      this.kept.delete(player);
      this.lines.forget(player);
      this.outdated.add(player);
    }
  }

  private load(id: number) {
    const player = this.read(id);
    if (player) this.hold(id, player);
    return player;
  }

  private read(id: number) {
    const stored = this.broken.has(id) ? undefined : this.store.record(id);
    if (!stored) return undefined;
    const notes = this.store.see(NOTES, id);
    const player = new Player(new GameEntity.GamePlayer(), (notes ? unpack(notes) : {}) as Notes, this);
    const { record } = player;
    try {
      record.MsgReadFromBuffer(stored.image, true);
      for (const delta of stored.deltas) record.MsgReadFromBuffer(delta, true);
    } catch (error) {
      console.error(`The record of player ${id} cannot be read:`, error);
      this.broken.add(id);
      this.store.hide(id);
      return undefined;
    }
    const { StringPropMgr } = record;
    StringPropMgr.image_url = safePicture(StringPropMgr.image_url);
    StringPropMgr.nick ||= firstNameOf(id);
    // To be read is no change.
    forgetChanges(record);
    const bytes = stored.deltas.reduce((sum, { length }) => sum + length, 0);
    this.kept.set(player, { notes, deltas: { count: stored.deltas.length, bytes } });
    return player;
  }

  private hold(id: number, player: Player) {
    this.met.set(id, new WeakRef(player));
    this.gone.register(player, id);
    this.mark(player);
  }

  private mark(player: Player) {
    this.touched.add(player);
    this.outdated.add(player);
  }

  private drop(player: Player) {
    this.met.delete(player.id);
    this.touched.delete(player);
    this.outdated.delete(player);
    if (this.current === player) this.current = undefined;
  }

  private keptOf(player: Player) {
    const kept = this.kept.get(player) ?? {};
    this.kept.set(player, kept);
    return kept;
  }

  /** Lists are to tell what was done a moment ago, in the same turn. */
  private refresh() {
    if (this.current) this.outdated.add(this.current);
    this.tryTo(() => {
      for (const player of this.outdated) this.lines.write(player);
      this.outdated.clear();
    });
  }

  private writeRecord(player: Player) {
    const { id, record } = player;
    const kept = this.keptOf(player);
    const notes = packed(player.notes);
    if (!kept.notes?.equals(notes)) this.store.put(NOTES, id, notes);
    kept.notes = notes;
    // What happened to him after he was told of the rest is kept now, and told the next time.
    if (kept.deltas !== undefined && record._isClean) return;
    const image = guarded(`Writing the record of player ${id}`, () => encodeImage(record.MsgWriteAll()));
    if (!image) return;
    this.store.putImage(id, bufferOf(image));
    kept.deltas = NO_DELTAS;
  }
}
