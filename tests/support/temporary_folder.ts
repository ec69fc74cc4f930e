import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";

const folders: string[] = [];
afterAll(() => {
  for (const folder of folders.splice(0)) rmSync(folder, { recursive: true, force: true });
});

/** Creates a temporary folder for a test file's player data. It is deleted after the tests. */
export function createTemporaryFolder() {
  const folder = mkdtempSync(join(tmpdir(), "gloops-"));
  folders.push(folder);
  return folder;
}
