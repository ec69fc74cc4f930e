import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import type { PackInfo, ResourceIndex } from "../../engine/assets/resource_index.ts";
import { replaceFile } from "../replace_file.ts";
import { type Product, productOf } from "./folder.ts";

const project = join(import.meta.dirname, "../..");
export const resourcesSource = join(project, "assets/resources");
/** Served as it stands; the client's own build copies it. */
export const publicFolder = join(project, ".cache/public");
export const resourcesFolder = join(publicFolder, "resources");
const memoryFile = join(project, ".cache/resources.json");
const INDEX = "resource_index.json";

/** Counts up when the form of what is written changes. */
const VERSION = "8";

/** What each folder gave at the last build, and the state of its files then. */
type Memory = Record<string, Product & { state: string }>;

/**
 * Turns `assets/resources` into what travels: the texts of a folder as one file, each sound by itself, and an
 * index of it all. Every file but the index is named after its content, so browsers may keep it for ever. Only
 * folders that changed are read again: with nothing to do this takes some thirty milliseconds.
 */
export function buildResources(): ResourceIndex {
  mkdirSync(resourcesFolder, { recursive: true });
  const before = readMemory();
  const memory: Memory = {};
  for (const { folder, files } of foldersIn("")) {
    const state = stateOf(folder, files);
    memory[folder] =
      before[folder]?.state === state
        ? before[folder]
        : { state, ...productOf(join(resourcesSource, folder), folder, files, keep) };
  }
  const products = Object.values(memory);
  const index: ResourceIndex = {
    packs: products.flatMap(({ packs }) => packs),
    sounds: Object.assign({}, ...products.map(({ sounds }) => sounds)),
    fonts: products.flatMap(({ fonts }) => fonts),
  };
  replaceFile(join(resourcesFolder, INDEX), JSON.stringify(index));
  removeOthers(index);
  replaceFile(memoryFile, JSON.stringify(memory));
  return index;
}

function readMemory(): Memory {
  if (!existsSync(memoryFile) || !existsSync(join(resourcesFolder, INDEX))) return {};
  return JSON.parse(readFileSync(memoryFile, "utf8"));
}

function* foldersIn(folder: string): Generator<{ folder: string; files: string[] }> {
  const entries = readdirSync(join(resourcesSource, folder), { withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile() && !entry.name.endsWith(".ts"))
    .map(({ name }) => name);
  if (files.length > 0) yield { folder, files: files.sort() };
  for (const entry of entries)
    if (entry.isDirectory()) yield* foldersIn(folder ? `${folder}/${entry.name}` : entry.name);
}

function stateOf(folder: string, files: string[]) {
  const hash = createHash("md5").update(VERSION);
  for (const file of files) {
    const { size, mtimeMs } = statSync(join(resourcesSource, folder, file));
    hash.update(`${file} ${size} ${mtimeMs}\n`);
  }
  return hash.digest("hex");
}

export const markOf = (content: string | Buffer) =>
  createHash("md5").update(content).digest("hex").slice(0, 10);

/** Writes a file under a name that tells its content. */
function keep(name: string, ending: string, content: string | Buffer) {
  const file = `${name.replaceAll("/", "-")}.${markOf(content)}.${ending}`;
  if (!existsSync(join(resourcesFolder, file))) replaceFile(join(resourcesFolder, file), content);
  return file;
}

function removeOthers({ packs, sounds }: ResourceIndex) {
  const used = new Set([INDEX, ...packs.map(({ file }: PackInfo) => file), ...Object.values(sounds)]);
  // Whoever builds beside us has drafts here, which end otherwise.
  for (const file of readdirSync(resourcesFolder))
    if (/\.(txt|mp3|json|br|gz)$/.test(file) && !used.has(file.replace(/\.(br|gz)$/, "")))
      rmSync(join(resourcesFolder, file), { force: true });
}
