import { renameSync, writeFileSync } from "node:fs";

/** A reader beside us sees the old file or the new one, never half of it. */
export function replaceFile(file: string, content: string | Buffer) {
  const draft = `${file}.${process.pid}`;
  writeFileSync(draft, content);
  renameSync(draft, file);
}
