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
import { hasDamage, isDamageError } from "./database_damage";

/**
 * Types that a column accepts. With any other, even a plain `Uint8Array`, the package ends the whole process.
 */
type ColumnValue = string | number | Buffer | null;

/**
 * A player's entry in a list, such as the players in a season, the friends that a player has invited, or all
 * players by progress.
 */
export interface StoredEntry {
  /** Name of the list, such as "arena 270104 2 5". */
  list: string;
  /** Lists are sorted by descending score, and equal scores by descending `tie`. */
  score?: number;
  tie?: number;
  /** Further data about the player, packed. */
  value?: Buffer;
}

export interface ListedEntry extends Required<Omit<StoredEntry, "list" | "value">> {
  id: number;
  value?: Buffer;
  /** Final rank, once the list is closed. */
  finalRank?: number;
}

/** Returns the same bytes as a `Buffer`, which the store needs. */
export const toBuffer = ({ buffer, byteOffset, byteLength }: Uint8Array) =>
  Buffer.from(buffer, byteOffset, byteLength);

export const packToBuffer = (content: unknown) => toBuffer(pack(content));

// The names in these tables are fixed, because existing databases have them. Each shelf is a collection of
// values.
const CREATE_TABLES = `
CREATE TABLE IF NOT EXISTS shelves (shelf TEXT, key TEXT, value BLOB, PRIMARY KEY (shelf, key));
CREATE TABLE IF NOT EXISTS records (id INTEGER PRIMARY KEY, image BLOB);
CREATE TABLE IF NOT EXISTS deltas (id INTEGER, number INTEGER, delta BLOB, PRIMARY KEY (id, number)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS people (id INTEGER PRIMARY KEY, name TEXT, face BLOB);
CREATE TABLE IF NOT EXISTS entries
  (list TEXT, id INTEGER, score REAL, tie REAL, value BLOB, place INTEGER, PRIMARY KEY (list, id)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS ranking ON entries (list, score, tie);
CREATE INDEX IF NOT EXISTS membership ON entries (id);
`;

export const FILE_NAME = "players.db";
/** Suffixes of the files beside the database while it is in use, and after a kill. */
const LOG_SUFFIXES = ["-wal", "-shm"];
const LOG_NAMES = LOG_SUFFIXES.map((suffix) => FILE_NAME + suffix).join(" and ");
/** Names of unfinished copies and of their journals. */
const TEMPORARY_FILE = /^players\.db\.\d+(-journal)?$/;

/** The database is damaged, or stands beside the log of another one. */
export class DamageError extends Error {}

/** Whether a folder contains a database. Opening a `Store` there would create one. */
export function hasStore(folder: string) {
  try {
    return statSync(join(folder, FILE_NAME)).isFile();
  } catch (error) {
    // Otherwise the players would seem to be lost.
    if ((error as NodeJS.ErrnoException).code === "EACCES") throw error;
    return false;
  }
}

/** Returns the names of the database in a folder and of the files beside it, as far as they exist. */
export const getStoreFiles = (folder: string) =>
  ["", ...LOG_SUFFIXES].map((suffix) => FILE_NAME + suffix).filter((name) => existsSync(join(folder, name)));

/** Milliseconds to wait for a locked file, which another program may be copying. */
const LOCK_TIMEOUT_MS = 2000;

/**
 * The database in which the server stores everything. Only this module knows how it works; the others request
 * players, shared values and lists.
 *
 * Writes take effect with `commit`, all or none of them, so that a kill never leaves half of a change. Rows
 * are updated in place, because replacing them takes three times as long.
 */
export class Store {
  readonly file: string;
  private readonly database: Database.Database;
  private readonly statements = new Map<string, Database.Statement>();
  private isInTransaction = false;
  private lockTimeoutMs = LOCK_TIMEOUT_MS;
  /** The flush to disk that is under way. */
  private currentFlush: Promise<unknown> = Promise.resolve();
  /** The next flush to disk, which hasn't started yet. */
  private nextFlush?: Promise<void>;

