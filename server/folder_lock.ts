import { accessSync, chownSync, closeSync, constants, mkdirSync, openSync, statSync } from "node:fs";
import { join } from "node:path";
import Database from "libsql";
import { hasOlderServer } from "./older_versions/older_server";

/** Databases that this process has locked. They stay open, because closing them would release the locks. */
const locked: Database.Database[] = [];

/**
 * Makes this process the owner of a players' folder until it ends. Fails if another process owns the folder,
 * because two servers that write the same files would undo each other's changes. The lock is SQLite's, on an
 * empty database: processes in other containers notice it, and it ends with its process, however that ends.
 */
export async function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Fail early, because SQLite's error doesn't state the reason.
  accessSync(folder, constants.W_OK);
  const file = join(folder, "players.db-owner");
  // Open the file first: if this fails, the error states the reason, which the package's own errors lack.
  closeSync(openSync(file, "a", 0o600));
  // A tool may run as root, but the game has to open the file, too.
  if (process.getuid?.() === 0) chownSync(file, statSync(folder).uid, -1);
  // Wait up to a second, because Windows may release the locks of an ended process late.
  const database = new Database(file, { timeout: 1000 });
  try {
    // Keep the journal in memory, because a killed process would leave its file behind.
    database.exec("PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE");
    locked.push(database);
    if (!(await hasOlderServer(folder))) return;
  } catch (error) {
    if ((error as { code?: string }).code !== "SQLITE_BUSY") throw error;
  }
  throw new Error(
    `${folder} is in use by another game server on this machine. Stop that one first, or set DATA to another folder.`,
  );
}
