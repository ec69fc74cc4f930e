import { renameSync, rmSync, writeFileSync } from "node:fs";

/** A reader beside us sees the old file or the new one, never half of it. */
export function replaceFile(file: string, content: string | Buffer) {
  const draft = `${file}.${process.pid}`;
  try {
    writeFileSync(draft, content);
    renameSync(draft, file);
  } catch (error) {
    // Half a file would keep the rest of a full disk for itself.
    rmSync(draft, { force: true });
    throw error;
  }
}
