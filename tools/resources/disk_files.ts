import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Files } from "../../engine/assets/files.ts";
import { resourcesFolder } from "./build.ts";

/** Reads the built resources from disk, for tests and tools. */
export const diskFiles: Files = {
  readText: (file) => readFile(join(resourcesFolder, file), "utf8"),
  readBytes: async (file) => new Uint8Array(await readFile(join(resourcesFolder, file))).buffer,
  getAddress: (file) => join(resourcesFolder, file),
};
