/**
 * Splits the Chinese characters of the game's font into files that a browser loads when a text needs them:
 * first the characters of the game's texts, language by language with the most frequent together, then all
 * others.
 *
 * Run `npx tsx tools/fonts/cut_signs.ts` when the font changes, or after many new texts. Every character is
 * always in one of the files, so older ones stay correct.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { cutFont, glyphsByCodePoint, readTables } from "./truetype";
import { woff2 } from "./woff2";

const resources = join(import.meta.dirname, "../../assets/resources");
const folder = join(resources, "images/common_font");
const GLYPHS_PER_SLICE = 300;
const FONT_WEIGHTS = [600, 700];
/**
 * Chinese punctuation that texts in every language contain. It has a small file of its own, so that these
 * texts don't load a larger one.
 */
const CHINESE_PUNCTUATION = [..."、【】（），：！？"].map((codePoint) => codePoint.codePointAt(0) ?? 0);
/** Characters that the font's Latin files already contain. */
const latin = new Set([0x20ac, 0x2122, 0x2191, 0x2193, 0x2212, 0x2215]);

const tables = readTables(readFileSync(join(folder, "fzcy_jt.ttf")));
const remaining = new Set(
  [...glyphsByCodePoint(tables).keys()].filter((codePoint) => codePoint > 0x206f && !latin.has(codePoint)),
);
const texts = readdirSync(join(resources, "ClientConfig"))
  .filter((file) => file.endsWith(".tsv"))
  .flatMap((file) => readFileSync(join(resources, "ClientConfig", file), "utf8").split("\n"));
const columns = texts[0].trimEnd().split("\t");

/** Returns the characters of one language that no file contains yet, the most frequent ones first. */
function takeFrequentGlyphs(language: string): number[] {
  const column = columns.indexOf(language);
  const counts = new Map<number, number>();
  for (const text of texts.slice(1))
    for (const character of text.split("\t")[column] ?? "") {
      const codePoint = character.codePointAt(0) ?? 0;
      if (remaining.has(codePoint)) counts.set(codePoint, (counts.get(codePoint) ?? 0) + 1);
    }
  const codePoints = [...counts.keys()].sort((a, b) => (counts.get(b) ?? 0) - (counts.get(a) ?? 0) || a - b);
  for (const codePoint of codePoints) remaining.delete(codePoint);
  return codePoints;
}

function* slicesOf(codePoints: number[], size = GLYPHS_PER_SLICE) {
  for (let i = 0; i < codePoints.length; i += size) yield codePoints.slice(i, i + size);
}

function rangeOf(codePoints: number[]) {
  const runs: [number, number][] = [];
  for (const codePoint of [...codePoints].sort((a, b) => a - b)) {
    const last = runs.at(-1);
    if (last && last[1] === codePoint - 1) last[1] = codePoint;
    else runs.push([codePoint, codePoint]);
  }
  const hex = (codePoint: number) => codePoint.toString(16).toUpperCase();
  return runs.map(([from, to]) => `U+${hex(from)}${from === to ? "" : `-${hex(to)}`}`).join(",");
}

/**
 * Writes a font file and returns its `@font-face` rules. Browsers only combine Chinese characters and letters
 * if the rules name exactly the same weight.
 */
function rules(name: string, codePoints: number[]) {
  const file = `signs_${name}.woff2`;
  writeFileSync(join(folder, file), woff2(cutFont(tables, codePoints)));
  const source = `src:url(${file}) format("woff2");unicode-range:${rangeOf(codePoints)}`;
  return FONT_WEIGHTS.map(
    (weight) => `@font-face{font-family:"Fredoka";font-weight:${weight};${source}}\n`,
  ).join("");
}

for (const file of readdirSync(folder)) if (file.startsWith("signs")) rmSync(join(folder, file));
const ofTexts = ["zh", "zh_tw"].flatMap((language) =>
  [...slicesOf(takeFrequentGlyphs(language))].map((codePoints, i) =>
    rules(`${language}_${i + 1}`, codePoints),
  ),
);
const others = [
  ...slicesOf(
    [...remaining].sort((a, b) => a - b),
    2 * GLYPHS_PER_SLICE,
  ),
].map((codePoints, i) => rules(`other_${i + 1}`, codePoints));
// Keep this order: if several rules contain a character, the last one applies.
writeFileSync(
  join(folder, "signs.css"),
  [...ofTexts, ...others, rules("marks_1", CHINESE_PUNCTUATION)].join(""),
);