  /** Without a folder, the data is lost when the process ends. */
  constructor(folder?: string) {
    this.file = folder === undefined ? ":memory:" : join(folder, FILE_NAME);
    // Only the owner may read the file, because it holds private messages and the key of all logins. The
    // files beside it get its permissions.
    const previousMask = process.umask(0o077);
    let isCreated = false;
    let database: Database.Database | undefined;
    try {
      if (folder !== undefined) {
        mkdirSync(folder, { recursive: true });
        const exists = existsSync(this.file);
        // SQLite would take a missing or empty file for a new database, and delete the log beside it.
        if (!exists && this.hasLog)
          throw new DamageError(
            `${this.file} is missing. Put it back beside its log, or restore a copy with tools/restore_players.ts. Without either, move ${LOG_NAMES} to another folder: the game then starts with no players.`,
          );
        if (exists && statSync(this.file).size === 0) throw this.createDamageError();
        // Open the file first: if this fails, the error states the reason, which the package's own errors
        // lack.
        closeSync(openSync(this.file, "a"));
        isCreated = !exists;
        if (exists) this.checkFile();
      }
      database = new Database(this.file, { timeout: LOCK_TIMEOUT_MS });
      database.exec("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;");
      database.exec(CREATE_TABLES);
      this.database = database;
    } catch (error) {
      database?.close();
      // Remove a new file that couldn't be set up, for example on a full disk. If it stayed empty, it would
      // count as damaged.
      if (isCreated) for (const suffix of ["", ...LOG_SUFFIXES]) rmSync(this.file + suffix, { force: true });
      const explained = this.explainError(error);
      if (explained instanceof DamageError) throw explained;
      // Don't call the file damaged: it may be intact, and a missing permission is no reason to delete
      // anything.
      throw new Error(`The players' database cannot be opened: ${(error as Error).message}`, {
        cause: error,
      });
    } finally {
      process.umask(previousMask);
    }
  }

  private get logPath() {
    return `${this.file}-wal`;
  }

  /** Whether there are changes in the log. A server that stops cleanly leaves an empty log, or none. */
  private get hasLog() {
    return existsSync(this.logPath) && statSync(this.logPath).size > 0;
  }

  /**
   * Throws if the database is damaged, because no player can be saved once a damaged part has to be written.
   * Also throws if the log beside it belongs to another database, because a copy was put in its place while
   * the log stayed. SQLite would mix both, which destroys most players.
   */
  private checkFile() {
    if (!hasDamage(this.file)) return;
    if (!this.hasLog || hasDamage(this.file, { ignoresLog: true })) throw this.createDamageError();
    throw new DamageError(
      `${this.file} and ${FILE_NAME}-wal don't belong together. If you have just restored a copy, move ${LOG_NAMES} to another folder, and start the game again.`,
    );
  }

  /** Whether nothing was ever stored in the database. */
  get isNew() {
    return this.selectValue(`SELECT 1 FROM shelves LIMIT 1`) === undefined;
  }

  // Values that belong to no list, by collection and key

  read(collection: string, key: string | number) {
    return this.selectValue(
      `SELECT value FROM shelves WHERE shelf = ? AND key = ?`,
      collection,
      String(key),
    ) as Buffer | undefined;
  }

  readAll(collection: string) {
    return this.selectRows(`SELECT key, value FROM shelves WHERE shelf = ?`, collection) as [
      string,
      Buffer,
    ][];
  }

  put(collection: string, key: string | number, value: Buffer) {
    this.write(
      `INSERT INTO shelves VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value`,
      ...[collection, String(key), value],
    );
  }

  remove(collection: string, key: string | number) {
    this.write(`DELETE FROM shelves WHERE shelf = ? AND key = ?`, collection, String(key));
  }

  // Records: a snapshot, and the changes since

  readRecord(id: number) {
    const snapshot = this.selectValue(`SELECT image FROM records WHERE id = ?`, id) as Buffer | undefined;
    // SQLite recovers a damaged record as an empty one. Let that player start over.
    if (!snapshot?.length) return undefined;
    const deltas = this.selectRows(`SELECT delta FROM deltas WHERE id = ? ORDER BY number`, id);
    return { snapshot, deltas: deltas.map(([delta]) => delta as Buffer) };
  }

  putSnapshot(id: number, snapshot: Buffer) {
    this.write(
      `INSERT INTO records VALUES (?, ?) ON CONFLICT DO UPDATE SET image = excluded.image`,
      ...[id, snapshot],
    );
    this.write(`DELETE FROM deltas WHERE id = ?`, id);
  }

  putDelta(id: number, number: number, delta: Buffer) {
    this.write(`INSERT INTO deltas VALUES (?, ?, ?)`, id, number, delta);
  }

  // Summaries of players, as other players see them

  readSummary(id: number) {
    return this.selectValue(`SELECT face FROM people WHERE id = ?`, id) as Buffer | undefined;
  }

  putSummary(id: number, name: string, summary: Buffer) {
    this.write(
      `INSERT INTO people VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET name = excluded.name, face = excluded.face`,
      ...[id, name.toLowerCase(), summary],
    );
  }

  /** Removes the player from the search and from all lists. */
  removeFromLists(id: number) {
    this.write(`DELETE FROM people WHERE id = ?`, id);
    this.write(`DELETE FROM entries WHERE id = ?`, id);
  }

