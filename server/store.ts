import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readdirSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
} from "node:fs";
import { open } from "node:fs/promises";
import { dirname, join } from "node:path";
import Database from "libsql";
import { pack } from "#scripts/protocol/message_pack";

/** What one column may hold. The package ends the whole process over anything else, even over a plain `Uint8Array`. */
type Value = string | number | Buffer | null;

/** One line of a list by which players are found: who is in a season, who serves whom, who is how far. */
export interface Entry {
  /** "arena 270104 2 5", for instance. */
  list: string;
  /** Lists have the highest first; of two equal ones that with the higher `tie`. */
  score?: number;
  tie?: number;
  /** What the list has to know of him besides, as plain data that is packed. */
  value?: Buffer;
}

export interface Listed extends Required<Omit<Entry, "list" | "value">> {
  id: number;
  value?: Buffer;
  /** Where he stood when the list was closed. */
  place?: number;
}

/** The same bytes, as the store takes them. */
export const bufferOf = ({ buffer, byteOffset, byteLength }: Uint8Array) =>
  Buffer.from(buffer, byteOffset, byteLength);

export const packed = (content: unknown) => bufferOf(pack(content));

const TABLES = `
CREATE TABLE IF NOT EXISTS shelves (shelf TEXT, key TEXT, value BLOB, PRIMARY KEY (shelf, key));
CREATE TABLE IF NOT EXISTS records (id INTEGER PRIMARY KEY, image BLOB);
CREATE TABLE IF NOT EXISTS deltas (id INTEGER, number INTEGER, delta BLOB, PRIMARY KEY (id, number)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS people (id INTEGER PRIMARY KEY, name TEXT, face BLOB);
CREATE TABLE IF NOT EXISTS entries
  (list TEXT, id INTEGER, score REAL, tie REAL, value BLOB, place INTEGER, PRIMARY KEY (list, id)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS ranking ON entries (list, score, tie);
CREATE INDEX IF NOT EXISTS membership ON entries (id);
`;

const FILE = "players.db";
/** What lies beside it while it is in use, and after a kill. */
const LOGS = ["-wal", "-shm"];
/** What a copy is called until it is whole, and what lies beside it meanwhile. */
const DRAFT = /^players\.db\.\d+(-journal)?$/;

class Damage extends Error {}

/** What the database calls a file that is damaged, or none of its own. */
const DAMAGED = [11, 26];

/** Whether somebody has played in a folder. To open a store there would make one. */
export const hasStore = (folder: string) => existsSync(join(folder, FILE));

/** For as long as somebody else may be copying it, in milliseconds. */
const PATIENCE = 2000;

/**
 * The database in which the services keep everything. Only this module knows how: the others ask for players, shared
 * slots and lists.
 *
 * What is written comes into effect with `commit`, all of it or nothing: what belongs together is never half there
 * after a kill. Rows are changed where they are: to put new ones in their place costs three times as much.
 */
export class Store {
  readonly file: string;
  private readonly database: Database.Database;
  private readonly statements = new Map<string, Database.Statement>();
  private isInTurn = false;
  private patience = PATIENCE;
  /** The wait for the disk that is under way, and the next one, which is yet to begin. */
  private wait: Promise<unknown> = Promise.resolve();
  private nextWait?: Promise<void>;

  /** Without a folder nothing outlives the process. */
  constructor(folder?: string) {
    this.file = folder === undefined ? ":memory:" : join(folder, FILE);
    // It holds private talks and the key of all logins. The files beside it get its rights.
    const usual = process.umask(0o077);
    let isMade = false;
    let database: Database.Database | undefined;
    try {
      if (folder !== undefined) {
        mkdirSync(folder, { recursive: true });
        const isThere = existsSync(this.file);
        // An empty file passes for a new database, and takes the log beside it along.
        if (isThere && statSync(this.file).size === 0) throw this.damaged();
        // The package's own errors don't tell why.
        closeSync(openSync(this.file, "a"));
        isMade = !isThere;
      }
      database = new Database(this.file, { timeout: PATIENCE });
      database.exec("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;");
      database.exec(TABLES);
      this.database = database;
    } catch (error) {
      database?.close();
      // On a full disk nothing came into it. Left behind, it would pass for a damaged one.
      if (isMade) for (const rest of ["", ...LOGS]) rmSync(this.file + rest, { force: true });
      const told = this.explained(error);
      if (told instanceof Damage) throw told;
      // It may well be sound: a missing right is no reason to delete anything.
      throw new Error(`The services need a file that they cannot open: ${(error as Error).message}`, {
        cause: error,
      });
    } finally {
      process.umask(usual);
    }
  }

  private get log() {
    return `${this.file}-wal`;
  }

  /** Nothing was ever kept in it. */
  get isNew() {
    return this.first(`SELECT 1 FROM shelves LIMIT 1`) === undefined;
  }

  // What belongs to no list: by shelf and key

  see(shelf: string, key: string | number) {
    return this.first(`SELECT value FROM shelves WHERE shelf = ? AND key = ?`, shelf, String(key)) as
      | Buffer
      | undefined;
  }

