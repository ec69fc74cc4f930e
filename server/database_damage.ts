import Database from "libsql";

/** SQLite's codes for a damaged file, and for a file that is no database. */
const DAMAGED_CODES = [11, 26];

/** Whether an error of the database package means that the file is damaged. */
export const isDamageError = (error: unknown) =>
  // The last byte is the kind of error; the higher ones locate the damage.
  DAMAGED_CODES.includes(Number((error as { rawCode?: number }).rawCode) & 255);

/**
 * Whether SQLite finds damage in a database. Changes nothing: only a connection that may write merges the log
 * into the file. Takes about a second for a gigabyte that is in memory.
 */
export function hasDamage(file: string, { ignoresLog = false } = {}) {
  const option = ignoresLog ? "immutable=1" : "mode=ro";
  let database: Database.Database | undefined;
  try {
    database = new Database(`file:${encodeURIComponent(file)}?${option}`);
    const [[result]] = database.prepare("PRAGMA quick_check(1)").raw().all() as [[string]];
    return result !== "ok";
  } catch (error) {
    return isDamageError(error);
  } finally {
    database?.close();
  }
}