  /** Finds people by ID or by a part of their name; exact matches come first. */
  search(id: number, text: string, limit: number) {
    const name = text.toLowerCase();
    const found = this.selectRows(
      `SELECT id FROM people WHERE id = ? OR instr(name, ?) > 0
       ORDER BY (id = ?) + (name = ?) DESC, id LIMIT ?`,
      ...[id, name, id, name, limit],
    );
    return found.map(([personId]) => personId as number);
  }

  // Lists

  putEntry(id: number, { list, score = 0, tie = 0, value }: StoredEntry) {
    this.write(
      `INSERT INTO entries VALUES (?, ?, ?, ?, ?, NULL)
       ON CONFLICT DO UPDATE SET score = excluded.score, tie = excluded.tie, value = excluded.value`,
      ...[list, id, score, tie, value ?? null],
    );
  }

  removeEntry(id: number, list: string) {
    this.write(`DELETE FROM entries WHERE list = ? AND id = ?`, list, id);
  }

  getListNames(id: number) {
    return this.selectRows(`SELECT list FROM entries WHERE id = ?`, id).map(([list]) => list as string);
  }

  /** Returns the first entries of a list, by default all. */
  getEntries(list: string, limit = -1): ListedEntry[] {
    const found = this.selectRows(
      `SELECT id, score, tie, value, place FROM entries WHERE list = ? ORDER BY score DESC, tie DESC, id DESC LIMIT ?`,
      ...[list, limit],
    ) as [number, number, number, Buffer | null, number | null][];
    return found.map(([id, score, tie, value, finalRank]) => ({
      id,
      score,
      tie,
      value: value ?? undefined,
      finalRank: finalRank ?? undefined,
    }));
  }

  /**
   * Returns the entries with the nearest scores: up to `limit` at or above `score`, and up to `limit` below it.
   */
  getNearestEntries(list: string, score: number, limit: number) {
    const entriesAbove = this.selectRows(
      `SELECT id, score FROM entries WHERE list = ? AND score >= ? ORDER BY score LIMIT ?`,
      ...[list, score, limit],
    );
    const entriesBelow = this.selectRows(
      `SELECT id, score FROM entries WHERE list = ? AND score < ? ORDER BY score DESC LIMIT ?`,
      ...[list, score, limit],
    );
    return [...entriesAbove, ...entriesBelow].map(([id, entryScore]) => ({
      id: id as number,
      score: entryScore as number,
    }));
  }

  /** Returns the number of entries in a list that rank before this score. */
  countBefore(list: string, score: number, tie: number) {
    return this.selectValue(
      `SELECT count(*) FROM entries WHERE list = ? AND (score, tie) > (?, ?)`,
      ...[list, score, tie],
    ) as number;
  }

  /** Returns the player's rank at the time when the list was closed. */
  getFinalRank(list: string, id: number) {
    const rank = this.selectValue(`SELECT place FROM entries WHERE list = ? AND id = ?`, list, id);
    return (rank as number | null | undefined) ?? undefined;
  }

  /** Stores a player's final rank in a closed list. Later changes in the scores don't affect it. */
  putFinalRank(list: string, id: number, rank: number) {
    this.write(`UPDATE entries SET place = ? WHERE list = ? AND id = ? AND place IS NULL`, rank, list, id);
  }

  // Transactions

