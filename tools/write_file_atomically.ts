import { renameSync, rmSync, writeFileSync } from "node:fs";

/** Replaces a file in one step, so that other processes never read half of it. */
export function writeFileAtomically(file: string, content: string | Buffer) {
  const draft = `${file}.${process.pid}`;
  try {
    writeFileSync(draft, content);
    renameSync(draft, file);
  } catch (error) {
    // Delete the incomplete draft, which would otherwise take up the rest of a full disk.
    rmSync(draft, { force: true });
    throw error;
  }
}