  seeAll(shelf: string) {
    return this.rows(`SELECT key, value FROM shelves WHERE shelf = ?`, shelf) as [string, Buffer][];
  }

  put(shelf: string, key: string | number, value: Buffer) {
    this.change(
      `INSERT INTO shelves VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value`,
      ...[shelf, String(key), value],
    );
  }

  drop(shelf: string, key: string | number) {
    this.change(`DELETE FROM shelves WHERE shelf = ? AND key = ?`, shelf, String(key));
  }

  // Records: a whole image, and what has changed since

  record(id: number) {
    const image = this.first(`SELECT image FROM records WHERE id = ?`, id) as Buffer | undefined;
    if (!image) return undefined;
    const deltas = this.rows(`SELECT delta FROM deltas WHERE id = ? ORDER BY number`, id);
    return { image, deltas: deltas.map(([delta]) => delta as Buffer) };
  }

  putImage(id: number, image: Buffer) {
    this.change(
      `INSERT INTO records VALUES (?, ?) ON CONFLICT DO UPDATE SET image = excluded.image`,
      ...[id, image],
    );
    this.change(`DELETE FROM deltas WHERE id = ?`, id);
  }

  putDelta(id: number, number: number, delta: Buffer) {
    this.change(`INSERT INTO deltas VALUES (?, ?, ?)`, id, number, delta);
  }

  // People, as others see them

  face(id: number) {
    return this.first(`SELECT face FROM people WHERE id = ?`, id) as Buffer | undefined;
  }

  putFace(id: number, name: string, face: Buffer) {
    this.change(
      `INSERT INTO people VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET name = excluded.name, face = excluded.face`,
      ...[id, name.toLowerCase(), face],
    );
  }

  /** Nobody finds him any more. */
  hide(id: number) {
    this.change(`DELETE FROM people WHERE id = ?`, id);
    this.change(`DELETE FROM entries WHERE id = ?`, id);
  }

  /** Whoever has the id, or these letters in his name; those who are called just so come first. */
  search(id: number, letters: string, most: number) {
    const name = letters.toLowerCase();
    const found = this.rows(
      `SELECT id FROM people WHERE id = ? OR instr(name, ?) > 0
       ORDER BY (id = ?) + (name = ?) DESC, id LIMIT ?`,
      ...[id, name, id, name, most],
    );
    return found.map(([one]) => one as number);
  }

  // Lists

  enter(id: number, { list, score = 0, tie = 0, value }: Entry) {
    this.change(
      `INSERT INTO entries VALUES (?, ?, ?, ?, ?, NULL)
       ON CONFLICT DO UPDATE SET score = excluded.score, tie = excluded.tie, value = excluded.value`,
      ...[list, id, score, tie, value ?? null],
    );
  }

  leave(id: number, list: string) {
    this.change(`DELETE FROM entries WHERE list = ? AND id = ?`, list, id);
  }

  listsOf(id: number) {
    return this.rows(`SELECT list FROM entries WHERE id = ?`, id).map(([list]) => list as string);
  }

  /** The first of a list. */
  listed(list: string, most = -1): Listed[] {
    const found = this.rows(
      `SELECT id, score, tie, value, place FROM entries WHERE list = ? ORDER BY score DESC, tie DESC, id DESC LIMIT ?`,
      ...[list, most],
    ) as [number, number, number, Buffer | null, number | null][];
    return found.map(([id, score, tie, value, place]) => ({
      ...{ id, score, tie },
      value: value ?? undefined,
      place: place ?? undefined,
    }));
  }

  /** Those in a list whose score comes next above a number, and next below it. */
  around(list: string, score: number, most: number) {
    const above = this.rows(
      `SELECT id, score FROM entries WHERE list = ? AND score >= ? ORDER BY score LIMIT ?`,
      ...[list, score, most],
    );
    const below = this.rows(
      `SELECT id, score FROM entries WHERE list = ? AND score < ? ORDER BY score DESC LIMIT ?`,
      ...[list, score, most],
    );
    return [...above, ...below].map(([id, own]) => ({ id: id as number, score: own as number }));
  }

  /** How many of a list stand before somebody with this score. */
  countBefore(list: string, score: number, tie: number) {
    return this.first(
      `SELECT count(*) FROM entries WHERE list = ? AND (score, tie) > (?, ?)`,
      ...[list, score, tie],
    ) as number;
  }

  /** Where somebody stood when the list was closed. */
  placeOf(list: string, id: number) {
    const place = this.first(`SELECT place FROM entries WHERE list = ? AND id = ?`, list, id);
    return (place as number | null | undefined) ?? undefined;
  }

  /** Closes a list: later changes of its scores leave the places as they are. */
  putPlace(list: string, id: number, place: number) {
    this.change(`UPDATE entries SET place = ? WHERE list = ? AND id = ? AND place IS NULL`, place, list, id);
  }

  // Turns

