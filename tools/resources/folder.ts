import { readFileSync } from "node:fs";
import { basename, extname, join } from "node:path";
import { joinPack } from "../../engine/assets/pack.ts";
import type { ImageSize, PackInfo } from "../../engine/assets/resource_index.ts";
import { packTable } from "../../engine/assets/table.ts";
import { languageTables, withHead } from "./texts.ts";

/** What one folder adds to the index. */
export interface Product {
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
const families: Record<string, RegExp> = {
  "animation/boss": ANY_NAME,
  "animation/fashion": ANY_NAME,
  "animation/monster": ANY_NAME,
  // Front and back of a mount.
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
): Product {
  const texts = (ending: string, convert = (text: string) => text) => {
    const matching = files.filter((file) => file.endsWith(ending));
    return Object.fromEntries(
      matching.map((file) => {
        const text = readFileSync(join(sourceFolder, file), "utf8");
        try {
          return [basename(file, ending), convert(text)];
        } catch (error) {
          throw new Error(`${folder}/${file}: ${(error as Error).message}`);
        }
      }),
    );
  };
  const packs: PackInfo[] = [];
  const pack = (
    type: PackInfo["type"],
    content: Record<string, string>,
    size?: typeof sizeOf,
    name = folder,
  ) => {
    const entries = Object.entries(content);
    if (entries.length === 0) return;
    const names = Object.fromEntries(entries.map(([key, text]) => [key, size?.(text) ?? 0] as const));
    packs.push({ file: writeHashedFile(name, "txt", joinPack(content)), folder, type, names });
  };

  const type = folder.startsWith("animation/") ? "skeleton" : "frame";
  const pictures: Record<string, Record<string, string>> = {};
  for (const [name, text] of Object.entries(texts(".svg"))) {
    const [family] = families[folder]?.exec(name) ?? [];
    const file = family ? `${folder}/${family}` : folder;
    pictures[file] = { ...pictures[file], [name]: text };
  }
  for (const [file, members] of Object.entries(pictures)) pack(type, members, sizeOf, file);
  const { i18ResConfigData: ownPictures, ...tables } = texts(".json", (text) => tableText(JSON.parse(text)));
  pack("json", tables);
  // Put this table into a file of its own, because the first texts that a player reads need it.
  if (ownPictures) pack("json", { i18ResConfigData: ownPictures }, undefined, `${folder}/i18ResConfigData`);
  // Put each language's table into a file of its own, because a player needs only one.
  const textFiles = Object.values(texts(".tsv", withHead));
  if (textFiles.length > 0)
    for (const [name, table] of Object.entries(languageTables(textFiles)))
      pack("json", { [name]: tableText(table) }, undefined, `${folder}/${name}`);

  const pathsWith = (ending: string) =>
    files.filter((file) => extname(file) === ending).map((file) => `${folder}/${basename(file, ending)}`);
  const sounds = pathsWith(".mp3").map((path) => [
    path,
    writeHashedFile(path, "mp3", readFileSync(join(sourceFolder, `${basename(path)}.mp3`))),
  ]);
  return { packs, sounds: Object.fromEntries(sounds), fonts: pathsWith(".ttf") };
}

const tableText = (table: unknown) => JSON.stringify(packTable(table));

/** Reads an image's size, borders and overhang from its first tag. */
export function sizeOf(svg: string): ImageSize {
  const tag = svg.slice(0, svg.indexOf(">", svg.indexOf("<svg")));
  const numbers = (name: string) =>
    tag
      .match(new RegExp(`\\s${name}="([^"]*)"`))?.[1]
      .trim()
      .split(/[\s,]+/)
      .map(Number);
  const box = numbers("viewBox");
  const width = numbers("width")?.[0] ?? box?.[2] ?? 100;
  const height = numbers("height")?.[0] ?? box?.[3] ?? 100;
  const outset = numbers("data-outset") ?? [];
  const slice = numbers("data-slice") ?? outset.map(() => 0);
  return [width, height, ...slice, ...outset];
}
