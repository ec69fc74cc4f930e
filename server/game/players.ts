import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { clock } from "#engine/clock";
import { takeImage } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { pack, unpack } from "#scripts/protocol/message_pack";
import { guarded } from "#server/guarded";
import { readKept } from "#server/kept_file";
import { replaceFile } from "#server/replace_file";
import { firstNameOf } from "./inhabitants/names";
import { safePicture } from "./pictures";
import { type Notes, Player } from "./player";
import { SharedBook, type SharedSlots } from "./shared_book";

interface StoredPlayer {
  record: Uint8Array;
  notes: Notes;
}

interface Book {
  /** When the first player could have come, in milliseconds. */
  opened: number;
  players: Record<string, StoredPlayer>;
  shared?: Partial<SharedSlots>;
}

/** How long changes gather before they are written, in milliseconds. Services that are killed lose as much. */
const DELAY = 5000;

/** All players, kept in one file. */
export class Players {
  /** What belongs to no single one of them. */
  readonly shared: SharedBook;
  private readonly book: Book;
  private readonly met = new Map<number, Player>();
  private readonly broken = new Set<number>();
  private readonly unsaved = new Set<Player>();
  private isSharedUnsaved = false;
  private timer?: NodeJS.Timeout;

  constructor(private readonly file: string) {
    this.book = readKept<Book>(file, unpack, "any player's progress") ?? { opened: clock.now(), players: {} };
    this.book.shared ??= {};
    this.shared = new SharedBook(this.book.shared);
  }

  get opened() {
    return this.book.opened;
  }

  /** Nothing for somebody who has never been here, nor for one whose record is broken: the others play on without him. */
  get(id: number): Player | undefined {
    const known = this.met.get(id);
    const stored = this.book.players[id];
    if (known || !stored || this.broken.has(id)) return known;
    const player = this.meet(stored.notes);
    try {
      player.record.MsgReadFromBuffer(stored.record, true);
    } catch (error) {
      console.error(`The record of player ${id} cannot be read:`, error);
      this.broken.add(id);
      return undefined;
    }
    const { StringPropMgr } = player.record;
    StringPropMgr.image_url = safePicture(StringPropMgr.image_url);
    StringPropMgr.nick ||= firstNameOf(id);
    // To be read is no change.
    takeImage(player.record);
    this.met.set(id, player);
    return player;
  }

  create(id: number): Player {
    // A broken record can still be mended, a new one in its place can't.
    if (this.broken.has(id)) throw new Error(`player ${id} has a record that cannot be read`);
    const player = this.meet({});
    player.record.PlayerUid = id;
    this.met.set(id, player);
    return player;
  }

  /** Everybody who has ever been here. */
  all() {
    const ids = new Set([...Object.keys(this.book.players).map(Number), ...this.met.keys()]);
    return [...ids].flatMap((id) => this.get(id) ?? []);
  }

  /** Those who changed since their last image or delta was taken. */
  changed() {
    return [...this.met.values()].filter((player) => !player.record._isClean);
  }

  saveSoon(player: Player) {
    this.unsaved.add(player);
    this.startTimer();
  }

  /** The shared book goes with the players, when somebody has opened it. */
  saveSharedSoon() {
    if (!this.shared.takeTouch()) return;
    this.isSharedUnsaved = true;
    this.startTimer();
  }

  /** Writes what has changed. False when it could not. */
  save() {
    clearTimeout(this.timer);
    this.timer = undefined;
    if (this.unsaved.size === 0 && !this.isSharedUnsaved) return true;
    for (const { id, record, notes } of this.unsaved)
      guarded(`Writing the record of player ${id}`, () => {
        this.book.players[id] = { record: encodeImage(record.MsgWriteAll()), notes };
      });
    try {
      mkdirSync(dirname(this.file), { recursive: true });
      replaceFile(this.file, Buffer.from(pack(this.book)));
      this.unsaved.clear();
      this.isSharedUnsaved = false;
      return true;
    } catch (error) {
      console.error("The players could not be saved; the next change tries again:", error);
      return false;
    }
  }

  private startTimer() {
    this.timer ??= setTimeout(() => this.save(), DELAY).unref();
  }

  private meet(notes: Notes) {
    return new Player(new GameEntity.GamePlayer(), notes, this);
  }
}
