import { readFileSync } from "node:fs";
import { basename, extname, join } from "node:path";
import { joinPack } from "../../engine/assets/pack.ts";
import type { ImageSize, PackInfo } from "../../engine/assets/resource_index.ts";
import { packTable } from "../../engine/assets/table.ts";
import { parseTable } from "../../server/parse_table.ts";
import { checkHeader, createLanguageTables } from "./texts.ts";

/** What the files of one folder add to the resource index. */
export interface FolderOutput {
  packs: PackInfo[];
  sounds: Record<string, string>;
  fonts: string[];
}

const ANY_NAME = /.+/;

/**
 * Folders whose images are split into several files, by the matching part of their names. Otherwise, a screen
 * that shows three images would wait for all of them. For items and skills, this part is their kind, and each
 * screen shows few kinds. Money, frames and avatars, which most screens show, stay together.
 */
const groupPatterns: Record<string, RegExp> = {
  "animation/boss": ANY_NAME,
  "animation/fashion": ANY_NAME,
  "animation/monster": ANY_NAME,
  // Keeps the front and the back of a mount together.
  "animation/mount/spine": /.+(?=_(?:qian|hou)$)/,
  "animation/pet": ANY_NAME,
  "images/background": ANY_NAME,
  "images/event": ANY_NAME,
  "images/fight/head": ANY_NAME,
  "images/hall/activity/bannerlist": ANY_NAME,
  "images/hall/decorate": /^(?!1901)\d{4}/,
  "images/hall/upgrade": ANY_NAME,
  "images/item": /^item_(?!1101)\d{4}/,
  "images/skill": /^\d{4}/,
};

type WriteHashedFile = (name: string, ending: string, content: string | Buffer) => string;

export function buildFolder(
  sourceFolder: string,
  folder: string,
  files: string[],
  writeHashedFile: WriteHashedFile,
): FolderOutput {
  const readTexts = (ending: string, convert = (text: string) => text) => {
    const matching = files.filter((file) => file.endsWith(ending));
    return Object.fromEntries(
      matching.map((file) => {
        const text = readFileSync(join(sourceFolder, file), "utf8");
        try {
          return [basename(file, ending), convert(text)];
        } catch (error) {
          throw new Error(`${folder}/${file}, ${(error as Error).message}`);
        }
      }),
    );
  };
  const packs: PackInfo[] = [];
  const addPack = (
    type: PackInfo["type"],
    content: Record<string, string>,
    size?: typeof readImageSize,
    name = folder,
  ) => {
    const entries = Object.entries(content);
    if (entries.length === 0) return;
    const names = Object.fromEntries(entries.map(([key, text]) => [key, size?.(text) ?? 0] as const));
    packs.push({ file: writeHashedFile(name, "txt", joinPack(content)), folder, type, names });
  };

  const imageType = folder.startsWith("animation/") ? "skeleton" : "frame";
  const imagesByPack: Record<string, Record<string, string>> = {};
  for (const [name, text] of Object.entries(readTexts(".svg"))) {
    const [group] = groupPatterns[folder]?.exec(name) ?? [];
    const file = group ? `${folder}/${group}` : folder;
    imagesByPack[file] = { ...imagesByPack[file], [name]: text };
  }
  for (const [file, members] of Object.entries(imagesByPack))
    addPack(imageType, members, readImageSize, file);
  const { i18ResConfigData: imageTable, ...tables } = readTexts(".json", (text) =>
    serializeTable(parseTable(text)),
  );
  addPack("json", tables);
  // Put this table into a file of its own, because the first texts that a player reads need it.
  if (imageTable) addPack("json", { i18ResConfigData: imageTable }, undefined, `${folder}/i18ResConfigData`);
  // Put each language's table into a file of its own, because a player needs only one.
  const textFiles = Object.values(readTexts(".tsv", checkHeader));
  if (textFiles.length > 0)
    for (const [name, table] of Object.entries(createLanguageTables(textFiles)))
      addPack("json", { [name]: serializeTable(table) }, undefined, `${folder}/${name}`);

  const getPathsWith = (ending: string) =>
    files.filter((file) => extname(file) === ending).map((file) => `${folder}/${basename(file, ending)}`);
  const sounds = getPathsWith(".mp3").map((path) => [
    path,
    writeHashedFile(path, "mp3", readFileSync(join(sourceFolder, `${basename(path)}.mp3`))),
  ]);
  return { packs, sounds: Object.fromEntries(sounds), fonts: getPathsWith(".ttf") };
}

const serializeTable = (table: unknown) => JSON.stringify(packTable(table));

/** Reads an image's size, borders and overhang from its first tag. */
export function readImageSize(svg: string): ImageSize {
  const tag = svg.slice(0, svg.indexOf(">", svg.indexOf("<svg")));
  const readNumbers = (name: string) =>
    tag
      .match(new RegExp(`\\s${name}="([^"]*)"`))?.[1]
      .trim()
      .split(/[\s,]+/)
      .map(Number);
  const box = readNumbers("viewBox");
  const width = readNumbers("width")?.[0] ?? box?.[2] ?? 100;
  const height = readNumbers("height")?.[0] ?? box?.[3] ?? 100;
  const outset = readNumbers("data-outset") ?? [];
  const slice = readNumbers("data-slice") ?? outset.map(() => 0);
  return [width, height, ...slice, ...outset];
}
