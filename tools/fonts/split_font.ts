/**
 * Splits the Chinese characters of the game's font into files that a browser loads when a text needs them:
 * first the characters of the game's texts, language by language with the most frequent together, then all
 * others.
 *
 * Run `npx tsx tools/fonts/split_font.ts` when the font changes, or after many new texts. Every character is
 * always in one of the files, so older ones stay correct.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { Face, Blob as FontData } from "harfbuzzjs";
import subsetFont from "subset-font";

const resourcesFolder = join(import.meta.dirname, "../../assets/resources");
const fontFolder = join(resourcesFolder, "images/common_font");
const GLYPHS_PER_SLICE = 300;
const FONT_WEIGHTS = [600, 700];
/**
 * Chinese punctuation that texts in every language contain. It has a small file of its own, so that these
 * texts don't load a larger one.
 */
const CHINESE_PUNCTUATION = [..."、【】（），：！？"].map((codePoint) => codePoint.codePointAt(0) ?? 0);
/** Characters that the font's Latin files already contain. */
const LATIN_CODE_POINTS = new Set([0x20ac, 0x2122, 0x2191, 0x2193, 0x2212, 0x2215]);

/** IDs of the names that a subset keeps in addition to the default ones: the license and its address. */
const LICENSE_NAME_IDS = [13, 14];

const font = readFileSync(join(fontFolder, "fzcy_jt.ttf"));
const remaining = new Set(
  [...new Face(new FontData(new Uint8Array(font).buffer), 0).collectUnicodes()].filter(
    (codePoint) => codePoint > 0x206f && !LATIN_CODE_POINTS.has(codePoint),
  ),
);
const texts = readdirSync(join(resourcesFolder, "ClientConfig"))
  .filter((file) => file.endsWith(".tsv"))
  .flatMap((file) => readFileSync(join(resourcesFolder, "ClientConfig", file), "utf8").split("\n"));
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

function* split(codePoints: number[], size = GLYPHS_PER_SLICE) {
  for (let i = 0; i < codePoints.length; i += size) yield codePoints.slice(i, i + size);
}

function formatUnicodeRange(codePoints: number[]) {
  const runs: [number, number][] = [];
  for (const codePoint of [...codePoints].sort((a, b) => a - b)) {
    const last = runs.at(-1);
    if (last && last[1] === codePoint - 1) last[1] = codePoint;
    else runs.push([codePoint, codePoint]);
  }
  const toHex = (codePoint: number) => codePoint.toString(16).toUpperCase();
  return runs.map(([from, to]) => `U+${toHex(from)}${from === to ? "" : `-${toHex(to)}`}`).join(",");
}

/**
 * Writes a font file and returns its `@font-face` rules. Browsers only combine Chinese characters and letters
 * if the rules name exactly the same weight.
 */
async function writeFontFile(name: string, codePoints: number[]) {
  const file = `signs_${name}.woff2`;
  const subset = await subsetFont(font, String.fromCodePoint(...codePoints), {
    targetFormat: "woff2",
    preserveNameIds: LICENSE_NAME_IDS,
  });
  writeFileSync(join(fontFolder, file), subset);
  const source = `src:url(${file}) format("woff2");unicode-range:${formatUnicodeRange(codePoints)}`;
  return FONT_WEIGHTS.map(
    (weight) => `@font-face{font-family:"Fredoka";font-weight:${weight};${source}}\n`,
  ).join("");
}

for (const file of readdirSync(fontFolder)) if (file.startsWith("signs")) rmSync(join(fontFolder, file));
// Keep this order: if several rules contain a character, the last one applies.
const rules = await Promise.all([
  ...["zh", "zh_tw"].flatMap((language) =>
    [...split(takeFrequentGlyphs(language))].map((codePoints, i) =>
      writeFontFile(`${language}_${i + 1}`, codePoints),
    ),
  ),
  ...[
    ...split(
      [...remaining].sort((a, b) => a - b),
      2 * GLYPHS_PER_SLICE,
    ),
  ].map((codePoints, i) => writeFontFile(`other_${i + 1}`, codePoints)),
  writeFontFile("marks_1", CHINESE_PUNCTUATION),
]);
writeFileSync(join(fontFolder, "signs.css"), rules.join(""));