  /**
   * Puts into effect what was written since the last time. It outlives a kill of the services; only with `isSafe`, which
   * waits for the disk, a power cut as well.
   */
  commit(isSafe = false) {
    if (this.isInTurn) this.statement("COMMIT").run();
    this.isInTurn = false;
    if (!isSafe || !existsSync(this.log)) return;
    const file = openSync(this.log, "r+");
    try {
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
  }

  /**
   * Waits until what was committed outlives a power cut as well, and lets all others go on. A slow disk takes half a second
   * for it: whoever asks meanwhile shares the next wait.
   */
  reachDisk() {
    this.nextWait ??= this.wait.then(() => {
      this.nextWait = undefined;
      const wait = this.syncLog();
      this.wait = wait.catch(() => {});
      return wait;
    });
    return this.nextWait;
  }

  private async syncLog() {
    if (!existsSync(this.log)) return;
    const file = await open(this.log, "r+");
    await file.sync().finally(() => file.close());
  }

  /** Nothing of it was ever written. */
  rollBack() {
    this.isInTurn = false;
    // A full disk has ended it already.
    if (this.database.inTransaction) this.database.exec("ROLLBACK");
  }

  /** Into a folder that other services can play from, also while the game is being played. */
  copyTo(folder: string) {
    const file = join(folder, FILE);
    const draft = `${file}.${process.pid}`;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    if (realpathSync(folder) === realpathSync(dirname(this.file)))
      throw new Error(`${folder} holds the players themselves. Name another folder for the copy.`);
    // A copy that was killed has left its own.
    for (const name of readdirSync(folder)) if (DRAFT.test(name)) rmSync(join(folder, name));
    const usual = process.umask(0o077);
    // Nobody else knows of the draft, and not every shared folder of the network can lock a file.
    const unlocked = `file:${encodeURIComponent(draft)}?nolock=1`;
    try {
      this.run(() => this.statement(`VACUUM INTO ?`).run(unlocked));
      // Whoever played from the last copy may have left a log, which does not go with this one.
      for (const rest of LOGS) rmSync(file + rest, { force: true });
      renameSync(draft, file);
    } finally {
      // The last copy is still there when this one has failed.
      rmSync(draft, { force: true });
      process.umask(usual);
    }
  }

  /** Leaves everything in the one file, which may then be moved by itself. */
  close() {
    this.database.exec("PRAGMA wal_checkpoint(TRUNCATE)");
    this.letGo();
  }

  /** For whoever only looked in: the log belongs to the game, and two who fold it in at once can damage the file. */
  letGo() {
    this.statements.clear();
    this.database.close();
  }

  private change(sql: string, ...values: Value[]) {
    if (!this.isInTurn) {
      this.begin();
      this.isInTurn = true;
    }
    this.run(() => this.statement(sql).run(...checked(values)));
  }

  /** A wait stops everybody. While another program holds the file, only the first attempt waits for it. */
  private begin() {
    try {
      this.statement("BEGIN IMMEDIATE").run();
    } catch (error) {
      this.setPatience(0);
      throw error;
    }
    this.setPatience(PATIENCE);
  }

  /** For what can't be tried again later: the next attempt waits as the first one did. */
  waitAgain() {
    this.setPatience(PATIENCE);
  }

  private setPatience(milliseconds: number) {
    if (milliseconds !== this.patience) this.database.exec(`PRAGMA busy_timeout = ${milliseconds}`);
    this.patience = milliseconds;
  }

  private rows(sql: string, ...values: Value[]) {
    return this.run(() => this.statement(sql).all(...checked(values))) as unknown[][];
  }

  /** The first column of the first row. */
  private first(sql: string, ...values: Value[]) {
    return this.rows(sql, ...values)[0]?.[0];
  }

  private statement(sql: string) {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.database.prepare(sql);
      // Bytes come as buffers in rows only.
      if (statement.reader) statement.raw();
      this.statements.set(sql, statement);
    }
    return statement;
  }

  /** Damage in the middle of the file shows only when somebody reads there. */
  private run<Result>(work: () => Result) {
    try {
      return work();
    } catch (error) {
      throw this.explained(error);
    }
  }

  /** Tells the host what to do about a damaged file. */
  private explained(error: unknown) {
    // The last byte is the kind of error; those above it tell where the damage lies.
    const kind = Number((error as { rawCode?: number }).rawCode) & 255;
    return DAMAGED.includes(kind) ? this.damaged() : error;
  }

  private damaged() {
    const logs = LOGS.map((rest) => FILE + rest).join(" and ");
    return new Damage(
      `${this.file} cannot be read. Put back a copy of it, or delete it to begin anew, without anybody's progress; end the game before, and delete ${logs} as well.`,
    );
  }
}

/** Throws where the database would end the process, or keep nothing. */
export function checked(values: readonly Value[]) {
  for (const value of values) {
    const isKnown =
      value === null ||
      typeof value === "string" ||
      (typeof value === "number" && !Number.isNaN(value)) ||
      Buffer.isBuffer(value);
    if (!isKnown) throw new TypeError(`The database cannot keep ${String(value)}.`);
  }
  return values;
}
