import { existsSync, mkdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { writeFileAtomically } from "../write_file_atomically.ts";
import { projectFolder } from "./component_classes.ts";

const cacheFolder = join(projectFolder, ".cache");

/** Writes a file for the compiler. Returns false if it was up to date. */
export function writeTypes(name: string, text: string) {
  const file = join(cacheFolder, name);
  if (existsSync(file) && readFileSync(file, "utf8") === text) return false;
  mkdirSync(cacheFolder, { recursive: true });
  writeFileAtomically(file, text);
  return true;
}
