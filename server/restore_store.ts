import { chmodSync, chownSync, copyFileSync, mkdtempSync, renameSync, rmSync, statSync } from "node:fs";
import { basename, join } from "node:path";
import { hasDamage } from "./database_damage";
import { getStoreFiles, Store } from "./store";

/**
 * Replaces the database in a folder with a copy, and returns the new folder that holds the replaced one, if
 * there was one. Fails for a damaged copy, before anything is replaced. No server may use the database in the
 * meantime.
 */
export function restoreStore(copyFolder: string, folder: string) {
  const draftFolder = mkdtempSync(join(folder, "restoring-"));
  try {
    // Check a copy of the copy, because opening it changes it, and backups may be write-protected. Include its
    // log, which exists if a server on it was killed.
    moveOrCopy(copyFileSync, copyFolder, draftFolder);
    const draft = new Store(draftFolder);
    draft.close();
    if (hasDamage(draft.file, { ignoresLog: true }))
      throw new Error(`The copy in ${copyFolder} is damaged. Use another one.`);
    const replacedFolder = mkdtempSync(join(folder, `replaced-${new Date().toISOString().slice(0, 10)}-`));
    // The game may run under another user than this process, and has to open the file.
    const { uid, gid } = statSync(folder);
    for (const path of [draft.file, replacedFolder]) chownSync(path, uid, gid);
    chmodSync(draft.file, 0o600);
    moveOrCopy(renameSync, folder, replacedFolder);
    renameSync(draft.file, join(folder, basename(draft.file)));
    return replacedFolder;
  } finally {
    rmSync(draftFolder, { recursive: true, force: true });
  }
}

function moveOrCopy(transfer: (source: string, target: string) => void, source: string, target: string) {
  for (const name of getStoreFiles(source)) transfer(join(source, name), join(target, name));
}
