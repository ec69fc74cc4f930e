import { readFileSync } from "node:fs";
import { basename, extname, join } from "node:path";
import { joinPack } from "../../engine/assets/pack.ts";
import type { PackInfo, PictureSize } from "../../engine/assets/resource_index.ts";
import { languageTables, withHead } from "./texts.ts";

/** What one folder adds to the index. */
export interface Product {
  packs: PackInfo[];
  sounds: Record<string, string>;
  fonts: string[];
}

type Keep = (name: string, ending: string, content: string | Buffer) => string;

export function productOf(place: string, folder: string, files: string[], keep: Keep): Product {
  const texts = (ending: string, convert = (text: string) => text) => {
    const fitting = files.filter((file) => file.endsWith(ending));
    return Object.fromEntries(
      fitting.map((file) => {
        const text = readFileSync(join(place, file), "utf8");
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
    packs.push({ file: keep(name, "txt", joinPack(content)), folder, type, names });
  };

  pack(folder.startsWith("animation/") ? "skeleton" : "frame", texts(".svg"), sizeOf);
  const { i18ResConfigData: pictures, ...tables } = texts(".json", (text) =>
    JSON.stringify(JSON.parse(text)),
  );
  pack("json", tables);
  // The first words that a player reads wait for it, and must not for all the other tables.
  if (pictures) pack("json", { i18ResConfigData: pictures }, undefined, `${folder}/i18ResConfigData`);
  // A player needs one language: each of these tables travels by itself.
  const written = Object.values(texts(".tsv", withHead));
  if (written.length > 0)
    for (const [name, table] of Object.entries(languageTables(written)))
      pack("json", { [name]: JSON.stringify(table) }, undefined, `${folder}/${name}`);

  const of = (ending: string) =>
    files.filter((file) => extname(file) === ending).map((file) => `${folder}/${basename(file, ending)}`);
  const sounds = of(".mp3").map((path) => [
    path,
    keep(path, "mp3", readFileSync(join(place, `${basename(path)}.mp3`))),
  ]);
  return { packs, sounds: Object.fromEntries(sounds), fonts: of(".ttf") };
}

/** Reads the size off a picture's first tag. */
export function sizeOf(svg: string): PictureSize {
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