  /**
   * Commits everything written since the last commit. It then survives if the server is killed; with
   * `isSafe`, which waits for the disk, it survives a power cut, too.
   */
  commit(isSafe = false) {
    if (this.isInTransaction) this.getStatement("COMMIT").run();
    this.isInTransaction = false;
    if (!isSafe || !existsSync(this.logPath)) return;
    const file = openSync(this.logPath, "r+");
    try {
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
  }

  /**
   * Resolves when everything committed would survive a power cut, too. Doesn't block. A slow disk takes half
   * a second for it, so all calls in the meantime share the next flush.
   */
  flushToDisk() {
    this.nextFlush ??= this.currentFlush.then(() => {
      this.nextFlush = undefined;
      const flush = this.syncLog();
      this.currentFlush = flush.catch(() => {});
      return flush;
    });
    return this.nextFlush;
  }

  private async syncLog() {
    if (!existsSync(this.logPath)) return;
    const file = await open(this.logPath, "r+");
    await file.sync().finally(() => file.close());
  }

  /** Undoes everything written since the last commit. */
  rollBack() {
    this.isInTransaction = false;
    // After an error such as a full disk, SQLite has already ended the transaction.
    if (this.database.inTransaction) this.database.exec("ROLLBACK");
  }

  /** Copies the database into a folder that another server can use, even while the game is being played. */
  copyTo(folder: string) {
    const file = join(folder, FILE_NAME);
    const draft = `${file}.${process.pid}`;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    if (realpathSync(folder) === realpathSync(dirname(this.file)))
      throw new Error(`${folder} holds the original database. Choose another folder for the copy.`);
    // Remove the draft of a copy that was killed.
    for (const name of readdirSync(folder)) if (TEMPORARY_FILE.test(name)) rmSync(join(folder, name));
    const previousMask = process.umask(0o077);
    // The draft needs no lock, since no other process knows of it, and some network folders support none.
    const unlocked = `file:${encodeURIComponent(draft)}?nolock=1`;
    try {
      this.run(() => this.getStatement(`VACUUM INTO ?`).run(unlocked));
      // Remove the log of the last copy. A server may have run on that copy, and its log doesn't belong to
      // the new one.
      for (const suffix of LOG_SUFFIXES) rmSync(file + suffix, { force: true });
      renameSync(draft, file);
    } finally {
      // Remove the draft of a failed copy. The last complete copy is still there.
      rmSync(draft, { force: true });
      process.umask(previousMask);
    }
  }

  /** Rewrites the file without the remains of deleted data. No other process may use it in the meantime. */
  compact() {
    this.run(() => this.database.exec("VACUUM"));
  }

  /** Closes the database and merges its log, so that the file may be moved by itself. */
  close() {
    this.run(() => this.database.exec("PRAGMA wal_checkpoint(TRUNCATE)"));
    this.closeReadOnly();
  }

  /**
   * Keeps commits from merging the log into the file, for tools that write while the game runs. The log
   * belongs to the game, and two processes that merge it at the same time can damage the file.
   */
  leaveMergingToGame() {
    this.database.exec("PRAGMA wal_autocheckpoint = 0");
  }

  /** Closes the database without merging its log, for tools: see `leaveMergingToGame`. */
  closeReadOnly() {
    this.statements.clear();
    this.database.close();
  }

  private write(sql: string, ...values: ColumnValue[]) {
    if (!this.isInTransaction) {
      this.begin();
      this.isInTransaction = true;
    }
    this.run(() => this.getStatement(sql).run(...checkValues(values)));
  }

  /**
   * Begins a transaction. Waiting for a locked file blocks the whole server, so only the first attempt waits
   * while the lock lasts.
   */
  private begin() {
    try {
      this.getStatement("BEGIN IMMEDIATE").run();
    } catch (error) {
      this.setLockTimeout(0);
      throw error;
    }
    this.setLockTimeout(LOCK_TIMEOUT_MS);
  }

  /** Makes the next attempt wait for a locked file again. Meant for writes that can't be retried later. */
  resetLockTimeout() {
    this.setLockTimeout(LOCK_TIMEOUT_MS);
  }

  private setLockTimeout(milliseconds: number) {
    if (milliseconds !== this.lockTimeoutMs) this.database.exec(`PRAGMA busy_timeout = ${milliseconds}`);
    this.lockTimeoutMs = milliseconds;
  }

  private selectRows(sql: string, ...values: ColumnValue[]) {
    return this.run(() => this.getStatement(sql).all(...checkValues(values))) as unknown[][];
  }

  /** Returns the first column of the first row. */
  private selectValue(sql: string, ...values: ColumnValue[]) {
    return this.selectRows(sql, ...values)[0]?.[0];
  }

  private getStatement(sql: string) {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.database.prepare(sql);
      // Read raw rows, because only they return bytes as buffers.
      if (statement.reader) statement.raw();
      this.statements.set(sql, statement);
    }
    return statement;
  }

  /**
   * Runs work, and explains its errors. Any work can fail, because damage in the middle of the file only
   * shows when that part is read.
   */
  private run<Result>(work: () => Result) {
    try {
      return work();
    } catch (error) {
      throw this.explainError(error);
    }
  }

  /** Replaces the error of a damaged file with one that tells the operator what to do. */
  private explainError(error: unknown) {
    return isDamageError(error) ? this.createDamageError() : error;
  }

  private createDamageError() {
    return new DamageError(
      `${this.file} is damaged. Stop the game, and restore the latest copy: see "Back up the players" in docs/host.md.`,
    );
  }
}

/** Throws for values that would make the database package end the process, or store nothing. */
export function checkValues(values: readonly ColumnValue[]) {
  for (const value of values) {
    const isKnown =
      value === null ||
      typeof value === "string" ||
      (typeof value === "number" && !Number.isNaN(value)) ||
      Buffer.isBuffer(value);
    if (!isKnown) throw new TypeError(`The database cannot store the value ${String(value)}.`);
  }
  return values;
}
