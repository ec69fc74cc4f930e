import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import type { PackInfo, ResourceIndex } from "../../engine/assets/resource_index.ts";
import { writeFileAtomically } from "../write_file_atomically.ts";
import { buildFolder, type FolderOutput } from "./folder.ts";

const project = join(import.meta.dirname, "../..");
export const resourcesSource = join(project, "assets/resources");
/** Vite's public folder, which is served as it is and copied by the client's build. */
export const publicFolder = join(project, ".cache/public");
export const resourcesFolder = join(publicFolder, "resources");
const cacheFile = join(project, ".cache/resources.json");
const INDEX_FILE = "resource_index.json";

/** Increase this when the format of the output changes. */
const FORMAT_VERSION = "8";

/** Result of the last build for each folder, and the state of its files at that time. */
type BuildCache = Record<string, FolderOutput & { state: string }>;

/**
 * Builds `assets/resources` for delivery: text files joined into one or more files per folder, each sound by
 * itself, and an index of everything. All files but the index are named after their content, so that browsers
 * can cache them forever. Only folders that have changed are read again: without changes, this takes about
 * thirty milliseconds.
 */
export function buildResources(): ResourceIndex {
  mkdirSync(resourcesFolder, { recursive: true });
  const lastCache = readCache();
  const cache: BuildCache = {};
  for (const { folder, files } of listFolders("")) {
    const state = getFolderState(folder, files);
    cache[folder] =
      lastCache[folder]?.state === state
        ? lastCache[folder]
        : { state, ...buildFolder(join(resourcesSource, folder), folder, files, writeHashedFile) };
  }
  const products = Object.values(cache);
  const index: ResourceIndex = {
    packs: products.flatMap(({ packs }) => packs),
    sounds: Object.assign({}, ...products.map(({ sounds }) => sounds)),
    fonts: products.flatMap(({ fonts }) => fonts),
  };
  writeFileAtomically(join(resourcesFolder, INDEX_FILE), JSON.stringify(index));
  removeUnusedFiles(index);
  writeFileAtomically(cacheFile, JSON.stringify(cache));
  return index;
}

function readCache(): BuildCache {
  if (!existsSync(cacheFile) || !existsSync(join(resourcesFolder, INDEX_FILE))) return {};
  return JSON.parse(readFileSync(cacheFile, "utf8"));
}

function* listFolders(folder: string): Generator<{ folder: string; files: string[] }> {
  const entries = readdirSync(join(resourcesSource, folder), { withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile() && !entry.name.endsWith(".ts"))
    .map(({ name }) => name);
  if (files.length > 0) yield { folder, files: files.sort() };
  for (const entry of entries)
    if (entry.isDirectory()) yield* listFolders(folder ? `${folder}/${entry.name}` : entry.name);
}

function getFolderState(folder: string, files: string[]) {
  const hash = createHash("md5").update(FORMAT_VERSION);
  for (const file of files) {
    const { size, mtimeMs } = statSync(join(resourcesSource, folder, file));
    hash.update(`${file} ${size} ${mtimeMs}\n`);
  }
  return hash.digest("hex");
}

export const getContentHash = (content: string | Buffer) =>
  createHash("md5").update(content).digest("hex").slice(0, 10);

/** Writes a file under a name that contains a hash of its content. */
function writeHashedFile(name: string, ending: string, content: string | Buffer) {
  const file = `${name.replaceAll("/", "-")}.${getContentHash(content)}.${ending}`;
  if (!existsSync(join(resourcesFolder, file))) writeFileAtomically(join(resourcesFolder, file), content);
  return file;
}

function removeUnusedFiles({ packs, sounds }: ResourceIndex) {
  const used = new Set([INDEX_FILE, ...packs.map(({ file }: PackInfo) => file), ...Object.values(sounds)]);
  // Only delete these types, because drafts of a build that is still running have other extensions.
  for (const file of readdirSync(resourcesFolder))
    if (/\.(txt|mp3|json|br|gz)$/.test(file) && !used.has(file.replace(/\.(br|gz)$/, "")))
      rmSync(join(resourcesFolder, file), { force: true });
}
