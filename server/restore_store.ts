import { chmodSync, chownSync, copyFileSync, mkdtempSync, renameSync, rmSync, statSync } from "node:fs";
import { basename, join } from "node:path";
import { DamageError, getStoreFiles, Store } from "./store";

/**
 * Replaces the database in a folder with a copy. Returns the new folder that holds the replaced one, or
 * undefined if there was none. Fails for a damaged copy, before anything is replaced. No server may use the
 * database in the meantime.
 */
export function restoreStore(copyFolder: string, folder: string) {
  const draftFolder = mkdtempSync(join(folder, "restoring-"));
  try {
    // Check a copy of the copy, because opening it changes it, and backups may be write-protected. Include its
    // log, which exists if a server on it was killed.
    moveOrCopy(copyFileSync, copyFolder, draftFolder);
    const draft = mergeLog(draftFolder);
    if (draft === undefined) throw new Error(`The copy in ${copyFolder} is damaged. Use another one.`);
    // The game may run under another user than this process, and has to open the file.
    const { uid, gid } = statSync(folder);
    chownSync(draft, uid, gid);
    chmodSync(draft, 0o600);
    let replacedFolder: string | undefined;
    // Even without a database, there may be the log of one, which doesn't belong to the copy.
    if (getStoreFiles(folder).length > 0) {
      const time = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
      replacedFolder = mkdtempSync(join(folder, `replaced-${time}-`));
      chownSync(replacedFolder, uid, gid);
      moveOrCopy(renameSync, folder, replacedFolder);
    }
    renameSync(draft, join(folder, basename(draft)));
    return replacedFolder;
  } finally {
    rmSync(draftFolder, { recursive: true, force: true });
  }
}

/** Merges a database's log into its file, and returns the file's path. Returns undefined if either is damaged. */
function mergeLog(folder: string) {
  try {
    const store = new Store(folder);
    store.close();
    return store.file;
  } catch (error) {
    if (error instanceof DamageError) return undefined;
    throw error;
  }
}

function moveOrCopy(transfer: (source: string, target: string) => void, source: string, target: string) {
  for (const name of getStoreFiles(source)) transfer(join(source, name), join(target, name));
}
